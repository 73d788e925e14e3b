#include "observable/turns.h"

namespace TorqEngine {
inline namespace observable {

void Turns::Running::runWaiting() {
    for (std::size_t i = 0; !over && i < waiting.size(); ++i)
        failures.attempt([next = std::move(waiting[i])] { next(); });
}

}  // namespace observable
}  // namespace TorqEngine
