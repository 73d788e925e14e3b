#include "core/scheduling/scheduler.h"

#include "core/process_wide.h"

namespace TorqEngine {
inline namespace scheduler {
namespace {

ProcessWide<Ref<IScheduler>> scheduler_;

}  // namespace

Ref<IScheduler> SchedulerFactory::getScheduler() {
    if (!*scheduler_) *scheduler_ = makeScheduler();
    return *scheduler_;
}

Ref<IScheduler> SchedulerFactory::makeScheduler() { return Service<ISchedulerMaker>::get().makeScheduler(); }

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
