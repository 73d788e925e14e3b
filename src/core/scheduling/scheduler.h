#pragma once

#include <vector>

#include "core/callback.h"
#include "core/date_time.h"

namespace TorqEngine {
inline namespace scheduler {

// A scheduled callback, as its scheduler keeps it. Records are used again for later tasks; the number tells them apart.
class ITask {
public:
    virtual ~ITask() = default;
    virtual void cancel(int taskId) = 0;
};

// What scheduling returns: cancels its task at most once. Copies are independent, and a late dispatch is harmless.
class TaskCancelAction {
public:
    TaskCancelAction() = default;
    TaskCancelAction(int taskNumber, std::shared_ptr<ITask> task) : taskNumber_(taskNumber), task_(std::move(task)) {}

    void dispatch() {
        const auto task = std::exchange(task_, nullptr);
        const int number = std::exchange(taskNumber_, 0);
        if (task) task->cancel(number);
    }
    // Forgets the task without cancelling it.
    void clear() { *this = {}; }
    explicit operator bool() const { return task_ != nullptr; }

private:
    int taskNumber_ = 0;
    std::shared_ptr<ITask> task_;
};

// Calls back later. Lengths are in seconds of the scheduler's fixed-step or frame clock, or in frames. A repeating task
// runs after `delay` and then `interval` after each run.
class IScheduler {
public:
    virtual ~IScheduler() = default;
    virtual TaskCancelAction addFixTimeSchedule(float timeLength, Procedure<> callback) = 0;
    virtual TaskCancelAction addFrameTimeSchedule(float timeLength, Procedure<> callback) = 0;
    virtual TaskCancelAction addRepeatedFixTimeSchedule(float delay, float interval, Procedure<> callback) = 0;
    virtual TaskCancelAction addRepeatedFrameTimeSchedule(float delay, float interval, Procedure<> callback) = 0;
    virtual TaskCancelAction addRepeatedFrameNumberSchedule(int delay, int interval, Procedure<> callback) = 0;
    virtual TaskCancelAction addFrameNumberSchedule(int frame, Procedure<> callback) = 0;
    virtual TaskCancelAction addRealTimeSchedule(DateTime realTime, Procedure<> callback) = 0;
    virtual void pause() = 0;
    virtual void resume() = 0;
    virtual void clearAll() = 0;

    // The same with a parameter, bound now.
    template <class A>
    TaskCancelAction addFixTimeSchedule(float timeLength, std::type_identity_t<Procedure<A>> callback, A parameter) {
        return addFixTimeSchedule(timeLength, bound(std::move(callback), std::move(parameter)));
    }
    template <class A>
    TaskCancelAction addFrameTimeSchedule(float timeLength, std::type_identity_t<Procedure<A>> callback, A parameter) {
        return addFrameTimeSchedule(timeLength, bound(std::move(callback), std::move(parameter)));
    }
    template <class A>
    TaskCancelAction addFrameNumberSchedule(int frame, std::type_identity_t<Procedure<A>> callback, A parameter) {
        return addFrameNumberSchedule(frame, bound(std::move(callback), std::move(parameter)));
    }
    template <class A>
    TaskCancelAction addRealTimeSchedule(DateTime realTime, std::type_identity_t<Procedure<A>> callback, A parameter) {
        return addRealTimeSchedule(realTime, bound(std::move(callback), std::move(parameter)));
    }

private:
    template <class A>
    static Procedure<> bound(Procedure<A> callback, A parameter) {
        return [callback = std::move(callback), parameter = std::move(parameter)] { callback(parameter); };
    }
};

// Where everybody gets schedulers from, once whoever starts the program has said how to make them.
class SchedulerFactory {
public:
    static void setConstructor(Function<Ref<IScheduler>> fn);
    static bool isReady();
    static Ref<IScheduler> getScheduler();   // the process-wide one
    static Ref<IScheduler> makeScheduler();  // a new one, for owners that drop all their tasks at once
};

class NextFrame {
public:
    static TaskCancelAction execute(Procedure<> procedure);
};

class SchedulerExtension {
public:
    // Calls back at once when there is no time to wait.
    static TaskCancelAction addFixTimeImmediate(IScheduler& s, float timeLength, Procedure<> callback);
    // Cancels all, from the last to the first; the list ends empty.
    static void dispatch(std::vector<TaskCancelAction>& actions);
};

}  // namespace scheduler
}  // namespace TorqEngine
