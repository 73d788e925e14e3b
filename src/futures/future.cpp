/*
 * Keeps what all futures share: the result types whose unhandled failures go unlogged, and the
 * scheduler behind their time limits.
 */
#include "futures/future.h"

#include <set>
#include <typeindex>

#include "core/log_util.h"
#include "core/process_wide.h"

namespace TorqEngine {
namespace {

ProcessWide<std::set<std::type_index>> mutedTypes;
ProcessWide<Ref<IScheduler>> timeLimits;

}  // namespace

void detail_futures::reportUnhandled(const std::type_info& type, const Exception& error) {
    // `type` is the result type, so muting `bool` silences every `Future<bool>`.
    if (!PromiseLogging::isMuted(type))
        LogUtil::logWarning("Unhandled Promise Failure Type: " + typeName(type) + " Message: " + error.message());
}

inline namespace concurrent {

void PromiseLogging::mute(const std::type_info& type) { mutedTypes->insert(type); }
bool PromiseLogging::isMuted(const std::type_info& type) { return mutedTypes->contains(type); }

Ref<Future<bool>> Future<>::allTrue(const std::vector<Ref<Future<bool>>>& futures) {
    // A false value doesn't end the wait for the others, but a failure does. An empty list gives
    // true at once.
    return reduce(futures, [](const std::vector<bool>& values) {
        return std::find(values.begin(), values.end(), false) == values.end();
    });
}

const Ref<IScheduler>& Future<>::scheduler() {
    // Made by the first call, then kept; a limit on a completed future never gets here.
    if (!*timeLimits) *timeLimits = SchedulerFactory::makeScheduler();
    return *timeLimits;
}

}  // namespace concurrent
}  // namespace TorqEngine
