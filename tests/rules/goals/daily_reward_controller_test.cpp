/*
 * Checks the calendars of daily rewards: one reward a day, from the first day to the last and then
 * from the start again. The standard calendar is open to everyone, the premium one only for as
 * many days as were added to its quota. The tests collect, sleep for a day and collect again, and
 * compare the number of the day or the reason for a refusal.
 */
#include "rules/goals/daily_reward_controller.h"

#include "tests/rules/goals/goals.h"

using namespace Kelmar;

namespace {

using enum DailyRewardType;

class DailyRewards : public Goals {
protected:
    DailyRewards() {
        load<DailyRewardInfoManager>(R"rows([
            {"type": "Standard", "list": [{"day": 1, "reward": "Currency(HardCurrency,30)"},
                                          {"day": 2, "reward": "Boost(2,1h,1)"}]},
            {"type": "Premium", "productId": "Royal_Rewards", "list": [{"day": 1, "reward": "Currency(GachaTicket,2)"},
                                                                       {"day": 2, "reward": "Character(Dragon,nobody)"}]}])rows");
        rewards->loadDailyRewardDataFromLocal({});
    }
    // The number of the day that was collected, or why none was.
    std::string collect(DailyRewardType type = Standard) const {
        const auto day = rewards->claimDailyReward(type);
        return day.hasException() ? refusal(day) : toText(day.value().day);
    }
    static void sleep() { WallClock::advance(TimeSpan::fromDays(1)), steps(1); }
    bool presentWaits() const { return rewards->dailyRewardNotifierCheckSeq->content(); }

    const Ref<DailyRewardController> rewards = DailyRewardController::instance();
};

}  // namespace

TEST_F(DailyRewards, OnePresentADayRoundAndRound) {
    for (const char* day : {"1", "2", "1"}) {
        EXPECT_TRUE(presentWaits());
        EXPECT_EQ(collect(), day);
        EXPECT_FALSE(presentWaits());
        EXPECT_EQ(collect(), "Exception_ClaimReward_ProductNotReady");
        sleep();
    }
    // Days 1, 2 and 1 were collected: 30 gems, a boost and 30 gems.
    EXPECT_EQ(gems(), 60);
}

TEST_F(DailyRewards, BoughtDaysAddUpAndEnd) {
    EXPECT_EQ(collect(Premium), "Exception_ClaimReward_ProductNotReady");
    // Two purchases of one day give a quota of 2. The first claim takes one, and the failed one
    // below leaves the other.
    for (int i = 0; i < 2; ++i) rewards->addDailyRewardQuota(DailyRewardReward(Premium, 1));
    EXPECT_EQ(collect(Premium), "1");
    sleep();
    EXPECT_EQ(collect(Premium), "");  // its dragon doesn't exist
    EXPECT_EQ(rewards->dailyRewardRecordMap->at(Premium)->availableQuota, 1);
    EXPECT_EQ(rewards->lastRewardIndex(Premium), 1);

    ProfileData saved;
    rewards->saveDailyRewardDataToLocal(saved);
    rewards->loadDailyRewardDataFromLocal({});
    EXPECT_FALSE(rewards->lastRewardIndex(Premium));
    // The premium record is the last in the save. In a calendar of two days an index of 2 points
    // past the end, so the next claim starts at day 1.
    const auto last = std::make_shared<DailyRewardRecord>(*saved.DailyReward.back());
    last->lastRewardIndex = 2;  // the calendar had more days then
    saved.DailyReward.back() = last;
    rewards->loadDailyRewardDataFromLocal(saved);
    EXPECT_EQ(collect(Premium), "1");
    EXPECT_FALSE(rewards->lastRewardIndex(Premium));
}

TEST_F(DailyRewards, APresentFromTheFutureWaitsForOneDay) {
    WallClock::advance(TimeSpan::fromDays(100));  // by the player, without a network
    collect();
    ProfileData saved;
    rewards->saveDailyRewardDataToLocal(saved);
    // The true time. The present was collected a hundred days after it, and still one day of
    // waiting has to be enough.
    const DateTime now = WallClock::now() - TimeSpan::fromDays(100);
    rewards->loadDailyRewardDataFromLocal(saved);
    SynchronizedTime::synchronize(now);
    EXPECT_FALSE(presentWaits());
    sleep();
    EXPECT_EQ(collect(), "2");
}
