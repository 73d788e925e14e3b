/*
 * Runs waiting steps in rounds until none are left or their owner is gone.
 */
#include "observable/turns.h"

#include "core/log_util.h"

namespace TorqEngine {
inline namespace observable {

void Turns::Running::runWaiting() {
    for (int round = 1; !waiting.empty(); ++round) {
        if (round == 1000) LogUtil::logWarning("WARNING: Listeners change a collection again and again");
        // Steps that come up meanwhile go to the emptied list and form the next round, so this
        // loop's iterators stay valid.
        for (const auto& next : std::exchange(waiting, {})) {
            if (over) return;
            failures.attempt(next);
        }
    }
}

}  // namespace observable
}  // namespace TorqEngine
