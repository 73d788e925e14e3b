#include "core/scheduling/scheduler.h"

#include "core/process_wide.h"

namespace TorqEngine {
inline namespace scheduler {
namespace {

struct Factory {
    Function<Ref<IScheduler>> constructor;
    Ref<IScheduler> scheduler;
};
ProcessWide<Factory> factory;

}  // namespace

void SchedulerFactory::setConstructor(Function<Ref<IScheduler>> fn) { factory->constructor = std::move(fn); }
bool SchedulerFactory::isReady() { return static_cast<bool>(factory->constructor); }

Ref<IScheduler> SchedulerFactory::getScheduler() {
    if (!factory->scheduler || !isReady()) factory->scheduler = makeScheduler();
    return factory->scheduler;
}

Ref<IScheduler> SchedulerFactory::makeScheduler() {
    if (!isReady()) throw InvalidOperationError("Constructor Function is still NULL");
    return factory->constructor();
}

TaskCancelAction NextFrame::execute(Procedure<> procedure) {
    return SchedulerFactory::getScheduler()->addFrameNumberSchedule(1, std::move(procedure));
}

TaskCancelAction SchedulerExtension::addFixTimeImmediate(IScheduler& s, float timeLength, Procedure<> callback) {
    if (timeLength > 0) return s.addFixTimeSchedule(timeLength, std::move(callback));
    if (callback) callback();
    return {};
}

void SchedulerExtension::dispatch(std::vector<TaskCancelAction>& actions) {
    while (!actions.empty()) {
        TaskCancelAction last = std::move(actions.back());
        actions.pop_back();
        last.dispatch();
    }
}

}  // namespace scheduler
}  // namespace TorqEngine
