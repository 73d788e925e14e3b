#include "core/scheduling/scheduler.h"

#include "core/process_wide.h"

namespace TorqEngine {
inline namespace scheduler {
namespace {

struct State {
    Function<Ref<IScheduler>> constructor;
    Ref<IScheduler> scheduler;
};
ProcessWide<State> state;

void checkReady() {
    if (!SchedulerFactory::isReady()) throw Error("Constructor Function is still NULL");
}

}  // namespace

void SchedulerFactory::setConstructor(Function<Ref<IScheduler>> fn) { state->constructor = std::move(fn); }
bool SchedulerFactory::isReady() { return static_cast<bool>(state->constructor); }

Ref<IScheduler> SchedulerFactory::getScheduler() {
    checkReady();
    if (!state->scheduler) state->scheduler = state->constructor();
    return state->scheduler;
}

Ref<IScheduler> SchedulerFactory::makeScheduler() {
    checkReady();
    return state->constructor();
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
