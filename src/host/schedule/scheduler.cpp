#include "host/schedule/scheduler.h"

#include "engine/log.h"

#include <cmath>

namespace TorqStage {
namespace {

// Runs again and again; ends for good when it is cancelled, whatever number comes with that.
struct RepeatingTask final : ITask {
    void cancel(int) override {
        canceled = true;
        if (const auto there = callback.lock()) *there = {};
    }
    std::weak_ptr<Procedure<>> callback;  // held by the step that waits: it may hold what cancels this
    bool canceled = false;
};

double justAfter(double clock) { return std::nextafter(clock, HUGE_VAL); }
std::int64_t justAfter(std::int64_t clock) { return clock + 1; }

}  // namespace

Scheduler::~Scheduler() { clearAll(); }

TaskCancelAction Scheduler::addFixTimeSchedule(float timeLength, Procedure<> callback) {
    return fixedTimeTasks_.add(fixedTime_ + timeLength, std::move(callback));
}
TaskCancelAction Scheduler::addFrameTimeSchedule(float timeLength, Procedure<> callback) {
    return frameTimeTasks_.add(frameTime_ + timeLength, std::move(callback));
}
TaskCancelAction Scheduler::addFrameNumberSchedule(int frame, Procedure<> callback) {
    return frameNumberTasks_.add(frame_ + frame, std::move(callback));
}
TaskCancelAction Scheduler::addRealTimeSchedule(DateTime realTime, Procedure<> callback) {
    return realTimeTasks_.add(realTime, std::move(callback));
}

template <class Due>
TaskCancelAction Scheduler::repeat(TaskQueue<Due>& queue, const Due& clock, Due delay, Due interval,
                                   Procedure<> callback) {
    auto task = std::make_shared<RepeatingTask>();
    const auto held = std::make_shared<Procedure<>>(std::move(callback));
    task->callback = held;
    // Counts from the moment of each run. One without an interval runs again in the next step, not for ever in this.
    // The next run waits before the callback is called, which may clear the scheduler.
    struct Step {
        TaskQueue<Due>& queue;
        const Due& clock;
        Due interval;
        std::shared_ptr<RepeatingTask> task;
        std::shared_ptr<Procedure<>> callback;
        void operator()() const {
            if (task->canceled) return;
            queue.add(std::max(clock + interval, justAfter(clock)), *this);
            try {
                (*callback)();
            } catch (...) {
                engine::Log::exception(Exception::current());
            }
        }
    };
    queue.add(clock + delay, Step{queue, clock, interval, task, held});
    return {0, task};
}

TaskCancelAction Scheduler::addRepeatedFixTimeSchedule(float delay, float interval, Procedure<> callback) {
    return repeat<double>(fixedTimeTasks_, fixedTime_, delay, interval, std::move(callback));
}
TaskCancelAction Scheduler::addRepeatedFrameTimeSchedule(float delay, float interval, Procedure<> callback) {
    return repeat<double>(frameTimeTasks_, frameTime_, delay, interval, std::move(callback));
}
TaskCancelAction Scheduler::addRepeatedFrameNumberSchedule(int delay, int interval, Procedure<> callback) {
    return repeat<std::int64_t>(frameNumberTasks_, frame_, delay, interval, std::move(callback));
}

void Scheduler::clearAll() {
    fixedTimeTasks_.clear();
    frameTimeTasks_.clear();
    frameNumberTasks_.clear();
    realTimeTasks_.clear();
}

void Scheduler::fixedTimeExecute(float deltaTime) {
    if (paused_) return;
    fixedTime_ += deltaTime;
    fixedTimeTasks_.run(fixedTime_);
}

void Scheduler::frameExecute(float deltaTime) {
    if (paused_) return;
    ++frame_;
    frameTime_ += deltaTime;
    frameTimeTasks_.run(frameTime_);
    frameNumberTasks_.run(frame_);
    processRealTimeTask();
}

void Scheduler::processRealTimeTask() { realTimeTasks_.run(getNow()); }

void Scheduler::disposeTimer() {
    clearAll();
    AbstractTimeDriven::disposeTimer();
}

}  // namespace TorqStage
