#include "online/server_controller.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

// A server whose clock is right, and a device whose clock runs ahead.
class Clock : public RunningEngine {
protected:
    Clock() {
        WallClock::set(DateTime::of(2024, 5, 1, 0, 5));
        server->setTimeSource([this] {
            ++asked;
            return online ? Future<>::success(WallClock::now() - ahead)
                          : Future<>::failure<DateTime>("The server is away");
        });
    }
    const Ref<ServerController> server = ServerController::instance();
    TimeSpan ahead = TimeSpan::fromMinutes(10);
    bool online = true;
    int asked = 0;
};

}  // namespace

TEST_F(Clock, MovingTheDevicesClockGainsNothing) {
    EXPECT_EQ(SynchronizedTime::now(), WallClock::now());
    EXPECT_FALSE(SynchronizedTime::isSync());
    WallClock::move(TimeSpan::fromDays(1));
    EXPECT_EQ(SynchronizedTime::now(), DateTime::of(2024, 5, 1, 0, 5));
    WallClock::move(TimeSpan::fromDays(-1));
    EXPECT_TRUE(server->synchronizeServerTime()->isSuccess());
    EXPECT_TRUE(SynchronizedTime::isSync());
    EXPECT_EQ(SynchronizedTime::now(), DateTime::of(2024, 4, 30, 23, 55));
    EXPECT_EQ(SynchronizedTime::endOfDay(), DateTime::of(2024, 5, 1));  // the new day has not begun
    TimeZone::set(TimeSpan::fromHours(9));
    EXPECT_EQ(SynchronizedTime::startOfDay(), DateTime::of(2024, 4, 30, 15));
    TimeZone::followSystem();
}

TEST_F(Clock, TheDayEndsAtTheNextLocalMidnight) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const std::pair<DateTime, TimeSpan> days[] = {
        {DateTime::of(2024, 3, 30, 23), TimeSpan::fromHours(23)},
        {DateTime::of(2024, 10, 26, 22), TimeSpan::fromHours(25)},
    };
    for (const auto& [midnight, length] : days)
        for (const double passed : {0.0, 0.5, 0.999}) {
            WallClock::set(midnight + TimeSpan::fromHours(length.totalHours() * passed));
            SynchronizedTime::setInitialized(true);
            EXPECT_EQ(SynchronizedTime::startOfDay(), midnight);
            EXPECT_EQ(SynchronizedTime::endOfDay(), midnight + length);
        }
    unsetenv("TZ");
    tzset();
}

TEST_F(Clock, OnlyTheLatestAttemptSetsTheClock) {
    std::vector<Promise<DateTime>> answers;
    server->setTimeSource([&] { return answers.emplace_back().future(); });
    const auto first = server->synchronizeServerTime(), second = server->synchronizeServerTime();
    answers[0].resolve(DateTime::of(2020, 1, 1));
    EXPECT_TRUE(first->isCompleted());
    EXPECT_FALSE(SynchronizedTime::initialized());
    EXPECT_EQ(SynchronizedTime::now(), WallClock::now());
    answers[1].resolve(DateTime::of(2024, 5, 1));
    EXPECT_TRUE(SynchronizedTime::initialized());
    EXPECT_EQ(SynchronizedTime::now(), DateTime::of(2024, 5, 1));
}

TEST_F(Clock, AnAttemptEndsThoughAListenerFails) {
    const Promise<DateTime> answer;
    server->setTimeSource([&] { return answer.future(); });
    const auto failing = SynchronizedTime::registerOnSynchronize([] { throw Error("no"); });
    const auto attempt = server->synchronizeServerTime();
    EXPECT_THROW(answer.resolve(DateTime::of(2024, 5, 1)), Error);
    EXPECT_TRUE(attempt->isSuccess());
    EXPECT_TRUE(SynchronizedTime::isSync());
}

TEST_F(Clock, TheServerIsAskedAgainOnlyWhenTheClockMayBeWrong) {
    server->synchronizeServerTime();
    server->synchronizeServerTime();
    EXPECT_EQ(asked, 1);
    WallClock::advance(TimeSpan::fromMinutes(16));
    server->synchronizeServerTime();
    EXPECT_EQ(asked, 2);
    WallClock::advance(TimeSpan::fromSeconds(-1));
    online = false;
    EXPECT_TRUE(server->synchronizeServerTime()->isFailure());
    EXPECT_TRUE(SynchronizedTime::initialized());
    EXPECT_FALSE(SynchronizedTime::isSync());
    EXPECT_EQ(WallClock::now() - SynchronizedTime::now(), ahead);  // the last good correction holds
    server->synchronizeServerTime();
    EXPECT_EQ(asked, 4);
}

TEST_F(Clock, DatedTasksWaitUntilTheClockHasSettled) {
    const auto scheduler = make<SynchronizedScheduler>();
    std::string order;
    scheduler->addRealTimeSchedule(WallClock::now() - TimeSpan::fromMinutes(10), [&] { order += "b"; });
    scheduler->addRealTimeSchedule(WallClock::now() - TimeSpan::fromMinutes(11), [&] { order += "a"; });
    const auto once = SynchronizedTime::registerOnSynchronizeOnce([&] { order += "!"; });
    steps(3);
    EXPECT_EQ(order, "");
    server->synchronizeServerTime();
    steps(1);
    EXPECT_EQ(order, "!ab");
    EXPECT_FALSE(SynchronizedTime::registerOnSynchronizeOnce([&] { order += "at once"; }));
    EXPECT_EQ(order, "!abat once");
}

TEST(TimeResolver, ReadsLengthsOfTime) {
    const std::pair<const char*, int> cases[] = {{"30s", 30},   {"5m", 300}, {"2h", 7200},
                                                 {"1d", 86400}, {"45", 45},  {"-5m", -300}};
    for (const auto& [text, seconds] : cases) EXPECT_EQ(TimeResolver::decodeTime(text), seconds);
    for (const char* wrong : {"5D", "", "m"}) EXPECT_THROW(TimeResolver::decodeTime(wrong), FormatError);
}
