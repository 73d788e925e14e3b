/*
 * Checks that daily missions count what the player does, pay once at their target, show a badge
 * while a reward waits, and last for one day. The fixture synchronises the time first, because a
 * save is kept or dropped by its date, then prepares a floor with a dragon and loads the missions
 * last. Where a test plays on after a load, initAfterLoad comes in between.
 */
#include "rules/goals/daily_mission_controller.h"

#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/flow/notify_controller.h"
#include "rules/money/boosts.h"
#include "tests/rules/goals/goals.h"

using namespace Kelmar;

namespace {

using enum DailyMissionType;

class DailyMissions : public Goals {
protected:
    DailyMissions() {
        load<DailyMissionInfoManager>(R"rows([
            {"type": "LevelUpDragon", "value": 5, "reward": "Currency(HardCurrency,10)"},
            {"type": "LevelUpBank", "value": 5, "reward": "Currency(HardCurrency,7)"},
            {"type": "LevelUpElevator", "value": 5, "reward": "Currency(HardCurrency,7)"},
            {"type": "CollectIdleCash", "value": 5, "reward": "Currency(HardCurrency,7)"},
            {"type": "ApplyBoost", "value": 5, "reward": "Currency(HardCurrency,7)"},
            {"type": "ClearBountyMission", "value": 2, "reward": "Currency(HardCurrency,7)"}])rows");
        SynchronizedTime::synchronize(WallClock::now());
        purse->addMoney(CurrencyType::Soft0, 1'000'000);
        purse->unlockFloorWithSoftCurrency("1", 1);
        purse->setDragon("1", 1, ember);
        // Loaded after the set-up, so the counts begin at 0 whatever was done above.
        missions->loadDailyMissionDataFromLocal(today());
        missions->initAfterLoad();
    }
    static ProfileData today() {
        ProfileData profile;
        profile.TimeStamp = SynchronizedTime::now();
        return profile;
    }
    int progress(DailyMissionType type) const { return missions->dailyMissionMap->at(type)->progressValue; }
    static bool badge() {
        return NotifyController::instance()->notifierSet()->contains(NotifyController::DAILY_MISSION);
    }
    // Announces the end of a fight without holding one.
    static void fight(bool won) { BountyMissionController::instance()->onCompleteBountyMission.fire(won); }

    const Guid ember = dragon("ember");
    const Ref<DailyMissionController> missions = DailyMissionController::instance();
};

}  // namespace

// The rows run in order in one game. Levels gained count, not the level reached, so 4 upgrades
// give 4. Passing time and a lost fight add nothing. In the last row the win falls into the
// ResetUser state and is left out as well.
TEST_F(DailyMissions, CountWhatThePlayerDoes) {
    const struct {
        DailyMissionType type;
        std::function<void()> act;
        int progress;
    } cases[] = {
        {LevelUpDragon, [&] { inventory->upgradeDragon(ember, 4); }, 4},
        {LevelUpDragon, [&] { inventory->prestigeDragons(Awaken::Awaken0); }, 4},  // all of them are lost
        {LevelUpBank, [&] { purse->levelUpBank("1", 2); }, 2},
        {LevelUpElevator, [&] { purse->levelUpElevator("1", 1); }, 1},
        {CollectIdleCash, [&] { purse->collectIdleCash("1", 1); }, 1},
        {ApplyBoost, [&] { Boosts::instance()->activateBoost(2, 60, BoostType::Normal); }, 1},
        {ApplyBoost, [&] { Boosts::instance()->activateBoost(2, 60, BoostType::Normal); },
         2},  // the same one, for longer
        {ApplyBoost, [&] { WallClock::advance(TimeSpan::fromHours(1)), steps(1); }, 2},
        {ClearBountyMission, [&] { fight(false); }, 0},
        {ClearBountyMission, [&] { fight(true); }, 1},
        {ClearBountyMission, [&] { loadAnother(), fight(true), play(); }, 1},
    };
    for (const auto& [type, act, expected] : cases) {
        act();
        EXPECT_EQ(progress(type), expected) << toText(type);
    }
}

TEST_F(DailyMissions, PayAtTheirTargetAndTellOfIt) {
    inventory->upgradeDragon(ember, 4);
    EXPECT_EQ(refusal(missions->claimReward(LevelUpDragon)), "Exception_ClaimReward_RequirementNotMet");
    EXPECT_FALSE(badge());
    // From 4 to 6 in one go counts in full, as the target of 5 wasn't reached before. The next
    // level finds it reached and is dropped.
    inventory->upgradeDragon(ember, 2);
    inventory->upgradeDragon(ember, 1);
    EXPECT_EQ(progress(LevelUpDragon), 6);  // what comes after the target doesn't count
    EXPECT_TRUE(badge());
    EXPECT_FALSE(missions->claimReward(LevelUpDragon).hasException());
    EXPECT_TRUE(missions->claimReward(LevelUpDragon).hasException());
    EXPECT_EQ(gems(), 10);
    EXPECT_TRUE(missions->dailyMissionMap->at(LevelUpDragon)->claimed);
    EXPECT_FALSE(badge());
}

TEST_F(DailyMissions, ARewardFromTimesWithoutANetworkGetsItsBadgeLater) {
    SynchronizedTime::setInitialized(false);
    // The time is usable again, but no synchronisation has confirmed it. The mission still counts,
    // only its badge has to wait.
    SynchronizedTime::setInitialized(true);
    inventory->upgradeDragon(ember, 5);
    EXPECT_FALSE(badge());
    SynchronizedTime::synchronize(WallClock::now());
    EXPECT_TRUE(badge());
}

TEST_F(DailyMissions, GoOnTheSameDayAndBeginAnewOnTheNext) {
    fight(true);
    fight(true);
    missions->claimReward(ClearBountyMission);
    purse->levelUpBank("1", 1);
    ProfileData saved = today();
    missions->saveDailyMissionDataToLocal(saved);
    // Makes a save that lacks one mission, which has to begin at 0 and not be missing from the
    // map.
    std::erase_if(saved.DailyMission, [](const auto& mission) { return mission->type() == LevelUpBank; });
    // An empty save isn't dated today, so it clears the counts. What appears after the next load
    // comes from the save.
    missions->loadDailyMissionDataFromLocal({});
    EXPECT_EQ(progress(ClearBountyMission), 0);

    missions->loadDailyMissionDataFromLocal(saved);
    missions->initAfterLoad();
    EXPECT_EQ(progress(ClearBountyMission), 2);
    EXPECT_TRUE(missions->dailyMissionMap->at(ClearBountyMission)->claimed);
    EXPECT_EQ(progress(LevelUpBank), 0);  // isn't in the save

    // One day back makes it yesterday's save, whose counts are worth nothing today.
    saved.TimeStamp = saved.TimeStamp - TimeSpan::fromDays(1);
    missions->loadDailyMissionDataFromLocal(saved);
    missions->initAfterLoad();
    EXPECT_EQ(progress(ClearBountyMission), 0);
    // The missions have been through initAfterLoad three times by now, and one win must still
    // count once.
    fight(true);
    EXPECT_EQ(progress(ClearBountyMission), 1);
}
