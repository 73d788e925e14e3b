/*
 * Checks the counters of what may be done a number of times a day: they go down with use, stay
 * between zero and their limit, and fill up again on a new day. The fixture sets the clock to
 * eight in the evening, gives tickets a limit of 6 and the rest 1, and installs its own
 * advertisement service.
 */
#include "rules/goals/daily_limit_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/localized_exception.h"
#include "online/ad_service.h"
#include "online/server_controller.h"
#include "rules/save/profile_data.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

constexpr auto tickets = DailyLimitType::BountyMission_tickets;
constexpr auto ticketsForAds = DailyLimitType::BountyMission_ticketsAds;

// Answers at once with whatever watched says. If last doesn't change, no advertisement was asked
// for.
struct Advertisements : IAdService {
    Ref<Future<bool>> showRewardedAd(const std::string& placement) override {
        last = placement;
        return Future<>::success(watched);
    }
    std::string last;
    bool watched = true;
};

class DailyLimits : public RunningEngine {
protected:
    DailyLimits() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        TimeZone::set({});
        WallClock::set(DateTime::of(2024, 5, 1, 20));
        SynchronizedTime::setInitialized(true);
        for (const auto type : EnumExtension::getValuesAs<DailyLimitType>()) {
            const auto info = std::make_shared<DailyLimitInfo>();
            info->type = type;
            info->dailyLimit = type == tickets ? 6 : 1;
            DailyLimitInfoManager::instance()->add(info);
        }
        Service<IAdService>::install(ads);
        // The controller was fetched before this body ran, so it is loaded only now that the infos
        // are there. An empty save leaves the counters full.
        limits->loadDailyLimitDataFromLocal({});
    }
    // The zone outlives the fixture, so the next test gets the system's again.
    ~DailyLimits() override { TimeZone::followSystem(); }
    int left(DailyLimitType type) const { return limits->dailyLimitMap->at(type); }

    const Ref<Advertisements> ads = std::make_shared<Advertisements>();
    const Ref<DailyLimitController> limits = DailyLimitController::instance();
};

}  // namespace

TEST_F(DailyLimits, NothingCanBeUsedTooOftenOrFilledTooFull) {
    EXPECT_TRUE(limits->useDailyLimit(DailyLimitType::DailyGacha).value());
    const auto refused = limits->useDailyLimit(DailyLimitType::DailyGacha);
    EXPECT_EQ(refused.exception().as<LocalizedException>()->localizationKey.key, "Exception_DailyLimit_DailyGacha");
    EXPECT_EQ(left(DailyLimitType::DailyGacha), 0);
    EXPECT_TRUE(limits->isDailyLimitMaxed(tickets));
    for (int i = 0; i < 3; ++i) limits->useDailyLimit(tickets);
    // 3 + 4 would be 7, so nothing is added, not even the 3 that would fit.
    EXPECT_FALSE(limits->addDailyLimit(tickets, 4));
    EXPECT_EQ(left(tickets), 3);
    EXPECT_TRUE(limits->addDailyLimit(tickets, 3));
    EXPECT_EQ(left(tickets), 6);
}

TEST_F(DailyLimits, OnlyAnAdvertisementThatWasWatchedCounts) {
    // Makes room for the ticket that the advertisement brings: 5 + 1 is 6 again.
    limits->useDailyLimit(tickets);
    ads->watched = false;
    EXPECT_FALSE(limits->watchAdAndUseDailyLimit(ticketsForAds)->value());
    EXPECT_EQ(left(ticketsForAds), 1);
    ads->watched = true;
    EXPECT_TRUE(limits->watchAdAndUseDailyLimit(ticketsForAds)->value());
    EXPECT_EQ(left(ticketsForAds), 0);
    EXPECT_EQ(left(tickets), 6);
    EXPECT_EQ(ads->last, "BountyTicketGet");
    ads->last.clear();
    // The one use is gone, so this has to fail before an advertisement is shown.
    EXPECT_TRUE(limits->watchAdAndUseDailyLimit(ticketsForAds)->isFailure());
    EXPECT_EQ(ads->last, "");
}

TEST_F(DailyLimits, EverythingStartsAnewAtMidnight) {
    for (int day = 0; day < 2; ++day) {
        limits->useDailyLimit(tickets);
        // 20 + 3 is 23 o'clock, still the same day. The 21 hours below lead past midnight to 20
        // o'clock, so the second round starts like the first.
        WallClock::advance(TimeSpan::fromHours(3));
        steps(1);
        EXPECT_EQ(left(tickets), 5);
        WallClock::advance(TimeSpan::fromHours(21));
        steps(1);
        EXPECT_EQ(left(tickets), 6);
    }
}

TEST_F(DailyLimits, ASaveOfAnEarlierDayIsFilledUp) {
    ProfileData saved;
    saved.DailyLimit = {{tickets, 2}};
    // It is 1 May. A save from one o'clock that morning keeps its 2 tickets, one from an hour
    // before midnight gets 6.
    const std::pair<DateTime, int> cases[] = {{DateTime::of(2024, 5, 1, 1), 2}, {DateTime::of(2024, 4, 30, 23), 6}};
    for (const auto& [time, expected] : cases) {
        saved.TimeStamp = time;
        limits->loadDailyLimitDataFromLocal(saved);
        EXPECT_EQ(left(tickets), expected);
        EXPECT_EQ(left(DailyLimitType::DailyGacha), 1);  // isn't in the save
    }
}
