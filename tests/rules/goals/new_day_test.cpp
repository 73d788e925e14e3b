// Whatever starts anew each day does so once a day, and goes on doing so.

#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/goals/daily_mission_controller.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/tower/statistic_controller.h"
#include "tests/rules/goals/goals.h"

using namespace Kelmar;

namespace {

// What starts anew each day. Anything else that does gets a row here.
struct Daily {
    const char* name;
    Procedure<> use;             // until the next day
    Function<bool> startedAnew;  // once since it was used
};

// Each use leaves a state in which startedAnew is false, and a new day has to turn it true. The
// login days go to 0 and must be exactly 1 afterwards, so a day counted twice fails as well. The
// lambdas fetch the controllers when called, since this table is made before any fixture.
const Daily dailies[] = {
    {"daily limits", [] { DailyLimitController::instance()->useDailyLimit(DailyLimitType::DailyGacha); },
     [] { return DailyLimitController::instance()->dailyLimitMap->at(DailyLimitType::DailyGacha) > 0; }},
    {"login days", [] { StatisticController::instance()->setStatistic(StatisticController::TOTAL_LOGIN_DAY, 0); },
     [] { return StatisticController::instance()->getStatistic<int>(StatisticController::TOTAL_LOGIN_DAY) == 1; }},
    {"deliveries", [] { ShopController::instance()->collectSubscription(SubscriptionType::StandardDailyDelivery); },
     [] {
         const auto& running = *ShopController::instance()->subscriptionMap;
         return !running.at(SubscriptionType::StandardDailyDelivery)->collectedToday();
     }},
    {"presents", [] { DailyRewardController::instance()->claimDailyReward(DailyRewardType::Standard); },
     [] { return DailyRewardController::instance()->dailyRewardNotifierCheckSeq->content(); }},
    {"daily missions", [] { BountyMissionController::instance()->onCompleteBountyMission.fire(true); },
     [] {
         const auto& missions = *DailyMissionController::instance()->dailyMissionMap;
         return missions.at(DailyMissionType::ClearBountyMission)->progressValue == 0;
     }},
};

enum class Event {
    Pass,       // hours of play
    Away,       // hours in the background; the server is asked at the return
    MoveClock,  // by hours, as the player does it, who leaves the game for that
    Offline,
    Online
};
struct Step {
    Event event;
    double hours;
    // True also when several days went by, which still counts as one start.
    bool newDay;
};
struct Days {
    const char* name;
    const char* zone;
    // In UTC, whatever the zone. With PST8 noon is 4 o'clock in the morning, so 19.9 hours later
    // it is 23:54 there.
    DateTime start;
    std::vector<Step> steps;
};
// GoogleTest finds this by itself and prints the name instead of the bytes of the case.
void PrintTo(const Days& days, std::ostream* out) { *out << days.name; }

using enum Event;
const DateTime noon = DateTime::of(2024, 5, 1, 12);
// Steps end just before or after midnight: Usual goes from 12:00 to 23:54 and 00:06, twice.
// With25Hours starts at 14:00 local time, so 10.1 hours lead to 00:06, 24 more only to 23:06 of
// the same day, and one more to 00:06. The day that clocks jump into has 23 hours: 22.8 after
// 01:06 it is 23:54. With a network, moving the clock starts no day. Without one the device is
// believed, but setting it back doesn't start another.
const Days allDays[] = {
    {"Usual", "UTC", noon, {{Pass, 11.9, false}, {Pass, 0.2, true}, {Pass, 23.8, false}, {Pass, 0.2, true}}},
    {"WestOfGreenwich", "PST8", noon, {{Pass, 19.9, false}, {Pass, 0.2, true}, {Pass, 4, false}}},
    {"With25Hours",
     "CET-1CEST,M3.5.0,M10.5.0/3",
     DateTime::of(2024, 10, 26, 12),
     {{Pass, 10.1, true}, {Pass, 24, false}, {Pass, 1, true}, {Pass, 23.8, false}, {Pass, 0.2, true}}},
    {"ThatClocksJumpInto",  // at midnight they show one o'clock
     "CST5CDT,M3.2.0/0,M11.1.0/1",
     DateTime::of(2024, 3, 9, 17),
     {{Pass, 11.9, false}, {Pass, 0.2, true}, {Pass, 22.8, false}, {Pass, 0.2, true}, {Pass, 23.8, false}}},
    {"SpentElsewhere", "UTC", noon, {{Away, 21 * 24, true}, {Pass, 11.9, false}, {Pass, 0.2, true}}},
    {"WithAMovedClock",
     "UTC",
     noon,
     {{MoveClock, 72, false}, {MoveClock, -96, false}, {Pass, 11.9, false}, {Pass, 0.2, true}, {Pass, 24, true}}},
    {"WithoutANetwork", "UTC", noon, {{Offline, 0, false}, {Pass, 12.1, true}, {Away, 24, true}, {Pass, 1, false}}},
    {"ThatOnlyTheDeviceKnew",  // its clock was ahead when the game began
     "UTC",
     noon,
     {{Offline, 0, false},
      {MoveClock, 72, true},
      {Online, 0, false},
      {Pass, 11.9, false},
      {Pass, 0.2, true},
      {Pass, 24, true}}},
    {"SetBackWithoutANetwork",
     "UTC",
     noon,
     {{Offline, 0, false}, {MoveClock, 72, true}, {MoveClock, -72, false}, {Pass, 11.9, false}, {Pass, 0.2, true}}},
};

class NewDay : public Goals, public testing::WithParamInterface<Days> {
protected:
    NewDay() {
        setenv("TZ", GetParam().zone, 1);
        // Makes the C library take over the new TZ.
        tzset();
        WallClock::set(GetParam().start);
        SynchronizedTime::setInitialized(true);  // by the device's clock
        // Takes off what has passed so far, so the server's answer is exactly the start at this
        // moment. It then grows with the time that passes, not when the clock is moved.
        start_ = GetParam().start - WallClock::passed();
        server->setTimeSource([this] {
            return online ? Future<>::success(start_ + WallClock::passed())
                          : Future<>::failure<DateTime>("The server is away");
        });
        ProfileData profile;
        // Dated at the start, so that loading doesn't already begin a new day.
        profile.TimeStamp = GetParam().start;
        loadGamesOwn<SubscriptionInfoManager, DailyRewardInfoManager, DailyMissionInfoManager>();
        const auto delivery = std::make_shared<SubscriptionRecord>();
        // The longest case takes about 22 days, so the subscription doesn't run out on the way.
        delivery->durationDay = 100;
        delivery->_startTime = GetParam().start;
        profile.Subscription = {delivery};
        ShopController::instance()->loadPurchaseDataFromLocal(profile);
        DailyRewardController::instance()->loadDailyRewardDataFromLocal(profile);
        DailyLimitController::instance()->loadDailyLimitDataFromLocal(profile);
        StatisticController::instance()->loadStatisticFromLocal(profile);
        DailyMissionController::instance()->loadDailyMissionDataFromLocal(profile);
        DailyMissionController::instance()->initAfterLoad();
    }
    // The environment belongs to the whole process, so the zone is taken back for the tests that
    // follow.
    ~NewDay() override {
        unsetenv("TZ");
        tzset();
    }
    void happen(const Step& step) {
        const TimeSpan time = TimeSpan::fromHours(step.hours);
        // Switched before the server is asked, so it already holds for the request of this same
        // step. Without the condition a Pass would cut the network.
        if (step.event == Offline || step.event == Online) online = step.event == Online;
        if (step.event == MoveClock) WallClock::move(time);
        if (step.event == Pass || step.event == Away) WallClock::advance(time);
        // Plain play asks nothing, so midnight has to be noticed from the time that passes.
        if (step.event != Pass) server->synchronizeServerTime();
        steps(2);
    }

    const Ref<ServerController> server = ServerController::instance();
    bool online = true;

private:
    DateTime start_;
};

}  // namespace

TEST_P(NewDay, StartsEverythingAnewOnce) {
    for (std::size_t i = 0; i < GetParam().steps.size(); ++i) {
        // Used again before each step, so that every step shows on its own whether a day began.
        for (const Daily& daily : dailies) daily.use();
        happen(GetParam().steps[i]);
        for (const Daily& daily : dailies)
            EXPECT_EQ(daily.startedAnew(), GetParam().steps[i].newDay) << daily.name << " after step " << i + 1;
    }
}
// The names become part of the test names, so they have to be unique and free of spaces and signs.
INSTANTIATE_TEST_SUITE_P(A, NewDay, testing::ValuesIn(allDays), [](const auto& info) { return info.param.name; });
