#include "observable/turns.h"

namespace TorqEngine {
inline namespace observable {

void Turns::Running::runWaiting() {
    while (!waiting.empty())
        for (const auto& next : std::exchange(waiting, {})) {
            if (over) return;
            failures.attempt(next);
        }
}

}  // namespace observable
}  // namespace TorqEngine
