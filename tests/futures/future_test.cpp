/*
 * Checks futures and their promises: the order of handlers, the reporting of failures that nobody
 * handles, joining, recovery, time limits and progress. Time stands still unless a test moves it:
 * the fixture puts a hand-driven scheduler in place, and limits and progress reports run when
 * `advance` is called. Captured log lines serve as the list of warnings. Several tests drop a
 * future or promise from inside its own handler, or build very long rows, to show that neither
 * lifetime nor stack depth gets in the way.
 */
#include "futures/future.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/log_util.h"
#include "core/process_wide.h"
#include "futures/concurrent_extension.h"
#include "futures/event_stream.h"
#include "futures/future_with_progress.h"
#include "tests/core/log_capture.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Runs its frame tasks when the test says so.
class HandScheduler final : public IScheduler {
    struct Task final : ITask {
        // Leaves the emptied task in the list; the sweep at the end of `advance` takes it out. The
        // number is ignored, so `add` can hand out 0 for each task.
        void cancel(int) override { callback = {}; }
        Procedure<> callback;
        float due = 0;
        bool repeated = false;
    };

public:
    ~HandScheduler() override { clearAll(); }
    TaskCancelAction addFixTimeSchedule(float length, Procedure<> callback) override {
        return add(length, std::move(callback), false);
    }
    TaskCancelAction addFrameTimeSchedule(float length, Procedure<> callback) override {
        return add(length, std::move(callback), false);
    }
    // The interval is ignored: once the delay is over, the task runs on each `advance`.
    TaskCancelAction addRepeatedFixTimeSchedule(float delay, float, Procedure<> callback) override {
        return add(delay, std::move(callback), true);
    }
    TaskCancelAction addRepeatedFrameTimeSchedule(float delay, float, Procedure<> callback) override {
        return add(delay, std::move(callback), true);
    }
    TaskCancelAction addRepeatedFrameNumberSchedule(int, int, Procedure<> callback) override {
        return add(0, std::move(callback), true);
    }
    // Frame counts and real time are not followed. Such a task is due at the next `advance`.
    TaskCancelAction addFrameNumberSchedule(int, Procedure<> callback) override {
        return add(0, std::move(callback), false);
    }
    TaskCancelAction addRealTimeSchedule(DateTime, Procedure<> callback) override {
        return add(0, std::move(callback), false);
    }
    void pause() override {}
    void resume() override {}
    void clearAll() override {
        // Emptied before the list is cleared, because an `advance` in progress walks over its own
        // copy and would otherwise still run them.
        for (const auto& task : tasks_) task->callback = {};
        tasks_.clear();
    }
    void advance(float seconds) {
        now_ += seconds;
        // Walks over a copy, since a callback may add tasks or clear the list. What is added
        // meanwhile waits for the next `advance`.
        for (const auto& task : std::vector(tasks_))
            if (task->due <= now_ && task->callback) {
                // A copy again, because the callback may cancel its own task, which would destroy
                // the function while it runs.
                const auto callback = task->callback;
                // Emptied before the call, so the sweep below removes a task that runs once.
                if (!task->repeated) task->callback = {};
                callback();
            }
        std::erase_if(tasks_, [](const auto& task) { return !task->callback; });
    }
    std::size_t waiting() const { return tasks_.size(); }

private:
    TaskCancelAction add(float length, Procedure<> callback, bool repeated) {
        auto task = std::make_shared<Task>();
        task->callback = std::move(callback);
        task->due = now_ + length;
        task->repeated = repeated;
        tasks_.push_back(task);
        return {0, task};
    }
    std::vector<std::shared_ptr<Task>> tasks_;
    float now_ = 0;
};

class FutureTest : public testing::Test {
protected:
    FutureTest() {
        SchedulerFactory::setConstructor([this] { return scheduler; });
    }
    ~FutureTest() override { resetProcess(); }
    std::shared_ptr<HandScheduler> scheduler = std::make_shared<HandScheduler>();
    LogCapture log;
    // Refers to a member of `log` and so has to be declared after it.
    std::vector<std::string>& warnings = log.lines;
    std::vector<std::string> steps;
    Procedure<int> step(const std::string& name) {
        return [this, name](int) { steps.push_back(name); };
    }
};

TEST_F(FutureTest, CompletionHandlersRunBeforeTheOthersAndTheFirstOutcomeStays) {
    const Promise<int> p;
    p.future()->onSuccess(step("a"));
    p.future()->onComplete([&](const Validation<int>&) { steps.push_back("b"); });
    p.future()->onSuccess(step("c"));
    p.resolve(1);
    p.reject("late");
    // "b" was added second but listens for completion, and those handlers go first. The later
    // `reject` changes nothing and is not reported either.
    EXPECT_THAT(steps, ElementsAre("b", "a", "c"));
    EXPECT_EQ(p.future()->value(), 1);
    EXPECT_TRUE(warnings.empty());
}

TEST_F(FutureTest, APromiseMaySayWhatItIsAbout) {
    const Promise<int> p;
    EXPECT_EQ(p.future()->message(), "");
    p.setMessage("the daily chest");
    EXPECT_EQ(p.future()->message(), "the daily chest");
}

TEST_F(FutureTest, OnlyFailuresThatNobodyHandlesAreReported) {
    Promise<int> noticed, unnoticed, mapped;
    noticed.future()->onComplete([](const Validation<int>&) {});
    // Listening for success alone does not count as handling the failure, whereas the `onComplete`
    // handler above does.
    unnoticed.future()->onSuccess(step("never"));
    noticed.reject("seen");
    unnoticed.reject("gone wrong");
    EXPECT_THAT(warnings, ElementsAre("Unhandled Promise Failure Type: int Message: gone wrong"));
    (void)mapped.future()->map([](int i) { return std::to_string(i); });
    mapped.reject("far away");
    EXPECT_EQ(warnings.size(), 2u);  // by the mapped future, of another type
    (void)Future<>::failure<int>("known")->map([](int i) { return i; });
    (void)Future<>::sequence<int>({Future<>::success(1), Future<>::failure<int>("known")});
    // A failure that was already known when the new futures were made from it is not reported by
    // them.
    EXPECT_EQ(warnings.size(), 2u);
    (void)Future<>::sequence<int>({Future<>::success(1), noticed.future()});
    // The promise's own handler noticed this failure, but the sequence made from it has none and
    // reports it in its own name.
    EXPECT_EQ(warnings.size(), 3u);
    EXPECT_TRUE(steps.empty());
}

TEST_F(FutureTest, AFailureIsReportedOnceWhereverItComesFrom) {
    const Promise<int> later;
    (void)Future<>::success(1)->flatmap([&](int) { return later.future(); });
    later.reject("after a known value");
    // Two futures fail here, the inner one and the one made by `flatmap`, and the log gets one
    // line.
    EXPECT_THAT(warnings, ElementsAre(HasSubstr("after a known value")));
    warnings.clear();

    const PromiseWithProgress<int> load;
    load.futureWithProgress()->onFailure([](const Exception&) {});
    load.reject("no such file");
    (void)FutureWithProgress<>::sequence<int>({load.futureWithProgress()});
    EXPECT_THAT(warnings, ElementsAre(HasSubstr("no such file")));
}

TEST_F(FutureTest, ErrorsTravelAsTheVerySameObject) {
    const Promise<int> p;
    const Exception error(ArgumentError("broken egg"));
    const auto end = p.future()
                         ->map([](int i) { return i + 1; })
                         ->flatmap([](int i) { return Future<>::success(i); })
                         ->andThen([](const auto&) {});
    p.reject(error);
    // Passed on through three steps without being wrapped or copied into a new error, so its type
    // survives and `value` throws it as an ArgumentError.
    EXPECT_EQ(end->exception(), error);
    EXPECT_THROW(end->value(), ArgumentError);
    EXPECT_THROW(Promise<int>().future()->value(), InvalidOperationError);
}

TEST_F(FutureTest, AHandlerThatThrowsKeepsNobodyFromHearing) {
    const Promise<int> p;
    const auto held = std::make_shared<int>();
    p.future()->onSuccess([held](int) { throw Error("no"); });
    p.future()->onSuccess(step("heard"));
    // The error comes out of `resolve` after the other handler has been called. The value is kept
    // and the handlers are released all the same.
    EXPECT_THROW(p.resolve(3), Error);
    EXPECT_EQ(p.future()->value(), 3);
    EXPECT_EQ(held.use_count(), 1);
    EXPECT_THAT(steps, ElementsAre("heard"));
}

TEST_F(FutureTest, ALongRowOfFollowersMayBeDropped) {
    const auto held = std::make_shared<int>();
    {
        const Promise<int> never;
        for (int i = 0; i < 100'000; ++i) never.future()->onSuccess([held](int) {});
    }
    // The handlers have to be released one after another. If each were destroyed from within the
    // one before it, the row would need a stack 100'000 calls deep.
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(FutureTest, AHandlerMayDropItsFuture) {
    const std::string text = "long enough to lie on the heap";
    // In the first round the handler runs from within `resolve`, in the second at once from within
    // `onSuccess`.
    for (const bool early : {false, true}) {
        Promise<std::string> promise;
        Ref<Future<std::string>> future = promise.future();
        if (early) promise.resolve(text);
        std::string heard;
        const auto hear = [&](const std::string& value) {
            promise = {};
            future = nullptr;
            // Read after both variables are gone. The reference points at the future's own text,
            // so something must still hold that future during the call.
            heard = value;
        };
        // In the early round the value is already set, and a fresh promise takes the call below
        // without touching the future under test.
        const Promise<std::string> writer = early ? Promise<std::string>() : promise;
        future->onSuccess(hear);
        writer.resolve(text);
        EXPECT_EQ(heard, text);
    }
    Ref<Future<std::string>> known = Future<>::success(text);
    const auto next = known->flatmap([&](const std::string& value) {
        // The same rule for a function given to `flatmap`: its argument has to outlast the future
        // that was just dropped. The two cases below do it while one future completes another.
        known = nullptr;
        return Future<>::success(value + "!");
    });
    EXPECT_EQ(next->value(), text + "!");
    known = Future<>::success(text);
    const Promise<std::string> follower;
    follower.future()->onSuccess([&](const std::string&) { known = nullptr; });
    follower.completeWithFuture(known);
    EXPECT_EQ(follower.future()->value(), text);

    auto promise = std::make_unique<Promise<std::string>>();
    const auto kept = promise->future();
    // Destroys the promise while its own `completeWithFuture` is still running.
    kept->onSuccess([&](const std::string&) { promise = nullptr; });
    promise->completeWithFuture(Future<>::success(text));
    EXPECT_EQ(kept->value(), text);
}

TEST_F(FutureTest, AValidationHoldsWhatItsFunctionReturns) {
    EXPECT_EQ(Validation<Value>([] { return 5; }).value(), Value(5));
    EXPECT_FALSE(Validation<bool>([] { return false; }).value());
    EXPECT_TRUE(Validation<bool>([]() -> bool { throw Error("no"); }).hasException());
    // A returned Validation is taken over as it is, so the inner error is the outcome and not a
    // value wrapped around it.
    EXPECT_EQ(Validation<Value>([] { return Validation<Value>(Exception(Error("inner"))); }).toString(), "inner");
    // Where the value is itself a function type, the lambda is stored and not called for its
    // result.
    EXPECT_TRUE(Validation<Procedure<>>([] {}).value()) << "a function is a value too";
}

TEST_F(FutureTest, SequenceWaitsInOrder) {
    std::vector<Promise<int>> p(3);
    const auto all = Future<>::sequence<int>({p[0].future(), p[1].future(), p[2].future()});
    p[2].reject("third");
    p[0].resolve(1);
    // The third has failed, but the sequence goes through its members in order and is still
    // waiting for the second. The failure shows once that one is resolved.
    EXPECT_FALSE(all->isCompleted());
    p[1].resolve(2);
    EXPECT_EQ(all->exception().message(), "third");
    EXPECT_TRUE(Future<>::sequence(std::vector<Ref<Future<int>>>())->value().empty());

    const std::vector<Ref<Future<int>>> many(100'000, Future<>::success(7));
    // With 100'000 futures that are already complete, going on from one to the next must not nest
    // a call for each.
    EXPECT_EQ(Future<>::sequence(many)->value().size(), many.size());
}

TEST_F(FutureTest, WhatIsDroppedWhileOthersWaitForItIsReleased) {
    std::weak_ptr<Future<int>> first, second;
    {
        const Promise<int> p, q;
        first = p.future();
        second = q.future();
        (void)Future<>::sequence<int>({p.future(), q.future()});
    }
    // Both promises end without an outcome. The sequence that waited for them is not held by
    // anybody and must not keep them alive through its own handlers.
    EXPECT_TRUE(first.expired());
    EXPECT_TRUE(second.expired());
}

TEST_F(FutureTest, JoiningFutures) {
    const auto yes = Future<>::success(true), no = Future<>::success(false);
    const auto failed = Future<>::failure<bool>("broken");
    EXPECT_FALSE(Future<>::allTrue({yes, no, yes})->value());
    EXPECT_TRUE(Future<>::allTrue({})->value());
    // The last member does not complete, so the failure has to be passed on without waiting for
    // it.
    EXPECT_EQ(Future<>::allTrue({yes, failed, Promise<bool>().future()})->exception().message(), "broken");
    // Succeeds although a member failed, as each outcome is kept in its place, be it value or
    // error.
    const auto batch = Future<>::batch<bool>({yes, failed});
    EXPECT_TRUE(batch->value()[0].value());
    EXPECT_EQ(batch->value()[1].toString(), "broken");
    // When both have failed, it is the second one's error that counts.
    EXPECT_EQ(Future<>::pipeWith(Future<>::failure<int>("a"), Future<>::failure<int>("b"))->exception().message(), "b");
    // A recovery that fails too gives back the first error and not its own.
    EXPECT_EQ(Future<>::recoverWith(failed, [](const Exception&) { return Future<>::failure<bool>("again"); })
                  ->exception()
                  .message(),
              "broken");
    EXPECT_TRUE(Future<>::recoverWith(failed, [&](const Exception&) { return yes; })->value());
    EXPECT_EQ(Future<>::predict(
                  Future<>::success(3), [] {}, [](int i) { return i > 5; })
                  ->exception()
                  .message(),
              "Prediction Verification Failed");
    EXPECT_TRUE(Future<>::exceptionToFailure([]() -> Ref<Future<int>> { throw KeyNotFoundError("x"); })
                    ->exception()
                    .as<KeyNotFoundError>());
}

TEST_F(FutureTest, TimeLimitsCountGameTime) {
    const Promise<int> slow, quick;
    const auto late = Future<>::rejectAfter(slow.future(), 2.5f);
    const auto standIn = Future<>::resolveAfter(slow.future(), 2);
    const auto inTime = Future<>::rejectAfter(quick.future(), 2.5f);
    scheduler->advance(1);
    quick.resolve(4);
    EXPECT_FALSE(late->isCompleted());
    // The clock now stands at exactly 2.5, which covers both limits on the slow future. One fails
    // with the timeout, the other succeeds with 0. The quick one had its 4 after 1 second, so its
    // limit no longer matters.
    scheduler->advance(1.5f);
    EXPECT_THAT(late->exception().message(), HasSubstr(" timeout after 2.5 seconds."));
    EXPECT_EQ(standIn->value(), 0);
    EXPECT_EQ(inTime->value(), 4);
    // A future that is already complete is returned itself, without a limit around it.
    EXPECT_EQ(Future<>::rejectAfter(quick.future(), 1), quick.future());
}

TEST_F(FutureTest, CheckedContinuations) {
    const auto answer = Future<>::success(3);
    int calls = 0;
    ConcurrentExtension::onSuccessCheck(answer, 3, [&] { ++calls; });
    ConcurrentExtension::onSuccessCheck(answer, 4, [&] { ++calls; });
    EXPECT_EQ(ConcurrentExtension::mapCheck(answer, 3, [&] { ++calls; })->value(), 3);
    // One call each from the first `onSuccessCheck` and from `mapCheck`; the check against 4 does
    // not match the value 3.
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(ConcurrentExtension::flatmapCheck(answer, 3, [] { return Future<>::success(9); })->value(), 9);
    EXPECT_TRUE(ConcurrentExtension::tryMap(answer, [](int) -> int { throw FormatError("bad"); })
                    ->exception()
                    .as<FormatError>());
    EXPECT_EQ(ConcurrentExtension::validateWith(answer, 3, [] { return Validation<int>(5); })->value(), 5);
    const auto failed = Future<>::failure<int>(Exception(IndexError("out")));
    EXPECT_EQ(ConcurrentExtension::recoverWithException<IndexError>(
                  failed, [](const IndexError&) { return Future<>::success(1); })
                  ->value(),
              1);
    // The failure is of another type, so the recovery is not called and the future stays failed.
    EXPECT_TRUE(ConcurrentExtension::recoverWithException<FormatError>(failed, [](const FormatError&) {
                    return Future<>::success(1);
                })->isFailure());
    const auto all = ConcurrentExtension::batch<int>({1, Exception(Error("first")), 2, Exception(Error("second"))});
    // The result carries the first error, while both of them are written to the log.
    EXPECT_EQ(all.exception().message(), "first");
    EXPECT_THAT(warnings, testing::IsSupersetOf({HasSubstr("first"), HasSubstr("second")}));
}

TEST_F(FutureTest, ProgressIsAskedDownTheChain) {
    const PromiseWithProgress<int> a, b([] { return 0.2f; });
    EXPECT_EQ(a.futureWithProgress()->progress(), 0);
    a.setProgressFn([] { return 0.5f; });
    const auto both = FutureWithProgress<>::sequence<int>({a.futureWithProgress(), b.futureWithProgress()});
    // The mean of the members: (0.5 + 0.2) / 2. A finished member counts as 1, so it becomes (1 +
    // 0.2) / 2 = 0.6 once `a` is resolved.
    EXPECT_FLOAT_EQ(both->progress(), 0.35f);
    const auto next =
        a.futureWithProgress()->flatmap([&](int) { return b.futureWithProgress(); }, [](float p) { return p / 2; });
    EXPECT_FLOAT_EQ(next->progress(), 0.25f);
    a.resolve(1);
    EXPECT_FLOAT_EQ(both->progress(), 0.6f);
    // The function is applied to whichever future is running at the time: 0.5 / 2 before, and 0.2
    // / 2 after the switch to `b`. The progress may therefore fall.
    EXPECT_FLOAT_EQ(next->progress(), 0.1f);
    b.resolve(2);
    EXPECT_EQ(both->progress(), 1);
    EXPECT_THAT(both->value(), ElementsAre(1, 2));
    const PromiseWithProgress<int> polled;
    polled.setProgressFn([&] {
        polled.resolve(3);
        return 0.9f;
    });
    // The question itself completes the future. The answer has to follow the new state, so it is 1
    // and not the 0.9 that was returned.
    EXPECT_EQ(polled.futureWithProgress()->progress(), 1);
    const auto failed = FutureWithProgress<>::failure<int>("gone");
    EXPECT_EQ(failed->progress(), 1);
    EXPECT_EQ(warnings.size(), 1u);
}

TEST_F(FutureTest, OneWithProgressWillDoForAnyOther) {
    const auto three = FutureWithProgress<>::success(3);
    const auto broken = FutureWithProgress<>::failure<int>("broken");
    int checked = 0;
    const auto check = [&] { ++checked; };
    // Takes any argument, so it serves both the recovery that gets an Exception and the one that
    // gets the typed error.
    const auto four = [](const auto&) { return Future<>::success(4); };
    EXPECT_EQ(Future<>::rejectAfter(three, 5)->value(), 3);
    EXPECT_EQ(Future<>::recoverWith(broken, four)->value(), 4);
    EXPECT_EQ(Future<>::pipeWith(three, Future<>::success(5))->value(), (Pair<int, int>{3, 5}));
    EXPECT_EQ(Future<>::asAny(three)->progress(), 1);
    EXPECT_EQ(ConcurrentExtension::mapCheck(three, 3, check)->value(), 3);
    EXPECT_EQ(ConcurrentExtension::tryMap(three, [](int i) { return i + 1; })->value(), 4);
    EXPECT_EQ(ConcurrentExtension::recoverWithException<Error>(broken, four)->value(), 4);
    ConcurrentExtension::onSuccessCheck(three, 3, check);
    EXPECT_EQ(checked, 2);
}

TEST_F(FutureTest, AnAbandonedLoadKeepsItsLastProgress) {
    auto load = std::make_unique<PromiseWithProgress<int>>([] { return 0.3f; });
    const PromiseWithProgress<int> done([] { return 0.3f; });
    const auto both = FutureWithProgress<>::sequence<int>({load->futureWithProgress(), done.futureWithProgress()});
    EXPECT_FLOAT_EQ(both->progress(), 0.3f);
    load = nullptr;
    // The dropped load still counts with the 0.3 it gave last, and the mean stays at 0.3. With the
    // other one done it is (0.3 + 1) / 2 = 0.65.
    EXPECT_FLOAT_EQ(both->progress(), 0.3f);
    done.resolve(1);
    EXPECT_FLOAT_EQ(both->progress(), 0.65f);
}

TEST_F(FutureTest, ReportingProgressEndsByItselfWithoutTheLastOne) {
    const PromiseWithProgress<int> p([] { return 0.4f; });
    std::vector<float> reported;
    FutureWithProgress<>::reportProgressPerFrame(p.futureWithProgress(),
                                                 [&](float progress) { reported.push_back(progress); });
    scheduler->advance(0.1f);
    scheduler->advance(0.1f);
    p.resolve(1);
    scheduler->advance(0.1f);
    // Two frames are reported while the future is open. The third finds it complete, reports no
    // final 1 and ends the repeated task, so the scheduler has nothing left.
    EXPECT_THAT(reported, ElementsAre(0.4f, 0.4f));
    EXPECT_EQ(scheduler->waiting(), 0u);
}

TEST_F(FutureTest, AStreamIsAwaitedForALimitedTime) {
    Generator<int> source;
    const auto next = EventStream<>::awaitMessage(source.stream(), 1);
    const auto large = EventStream<>::awaitMessageWithFilter(
        source.stream(), [](int value) { return value > 5; }, 1);
    source.push(3);
    // The limit is reached with the 3 already delivered to the first future. The filtered one
    // refused the 3 and fails here, so the 7 comes too late for it.
    scheduler->advance(1);
    source.push(7);
    EXPECT_EQ(next->value(), 3);
    EXPECT_TRUE(large->isFailure());
}

}  // namespace
}  // namespace TorqEngine
