/*
 * Checks the order in which queued tasks run, also when they submit more, fail, or set something
 * off while being destroyed.
 */
#include "core/executor.h"

#include <gtest/gtest.h>

#include <thread>

namespace TorqEngine {
namespace {

TEST(Executor, RunsWhatItsOwnTasksSubmitInTheSameDrain) {
    Executor executor;
    std::string ran;
    executor.submit([&] {
        ran += "a";
        executor.submit([&] { ran += "c"; });
        // Work from the draining thread joins the current run, but work from another thread waits
        // for the next, even though the join ensures that it arrived before "b" ran.
        std::thread([&] { executor.submit([&] { ran += "d"; }); }).join();
    });
    executor.submit([&] { ran += "b"; });
    executor.run();
    EXPECT_EQ(ran, "abc");
    executor.run();
    EXPECT_EQ(ran, "abcd");
}

TEST(Executor, TasksBehindAFailedOneComeFirstNextTime) {
    Executor executor;
    std::string ran;
    executor.submit([] { throw Error("broken"); });
    executor.submit([&] { ran += "a"; });
    // The error leaves run and its task is gone, while "a" keeps its place ahead of "b".
    EXPECT_THROW(executor.run(), Error);
    executor.submit([&] { ran += "b"; });
    executor.run();
    EXPECT_EQ(ran, "ab");
}

TEST(Executor, WhatATaskHeldMaySubmitSomethingWhenItEnds) {
    struct Last {
        explicit Last(Executor& executor, std::string& ran) : executor(executor), ran(ran) {}
        ~Last() {
            // Binds the string itself, since this object is gone when the task runs.
            executor.submit([&ran = ran] { ran += "last "; });
        }
        Executor& executor;
        std::string& ran;
    };
    Executor executor;
    std::string ran;
    executor.submit([&, last = std::make_shared<Last>(executor, ran)] { ran += "task "; });
    executor.run();
    EXPECT_EQ(ran, "task last ");
    executor.submit([last = std::make_shared<Last>(executor, ran)] {});
    // Destroying the unrun task submits a new one during clear, and that one must survive.
    executor.clear();
    executor.run();
    EXPECT_EQ(ran, "task last last ");
}

}  // namespace
}  // namespace TorqEngine
