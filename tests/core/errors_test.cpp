/*
 * Checks how a caught error is kept and thrown again, how localized messages find their text, and
 * where log lines go. An Exception holds on to the caught object itself, so its type and identity
 * outlast the catch block. The translation function and the loggers belong to the process;
 * resetProcess and LogCapture are what the tests use to replace or drop them.
 */
#include "core/errors.h"

#include <gmock/gmock.h>

#include <thread>

#include "core/localized_exception.h"
#include "core/process_wide.h"
#include "tests/core/log_capture.h"

namespace TorqEngine {
namespace {

using namespace Kelmar::Localization;

TEST(Exception, CarriesTheVerySameObject) {
    // Keeping the address lets the checks below prove that it is the same object, not a copy with
    // equal text.
    const ArgumentError* thrown = nullptr;
    Exception caught;
    try {
        throw ArgumentError("too many eggs");
    } catch (const ArgumentError& error) {
        thrown = &error;
        caught = Exception::current();
    }
    EXPECT_EQ(caught.as<ArgumentError>(), thrown);
    EXPECT_EQ(caught.as<KeyNotFoundError>(), nullptr);
    EXPECT_EQ(caught.trace(), "TorqEngine.ArgumentError: too many eggs");
    try {
        Exception(caught).rethrow();
    } catch (const ArgumentError& error) {
        EXPECT_EQ(&error, thrown);
    }
    // Equality means identity too: a new error of the same type and text is a different one.
    EXPECT_NE(caught, Exception(ArgumentError("too many eggs")));
    EXPECT_THROW(Exception().rethrow(), NullReferenceError);
}

TEST(LocalizedException, SpeaksTheLanguageOfTheMoment) {
    const auto error = LocalizedException::networkError();
    const BypassLocalizedException ready("Kein Netz");
    EXPECT_EQ(error.message(), "Exception_WebRequest_NetworkError");
    LocalizationKey::setGetFunction([](const std::string& key) { return "<" + key + ">"; });
    // The message is looked up when it is asked for, so an error made before the function was set
    // still speaks through it. Without a function the key itself is the text.
    EXPECT_EQ(error.message(), "<Exception_WebRequest_NetworkError>");
    EXPECT_STREQ(error.what(), "<Exception_WebRequest_NetworkError>");
    EXPECT_EQ(ready.message(), "Kein Netz");
    // The ready text doubles as the key, yet it is not sent through the translation function.
    EXPECT_EQ(ready.localizationKey, LocalizationKey("Kein Netz"));
    EXPECT_EQ(Exception(ready).message(), "Kein Netz");
    resetProcess();
    EXPECT_EQ(error.message(), "Exception_WebRequest_NetworkError");
}

TEST(LogUtil, SeveralThreadsMayLogBeforeAnybodyElse) {
    testing::internal::CaptureStdout();
    for (int i = 0; i < 50; ++i) {
        // The reset makes the threads of this round race to be the first to log; fifty rounds give
        // a collision more chances to show.
        resetProcess();
        std::vector<std::thread> threads;
        for (int each = 0; each < 4; ++each) threads.emplace_back([] { LogUtil::log("x"); });
        for (std::thread& thread : threads) thread.join();
    }
    // A line is "x" and a newline, so 400 characters mean that no line was lost.
    EXPECT_EQ(testing::internal::GetCapturedStdout().size(), 50u * 4 * 2);
}

TEST(LogUtil, PrintsPlainLinesUntilSomebodyListens) {
    testing::internal::CaptureStdout();
    LogUtil::log("x");
    LogUtil::logWarning(5);
    LogUtil::logError("z");
    LogUtil::logException(ArgumentError("broken"));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "x\n5\nz\nbroken\n");

    std::string heard;
    const auto at = [&](char level) { return [&heard, level](const auto&) { heard += level; }; };
    LogUtil::setLoggers(at('i'), at('w'), at('e'), at('x'));
    LogUtil::logLine(1);
    // One report reaches two loggers, first the error one and then the exception one: hence "ex"
    // in the middle.
    LogUtil::report(Error("4"));
    LogUtil::logWarning(2);
    EXPECT_EQ(heard, "iexw");

    // The capture takes over from the loggers set above and marks exceptions with "!".
    LogCapture log;
    LogUtil::logLine(1);
    LogUtil::logWarning(2);
    LogUtil::logError(3);
    LogUtil::logException(Error("4"));
    EXPECT_THAT(log.lines, testing::ElementsAre("1", "2", "3", "!4"));
}

}  // namespace
}  // namespace TorqEngine
