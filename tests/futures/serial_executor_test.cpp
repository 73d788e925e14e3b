/*
 * Checks in which order a serial executor runs its tasks and what an error does to the queue.
 * Tasks from note() add a letter to the string ran, so its text is the order of execution.
 * Submitting only queues work; it happens on the thread that runs the executor.
 */
#include "futures/serial_executor.h"

#include <gtest/gtest.h>

#include <thread>

namespace TorqEngine {
namespace {

struct SerialExecutorTest : testing::Test {
    Procedure<> note(char name) {
        return [this, name] { ran += name; };
    }
    Ref<SerialExecutor> executor = make<SerialExecutor>();
    std::string ran;
};

TEST_F(SerialExecutorTest, WhatATaskSubmitsWaitsForTheNextBatch) {
    EXPECT_FALSE(executor->doRun());
    executor->submit([this] {
        ran += 'a';
        executor->submit(note('c'));
    });
    executor->submit(note('b'));
    EXPECT_TRUE(executor->doRun());
    EXPECT_EQ(ran, "ab");
    executor->submit(note('d'));
    // c was submitted during the batch and d after it, so a limit of 1 takes c and leaves d.
    EXPECT_EQ(executor->runAtMost(0), 0);
    EXPECT_EQ(executor->runAtMost(1), 1);
    EXPECT_EQ(ran, "abc");
    executor->run();
    EXPECT_EQ(ran, "abcd");
}

TEST_F(SerialExecutorTest, AFailureLeavesTheOthersInLine) {
    executor->submit(note('a'));
    executor->submit([this] {
        executor->submit(note('c'));
        throw Error("broken");
    });
    executor->submit(note('b'));
    EXPECT_THROW(executor->run(), Error);
    EXPECT_EQ(ran, "a");
    // The failed task is not tried again, and b precedes c, which was submitted later.
    executor->run();
    EXPECT_EQ(ran, "abc");
}

TEST_F(SerialExecutorTest, ResultsAndValuesArriveWhenItRuns) {
    const auto broken = SerialExecutorExtension::submit(*executor, []() -> int { throw Error("broken"); });
    const auto sum = SerialExecutorExtension::submit(*executor, [] { return 3 + 4; });
    int heard = 0;
    const auto hear = executor->handleWith<int>([&](int value) { heard = value; });
    std::thread([&] { hear(7); }).join();
    EXPECT_FALSE(sum->isCompleted());
    EXPECT_EQ(heard, 0);
    // The error goes into broken, so run() does not throw here.
    executor->run();
    EXPECT_EQ(broken->exception().message(), "broken");
    EXPECT_EQ(sum->value(), 7);
    EXPECT_EQ(heard, 7);
}

}  // namespace
}  // namespace TorqEngine
