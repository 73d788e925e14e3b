/*
 * Schedules tasks by game time, frame number, fixed time and date, then steps the engine and
 * compares what ran. Tasks leave their names in a shared list, so its order shows when each was
 * due. Further tests cover cancelling, errors, pauses and who keeps a task alive. The last ones
 * deal with objects that share a driver and with clocks that have run for long.
 */
#include "host/schedule/scheduler.h"

#include <gmock/gmock.h>

#include "engine/time.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using testing::ElementsAre;

class SchedulerTest : public RunningEngine {
protected:
    Ref<Scheduler> scheduler = make<Scheduler>();
    std::vector<std::string> ran;
    Procedure<> note(const std::string& name) {
        return [this, name] { ran.push_back(name); };
    }
};

TEST_F(SchedulerTest, EachClockRunsWhatIsDue) {
    WallClock::set(DateTime::of(2024, 1, 1));
    scheduler->addFrameTimeSchedule(0.25f, note("time"));
    scheduler->addFrameNumberSchedule(1, note("next frame"));
    // A step adds 0.1 seconds, so this is due in the second, at 0.2, and the task for 0.25 in the
    // third, at 0.3.
    scheduler->addRealTimeSchedule(DateTime::of(2024, 1, 1) + TimeSpan::fromSeconds(0.15), note("date"));
    steps(1);
    EXPECT_THAT(ran, ElementsAre("next frame"));
    steps(1);
    EXPECT_THAT(ran, ElementsAre("next frame", "date"));
    steps(1);
    EXPECT_THAT(ran, ElementsAre("next frame", "date", "time"));
}

TEST_F(SchedulerTest, AQuarterOfASecondTakesThirteenFixedSteps) {
    // Hides the fixture's steps() in this test, which calls the engine directly with steps of 0.02
    // seconds.
    int steps = 0;
    scheduler->addRepeatedFixTimeSchedule(0, 0.001f, [&] { ++steps; });
    scheduler->addFixTimeSchedule(0.25f, [&] { ran.push_back(std::to_string(steps)); });
    for (int i = 0; i < 20; ++i) engine::Engine::step(0.02f);
    // 0.25 / 0.02 is 12.5, so the task is due in the 13th step. The count is 12 or 13 depending on
    // which of the two tasks runs first in that step.
    EXPECT_THAT(ran, ElementsAre(testing::AnyOf("12", "13")));
}

TEST_F(SchedulerTest, OldHandlesNeverCancelLaterTasks) {
    auto first = scheduler->addFrameNumberSchedule(1, note("first"));
    steps(1);
    scheduler->addFrameNumberSchedule(1, note("second"));  // uses the first one's record again
    // The record now belongs to the second task, which must still run.
    first.dispatch();
    auto third = scheduler->addFrameNumberSchedule(2, note("third"));
    auto copy = third;
    third.dispatch();
    third.dispatch();
    // Cancelling again, also through a copy of the handle, has no further effect.
    copy.dispatch();
    steps(3);
    EXPECT_THAT(ran, ElementsAre("first", "second"));
}

TEST_F(SchedulerTest, RepetitionsCountFromTheirLastRunAndSurviveErrors) {
    int runs = 0;
    // The 0.25 seconds count from the actual run and not from the time it was due: after 0.1 the
    // next is due at 0.35 and runs at 0.4.
    auto task = scheduler->addRepeatedFrameTimeSchedule(0.05f, 0.25f, [&] {
        ++runs;
        throw Error("every time");
    });
    steps(7);  // at 0.1, 0.4, 0.7
    EXPECT_EQ(runs, 3);
    task.dispatch();
    steps(10);
    EXPECT_EQ(runs, 3);
    scheduler->addRepeatedFrameTimeSchedule(0, 0.1f, [&] {
        ++runs;
        scheduler->clearAll();  // ends this one too
    });
    steps(5);
    EXPECT_EQ(runs, 4);
    int always = 0;
    // An interval of zero means once in each step, not without end within one.
    auto each = scheduler->addRepeatedFrameTimeSchedule(0, 0, [&] { ++always; });
    steps(3);
    EXPECT_EQ(always, 3);
    each.dispatch();
}

TEST_F(SchedulerTest, ARepetitionThatHoldsItsOwnEndIsReleasedWithTheScheduler) {
    auto end = std::make_shared<TaskCancelAction>();
    *end = scheduler->addRepeatedFrameTimeSchedule(0, 0, [end] {});
    // The task holds the handle and the scheduler holds the task. Once the test drops its own
    // pointer, this weak one tells whether the task still exists.
    const std::weak_ptr<TaskCancelAction> held = end;
    end = nullptr;
    steps(2);
    EXPECT_FALSE(held.expired());
    scheduler->clearAll();
    EXPECT_TRUE(held.expired());
}

TEST_F(SchedulerTest, AnErrorEndsTheStepAndTheOthersRunInTheNext) {
    scheduler->addFrameNumberSchedule(1, [] { throw Error("broken"); });
    scheduler->addFrameNumberSchedule(1, note("after"));
    steps(1);
    // The error ends the step before the second task has its turn, but that task is kept for the
    // next one.
    EXPECT_TRUE(ran.empty());
    steps(1);
    EXPECT_THAT(ran, ElementsAre("after"));
}

TEST_F(SchedulerTest, PausesAndStandsStillWithTheGamesTime) {
    scheduler->addFrameNumberSchedule(2, note("late"));
    scheduler->pause();
    steps(5);
    scheduler->resume();
    engine::Time::setScale(0);
    // Frames do not count while the time scale is 0, nor while paused, so the task still needs its
    // full two steps afterwards.
    steps(5);
    engine::Time::setScale(1);
    steps(1);
    EXPECT_TRUE(ran.empty());
    steps(1);
    EXPECT_THAT(ran, ElementsAre("late"));
    scheduler->addFrameNumberSchedule(1, note("never"));
    scheduler->clearAll();
    steps(2);
    EXPECT_EQ(ran.size(), 1u);
}

// Writes into the test's own list through a reference, so that list must outlive the walker.
struct Walker final : PrioritisedAbstractTimeDriven {
    Walker(std::vector<std::string>& ran, ComponentTimePriority turn, bool last = false)
        : ran(ran), turn(turn), last(last) {}
    // Walkers with the same id share one driver, a scene object of that name.
    std::string priorityListId() const override { return "walkers"; }
    ComponentTimePriority priority() const override { return turn; }
    bool enableFixedTime() const override { return false; }
    bool enableFrameTime() const override { return !last; }
    bool enableLateFrameTime() const override { return last; }
    void frameExecute(float) override { ran.push_back(toText(turn)); }
    void lateFrameExecute(float) override { ran.push_back("last"); }
    std::vector<std::string>& ran;
    const ComponentTimePriority turn;
    const bool last;
};

TEST_F(SchedulerTest, ThoseWhoShareADriverComeByPriorityAndLeaveItToTheOthers) {
    using enum ComponentTimePriority;
    const auto last = make<Walker>(ran, Normal, true);
    // Made in the opposite order of their turns, so that priority and not age decides.
    auto normal = make<Walker>(ran, Normal), early = make<Walker>(ran, VeryEarly);
    steps(1);
    EXPECT_THAT(ran, ElementsAre("VeryEarly", "Normal", "last"));
    // There are two ways to leave the driver: letting go of the last reference, or dispose().
    normal.reset();
    early->dispose();
    ran.clear();
    steps(1);
    EXPECT_THAT(ran, ElementsAre("last"));
    last->dispose();
    // The driver's object goes with the last walker that used it.
    EXPECT_FALSE(engine::Scene::find("walkers"));
}

TEST_F(SchedulerTest, TimersStillRunAfterAWeek) {
    const auto old = make<TimeScalableScheduler>();
    // Ten steps of 0.1 seconds make 700,000 seconds, over eight days. Around that value
    // neighbouring floats are 0.0625 apart, so adding 1/60 to a float would change nothing and the
    // timer would stand still.
    old->setTimeScale(700'000);
    steps(10);
    old->setTimeScale(1);
    old->addFrameTimeSchedule(1, note("a second later"));
    // 59/60 of a second is just too early, and three more steps make 62/60.
    for (int i = 0; i < 59; ++i) engine::Engine::step(1.0f / 60);
    EXPECT_TRUE(ran.empty());
    for (int i = 0; i < 3; ++i) engine::Engine::step(1.0f / 60);
    EXPECT_EQ(ran.size(), 1u);
}

}  // namespace
}  // namespace TorqStage
