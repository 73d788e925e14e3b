/*
 * Checks that achievements follow the state of the game, light a red dot while a reward can be
 * claimed, and pay their targets one after the other. The fixture gives nine achievements the same
 * three targets, sets up a floor with a dragon and only then loads an empty record. The tests act
 * on the inventory and the purse, and read from the achievement controller what has come of it.
 */
#include "rules/goals/achievement_controller.h"

#include "rules/flow/notify_controller.h"
#include "tests/rules/goals/goals.h"

using namespace Kelmar;

namespace {

class Achievements : public Goals {
protected:
    Achievements() {
        // Reaching 10, 25 and 50 pays 1, 2 and 4 gems, so the sum shows which targets were
        // claimed.
        const std::string levels = R"rows("progress": [
            {"value": "10", "reward": "Currency(HardCurrency,1)"}, {"value": "25", "reward": "Currency(HardCurrency,2)"},
            {"value": "50", "reward": "Currency(HardCurrency,4)"}]})rows";
        std::string rows;
        // Two rows slip an id in after their type, and it becomes part of the key: Soft0 gives
        // CurrentSoftCurrency_Soft0.
        for (const char* row : {R"("DragonLevel")", R"("BankLevel")", R"("ElevatorLevel")", R"("UniqueDragons")",
                                R"("CurrentSoftCurrency", "id": "Soft0")", R"("UnlockedWorld")", R"("LoginDay")",
                                R"("UniqueWeapons")", R"("WorldProgress", "id": "1")"})
            rows += (rows.empty() ? "" : ",") + (R"({"type": )" + std::string(row)) + ", " + levels;
        load<AchievementInfoManager>("[" + rows + "]");
        purse->addMoney(CurrencyType::Soft0, 100'000);
        purse->unlockFloorWithSoftCurrency("1", 1);
        purse->setDragon("1", 1, ember);
        achievements->loadAchievementDataFromLocal({});
    }
    std::string progress(const std::string& key) const {
        return BigIntFloat(achievements->achievementMap->at(key)->progressValue).toString();
    }

    const Guid ember = dragon("ember");
    const Ref<AchievementController> achievements = AchievementController::instance();
};

}  // namespace

// The rows share one game and run in order. Ember goes from level 1 to 7, and the prestige after
// it must not lower the 7.
TEST_F(Achievements, FollowTheBestThatWasReached) {
    const struct {
        const char* key;
        const char* before;
        std::function<void()> act;
        const char* after;
    } cases[] = {
        {"DragonLevel", "1", [&] { inventory->upgradeDragon(ember, 6); }, "7"},
        {"DragonLevel", "7", [&] { inventory->prestigeDragons(Awaken::Awaken0); }, "7"},
        {"BankLevel", "1", [&] { purse->levelUpBank("1", 2); }, "3"},
        {"ElevatorLevel", "1", [&] { purse->levelUpElevator("1", 1); }, "2"},
        {"UniqueDragons", "1", [&] { dragon("ember"), dragon("frost"); }, "2"},
        {"CurrentSoftCurrency_Soft0", "100k",
         [&] {
             purse->addMoney(CurrencyType::Soft0, 100'000);
             // Spending comes last, because the most that was held has to stay.
             purse->reduceMoney(CurrencyType::Soft0, 150'000);
         },
         "199k"},
        {"UnlockedWorld", "1", [&] { purse->unlockWorld("2"); }, "2"},
        {"LoginDay", "1",
         [] { StatisticController::instance()->setStatistic(StatisticController::TOTAL_LOGIN_DAY, 3); }, "3"},
        {"UniqueWeapons", "4", [] { AccessoriesController::instance()->addAccessoriesCount("8", 1); }, "5"},
        {"WorldProgress_1", "1", [&] { purse->unlockFloorWithSoftCurrency("1", 2); }, "2"},
    };
    for (const auto& [key, before, act, after] : cases) {
        EXPECT_EQ(progress(key), before) << key;
        act();
        EXPECT_EQ(progress(key), after) << key;
    }
}

TEST_F(Achievements, ShowARedDotWhileARewardWaits) {
    const auto lit = [] { return NotifyController::instance()->notifierSet()->contains("achievement"); };
    EXPECT_TRUE(lit());  // the money is there already
    // 100k is beyond all three targets, so three claims succeed and the fourth is refused, which
    // ends the loop. Nothing else has reached 10 yet, so the dot has to go out.
    while (!achievements->claimReward("CurrentSoftCurrency_Soft0").hasException()) {
    }
    EXPECT_FALSE(lit());
    // From 1 to 10, just enough for the first target.
    inventory->upgradeDragon(ember, 9);
    EXPECT_TRUE(lit());
}

TEST_F(Achievements, PayLevelByLevel) {
    const std::string key = "DragonLevel";
    const int all = achievements->unclearedAchievementSeq->count();
    inventory->upgradeDragon(ember, 29);
    // At level 30 the targets 10 and 25 are met and 50 isn't.
    for (const char* result : {"", "", "Exception_ClaimReward_RequirementNotMet"})
        EXPECT_EQ(refusal(achievements->claimReward(key)), result);
    EXPECT_EQ(gems(), 3);

    ProfileData saved;
    achievements->saveAchievementDataToLocal(saved);
    // Level 60 is past the last target, whose 4 gems bring the claimed ones to 7.
    inventory->upgradeDragon(ember, 30);
    achievements->claimReward(key);
    EXPECT_EQ(gems(), 7 + 17);  // levels 50 to 52 pay by themselves
    EXPECT_EQ(achievements->unclearedAchievementSeq->count(), all - 1);
    EXPECT_EQ(refusal(achievements->claimReward(key)), "Exception_ClaimReward_RequirementNotMet");

    achievements->loadAchievementDataFromLocal(saved);
    EXPECT_EQ(achievements->achievementMap->at(key)->lastClaimedIndex, 1);
    // The save was made at level 30, but the dragon still has level 60, and that counts.
    EXPECT_EQ(progress(key), "60");
    achievements->loadAchievementDataFromLocal({});  // of a player who has claimed nothing
    EXPECT_EQ(achievements->achievementMap->at(key)->lastClaimedIndex, -1);
}
