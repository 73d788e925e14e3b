#pragma once

#include <array>

#include "core/heap.h"
#include "core/scheduling/scheduler.h"
#include "host/schedule/time_driven.h"

namespace TorqStage {

// The waiting callbacks of one clock, which counts seconds, frames or dates.
template <class Due>
class TaskQueue {
    // Records are used again; their number tells one use from the next.
    struct Task final : ITask {
        void cancel(int taskId) override {
            if (taskId == number) callback = {};
        }
        int compareTo(const Task& other) const { return compare(due, other.due); }

        Due due{};
        Procedure<> callback;
        int number = 0;
    };

public:
    // The first records are made ahead, in one piece.
    TaskQueue() {
        const auto made = std::make_shared<std::array<Task, 16>>();
        spare_.reserve(made->size());
        for (Task& task : *made) spare_.emplace_back(made, &task);
    }
    TaskCancelAction add(Due due, Procedure<> callback) {
        std::shared_ptr<Task> task = spare_.empty() ? std::make_shared<Task>() : std::move(spare_.back());
        if (!spare_.empty()) spare_.pop_back();
        task->due = due;
        task->callback = std::move(callback);
        task->number = ++lastNumber_;
        waiting_.push(task);
        return {task->number, task};
    }
    // What is due by `clock`, which is read anew before each task. One that throws ends the run; the others are next.
    void run(const Due& clock) {
        while (!waiting_.empty() && waiting_.top()->due <= clock) {
            const auto task = waiting_.pop();
            const auto callback = std::exchange(task->callback, {});
            task->number = 0;
            spare_.push_back(task);
            if (callback) callback();
        }
    }
    void clear() {
        while (!waiting_.empty()) {
            const auto task = waiting_.pop();
            task->callback = {};
            task->number = 0;
        }
    }

private:
    Heap<std::shared_ptr<Task>> waiting_;
    std::vector<std::shared_ptr<Task>> spare_;
    int lastNumber_ = 0;
};

// Runs callbacks later: after a time of fixed steps or frames, after a number of frames, or at a date. Made with
// `make<Scheduler>()`; it ends with its last holder.
class Scheduler : public AbstractTimeDriven, public IScheduler {
public:
    ~Scheduler() override;

    using IScheduler::addFixTimeSchedule;
    using IScheduler::addFrameNumberSchedule;
    using IScheduler::addFrameTimeSchedule;
    using IScheduler::addRealTimeSchedule;
    TaskCancelAction addFixTimeSchedule(float timeLength, Procedure<> callback) override;
    TaskCancelAction addFrameTimeSchedule(float timeLength, Procedure<> callback) override;
    TaskCancelAction addRepeatedFixTimeSchedule(float delay, float interval, Procedure<> callback) override;
    TaskCancelAction addRepeatedFrameTimeSchedule(float delay, float interval, Procedure<> callback) override;
    TaskCancelAction addRepeatedFrameNumberSchedule(int delay, int interval, Procedure<> callback) override;
    TaskCancelAction addFrameNumberSchedule(int frame, Procedure<> callback) override;
    TaskCancelAction addRealTimeSchedule(DateTime realTime, Procedure<> callback) override;
    void pause() override { paused_ = true; }
    void resume() override { paused_ = false; }
    void clearAll() override;

protected:
    bool enableFixedTime() const override { return true; }
    bool enableFrameTime() const override { return true; }
    void fixedTimeExecute(float deltaTime) override;
    void frameExecute(float deltaTime) override;
    void disposeTimer() override;

    virtual DateTime getNow() const { return WallClock::now(); }
    // The last part of every frame step.
    virtual void processRealTimeTask();

private:
    template <class Due>
    TaskCancelAction repeat(TaskQueue<Due>& queue, const Due& clock, Due delay, Due interval, Procedure<> callback);

    TaskQueue<double> fixedTimeTasks_, frameTimeTasks_;
    TaskQueue<std::int64_t> frameNumberTasks_;
    TaskQueue<DateTime> realTimeTasks_;
    // Doubles: a float stands still after some days.
    double fixedTime_ = 0, frameTime_ = 0;
    std::int64_t frame_ = 0;
    bool paused_ = false;
};

// A scheduler whose clocks run at a pace of their own.
class TimeScalableScheduler final : public Scheduler {
public:
    void setTimeScale(float timeScale) { timeScale_ = timeScale; }

private:
    void fixedTimeExecute(float deltaTime) override { Scheduler::fixedTimeExecute(deltaTime * timeScale_); }
    void frameExecute(float deltaTime) override { Scheduler::frameExecute(deltaTime * timeScale_); }

    float timeScale_ = 1;
};

}  // namespace TorqStage
