/*
 * Tests what is counted about a player: days of play, time played, and money held and spent. The
 * numbers are fed in through the clock, the game's update signal and the purse, then saved to a
 * profile and loaded again. Loading replaces everything, so that nothing of one player shows up
 * for the next.
 */
#include "rules/tower/statistic_controller.h"

#include "rules/flow/game_run.h"
#include "rules/money/idle_cash_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

class Statistics : public OwnedThings {
protected:
    int days() const { return statistics->getStatistic<int>(StatisticController::TOTAL_LOGIN_DAY); }
    ProfileData saved() const {
        ProfileData profile;
        statistics->saveStatisticToLocal(profile);
        return profile;
    }
    const Ref<StatisticController> statistics = StatisticController::instance();
};

}  // namespace

TEST_F(Statistics, CountDaysOnWhichThePlayerCame) {
    statistics->updateStatistics();
    statistics->updateStatistics();
    EXPECT_EQ(days(), 1);
    // From noon this leads to one second past midnight. The test doesn't call updateStatistics()
    // here: the new day has to be noticed while the engine steps.
    WallClock::advance(TimeSpan::fromHours(12) + TimeSpan::fromSeconds(1));
    steps(3);
    EXPECT_EQ(days(), 2);  // at midnight
    const ProfileData profile = saved();
    // Five days away add a single day, from 2 to 3, as only days with a visit count.
    WallClock::advance(TimeSpan::fromDays(5));
    statistics->loadStatisticFromLocal(profile);
    statistics->updateStatistics();
    EXPECT_EQ(days(), 3);
}

TEST_F(Statistics, AreSavedAndBelongToOnePlayer) {
    GameRun::instance()->onUpdate.fire(90);
    statistics->setStatistic(StatisticController::EXPEDITION_UNLOCKED, true);
    purse->addMoney(CurrencyType::Soft0, 100);
    purse->reduceMoney(CurrencyType::Soft0, 30);
    ProfileData profile = saved();
    EXPECT_EQ(profile.Statistics->spentCash.at(CurrencyType::Soft0), 30);
    // 100 earned less 30 spent; the number after the bracket is what the towers earn.
    EXPECT_EQ(profile.StatisticDisplay.Soft0, "70 (0");
    EXPECT_EQ(profile.StatisticDisplay.TimeStamp, "2024-05-01 12:00");

    statistics->loadStatisticFromLocal({});
    EXPECT_EQ(statistics->totalActivePlayTime(), TimeSpan());
    EXPECT_EQ(statistics->getStatistic<BigInt>("Soft0"), 0);
    // A value that the game itself wouldn't work out, to tell the loaded text from a computed one:
    // it is passed on until the idle cash is initialized, and then gives way to the 0.
    profile.StatisticDisplay.Soft0 = "70 (4";
    statistics->loadStatisticFromLocal(profile);
    EXPECT_EQ(statistics->generateStat().Soft0, "70 (4");  // as long as nobody knows what the towers earn
    IdleCashController::instance()->initialize();
    EXPECT_EQ(statistics->generateStat().Soft0, "70 (0");
    EXPECT_EQ(statistics->totalActivePlayTime(), TimeSpan::fromSeconds(90));
    EXPECT_TRUE(statistics->getStatistic<bool>(StatisticController::EXPEDITION_UNLOCKED));
    ProfileData another;  // from before there was anything to spend
    // Here the statistics exist but hold no entries, unlike in the empty profile above.
    another.Statistics.emplace();
    statistics->loadStatisticFromLocal(another);
    EXPECT_EQ(statistics->getStatistic<BigInt>("Soft0"), 0);
}
