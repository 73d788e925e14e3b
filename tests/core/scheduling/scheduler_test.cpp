/*
 * Checks the handles that cancel tasks, the factory that holds the shared scheduler, and the
 * helpers built on both. IdleScheduler stands in for a real one: it stores callbacks and never
 * runs them, so a test decides when a frame has come by calling them itself. Its handles write the
 * ids they cancel into a list. The factory's state is process-wide, so its test resets it before
 * and after.
 */
#include "core/scheduling/scheduler.h"

#include <gmock/gmock.h>

#include "core/process_wide.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;

// Holds a reference to the list, which therefore has to outlive the task and its handles.
struct NotedTask : ITask {
    explicit NotedTask(std::vector<int>& cancelled) : cancelled(cancelled) {}
    void cancel(int taskId) override { cancelled.push_back(taskId); }
    std::vector<int>& cancelled;
};

// Keeps what it is asked for.
struct IdleScheduler : IScheduler {
    using IScheduler::addFrameNumberSchedule;
    TaskCancelAction addFixTimeSchedule(float, Procedure<> callback) override { return keep(callback); }
    TaskCancelAction addFrameTimeSchedule(float, Procedure<> callback) override { return keep(callback); }
    TaskCancelAction addRepeatedFixTimeSchedule(float, float, Procedure<> callback) override { return keep(callback); }
    TaskCancelAction addRepeatedFrameTimeSchedule(float, float, Procedure<> callback) override {
        return keep(callback);
    }
    TaskCancelAction addRepeatedFrameNumberSchedule(int, int, Procedure<> callback) override { return keep(callback); }
    // Notes the delay for the tests to read. On its own this override would hide the base's
    // overloads that bind a parameter; the using declaration at the top of the struct keeps them
    // callable.
    TaskCancelAction addFrameNumberSchedule(int frame, Procedure<> callback) override {
        return frames = frame, keep(callback);
    }
    TaskCancelAction addRealTimeSchedule(DateTime, Procedure<> callback) override { return keep(callback); }
    void pause() override {}
    void resume() override {}
    void clearAll() override { callbacks.clear(); }

    // Each handle gets the same id, 7, but a task of its own.
    TaskCancelAction keep(const Procedure<>& callback) {
        callbacks.push_back(callback);
        return {7, std::make_shared<NotedTask>(cancelled)};
    }
    std::vector<Procedure<>> callbacks;
    std::vector<int> cancelled;
    int frames = 0;
};

// A handle is spent by its first dispatch, while copies taken earlier stay live. So action and
// copy cancel task 3 once each, and forgotten, cleared beforehand, does not.
TEST(TaskCancelAction, CancelsOnceForEachCopy) {
    std::vector<int> cancelled;
    TaskCancelAction action(3, std::make_shared<NotedTask>(cancelled));
    TaskCancelAction copy = action, forgotten = action;
    action.dispatch();
    action.dispatch();
    EXPECT_THAT(cancelled, ElementsAre(3));
    forgotten.clear();
    forgotten.dispatch();
    copy.dispatch();
    EXPECT_THAT(cancelled, ElementsAre(3, 3));

    std::vector<TaskCancelAction> all;
    for (int i = 1; i <= 3; ++i) all.emplace_back(i, std::make_shared<NotedTask>(cancelled));
    cancelled.clear();
    // Cancels from the last handle to the first and leaves the list empty.
    SchedulerExtension::dispatch(all);
    EXPECT_THAT(cancelled, ElementsAre(3, 2, 1));
    EXPECT_TRUE(all.empty());
}

TEST(SchedulerFactory, MakesOneForAllAndOthersOnRequest) {
    resetProcess();
    // With no constructor set there is nothing to make a scheduler with, and NextFrame depends on
    // the same one.
    EXPECT_THROW(SchedulerFactory::getScheduler(), Error);
    EXPECT_THROW(NextFrame::execute([] {}), Error);

    SchedulerFactory::setConstructor(&make<IdleScheduler>);
    const auto shared = SchedulerFactory::getScheduler();
    EXPECT_EQ(SchedulerFactory::getScheduler(), shared);
    EXPECT_NE(SchedulerFactory::makeScheduler(), shared);
    // Both temporaries live until the comparison is over, so the second cannot reuse the first
    // one's address.
    EXPECT_NE(SchedulerFactory::makeScheduler(), SchedulerFactory::makeScheduler());
    EXPECT_EQ(SchedulerFactory::getScheduler(), shared);

    int calls = 0;
    NextFrame::execute([&] { ++calls; });
    // The cast holds because the constructor set above makes nothing but IdleScheduler.
    auto& idle = static_cast<IdleScheduler&>(*shared);
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(idle.frames, 1);
    idle.callbacks.front()();
    EXPECT_EQ(calls, 1);
    // The trailing 5 is bound to the callback, so running it takes calls from 1 to 6.
    shared->addFrameNumberSchedule(
        1, [&](int more) { calls += more; }, 5);
    idle.callbacks.back()();
    EXPECT_EQ(calls, 6);

    // Taking the constructor away also ends the shared scheduler's use: getScheduler throws though
    // one was made before.
    SchedulerFactory::setConstructor({});
    EXPECT_THROW(SchedulerFactory::getScheduler(), Error);
    resetProcess();
}

TEST(SchedulerExtension, CallsAtOnceWhenThereIsNothingToWaitFor) {
    IdleScheduler scheduler;
    int calls = 0;
    // NaN counts as nothing to wait for, like zero and negative lengths. The callback runs within
    // the call, and the handle returned is false.
    for (const float length : {0.0f, -1.0f, NAN})
        EXPECT_FALSE(SchedulerExtension::addFixTimeImmediate(scheduler, length, [&] { ++calls; }));
    // A missing callback is passed over without an error, so calls stays at 3.
    EXPECT_FALSE(SchedulerExtension::addFixTimeImmediate(scheduler, 0, nullptr));
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(SchedulerExtension::addFixTimeImmediate(scheduler, 0.1f, [&] { ++calls; }));
    EXPECT_EQ(calls, 3);

    // A parameter is bound when the task is made.
    int value = 5, heard = 0;
    scheduler.addFrameNumberSchedule(2, Procedure<int>([&](int told) { heard = told; }), value);
    value = 6;
    scheduler.callbacks.back()();
    EXPECT_EQ(heard, 5);
}

}  // namespace
}  // namespace TorqEngine
