/*
 * Hands coroutines and thread work to the executors and checks when, and on which thread, their
 * ends are reported. Coroutines advance with the engine's steps. Results of threads are delivered
 * while the main thread drives the engine, so those tests wait with runUntil() and do not block on
 * the thread.
 */
#include "host/executor.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/time.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using engine::Routine;
using engine::Wait;
using testing::ElementsAre;

class Executors : public RunningEngine {
protected:
    // Created on the test's own thread, before any work is handed over from another.
    Executors() { MainThreadExecutor::create(); }
    std::vector<std::string> ran;
};

Routine nothing() { co_return; }
Routine twoFrames(std::vector<std::string>* ran) {
    ran->push_back("first");
    co_yield Wait::frame();
    ran->push_back("second");
}

TEST_F(Executors, ARoutineSaysWhenItHasEnded) {
    const auto executor = RoutineExecutor::instance();
    executor->execute(nothing(), [&] { ran.push_back("at once"); });
    executor->execute(twoFrames(&ran), [&] { ran.push_back("end"); });
    // execute() runs a routine up to its first yield before it returns, so one without a yield has
    // already reported its end here.
    EXPECT_THAT(ran, ElementsAre("at once", "first"));
    steps(2);
    EXPECT_THAT(ran, ElementsAre("at once", "first", "second", "end"));
}

Routine attempt(std::shared_ptr<RetrySupport> support, std::vector<float>* starts) {
    starts->push_back(static_cast<float>(engine::Time::now()));
    // The first two attempts ask for another and the third does not, which makes three starts.
    if (starts->size() < 3) {
        support->requestRetry(0.3f);
        support->requestRetry(1);  // the last word counts
    }
    co_return;
}

TEST_F(Executors, ARoutineIsTriedAgainForAsLongAsItAsks) {
    std::vector<float> starts;
    // Takes a function and not a routine, because a finished coroutine cannot be started again:
    // each attempt needs a new one.
    RoutineExecutor::instance()->executeWithRetry(
        [&](const std::shared_ptr<RetrySupport>& support) { return attempt(support, &starts); });
    steps(40);
    ASSERT_EQ(starts.size(), 3u);
    // A retry may start one step of 0.1 seconds late, hence the tolerance.
    EXPECT_NEAR(starts[1] - starts[0], 1, 0.11);
    EXPECT_NEAR(starts[2] - starts[1], 1, 0.11);
}

TEST_F(Executors, WhatAThreadFindsOutArrivesOnTheMainThread) {
    const auto main = std::this_thread::get_id();
    const auto arrived = [&](const Ref<Future<bool>>& work) {
        std::string outcome;
        // Holds even if the thread has already finished, since the result waits for the main
        // thread to run the engine.
        EXPECT_FALSE(work->isCompleted());
        work->onComplete([&](const Validation<bool>& result) {
            EXPECT_EQ(std::this_thread::get_id(), main);
            outcome = result.hasException() ? result.exception().message() : "done";
        });
        // An empty outcome means no answer yet, so the error messages used here must not be empty.
        EXPECT_TRUE(engine::Engine::runUntil([&] { return !outcome.empty(); }, 10000));
        return outcome;
    };
    EXPECT_EQ(arrived(ThreadUtil::executeInThreadWithFuture([] {})), "done");
    // A future that was complete beforehand still comes back open and settles in a later step.
    EXPECT_EQ(arrived(ThreadUtil::currentThreadResolve(Future<>::success(true))), "done");
    const Promise<bool> elsewhere;
    const auto here = ThreadUtil::currentThreadResolve(elsewhere.future());
    ThreadUtil::executeInThread(
        [elsewhere] { ThreadUtil::executeInMainThread([elsewhere] { elsewhere.resolve(true); }); });
    EXPECT_EQ(arrived(here), "done");
    EXPECT_EQ(arrived(ThreadUtil::executeInThreadWithFuture([] { throw Error("the disk is full"); })),
              "the disk is full");
    // Waited for as well, as the log entry need not be there at the moment the future fails.
    EXPECT_TRUE(engine::Engine::runUntil([&] { return engine::Log::contains("the disk is full"); }, 10000));
}

}  // namespace
}  // namespace TorqStage
