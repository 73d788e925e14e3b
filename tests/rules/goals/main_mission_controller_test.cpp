/*
 * Checks the main missions, of which the player has one at a time. The first test puts many kinds
 * of mission through an action that they should notice, the second follows a chain of three to its
 * end. Both choose the mission by loading a save that holds little more than its number, then act
 * on the game and read the progress from the controller.
 */
#include "rules/goals/main_mission_controller.h"

#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/money/boosts.h"
#include "tests/rules/goals/goals.h"

using namespace Kelmar;

namespace {

class MainMissions : public Goals {
protected:
    MainMissions() {
        purse->addMoney(CurrencyType::Soft0, 1'000'000);
        purse->unlockFloorWithSoftCurrency("1", 1);
        purse->setDragon("1", 1, ember);
    }
    // Resets first, so that the mission before is gone when the next one is loaded. A number past
    // the last mission leaves none running.
    void begin(int missionId) {
        ProfileData profile;
        profile.MainMission = MainMissionRecord(missionId);
        missions->reset();
        missions->loadMainMissionDataFromLocal(profile);
    }
    // Needs a running mission, unlike current, which can be asked at any time.
    int progress() const { return static_cast<int>(missions->currentMission->getValue()->progressValue); }
    // None at the end of the way.
    int current() const {
        const auto& mission = missions->currentMission->getValue();
        return mission ? mission->missionId : 0;
    }

    const Guid ember = dragon("ember");
    const Ref<MainMissionController> missions = MainMissionController::instance();
};

}  // namespace

// Some kinds measure what is there already and so begin at 1, like the level of a dragon. Others
// count from 0 what is done from now on. The rows share one game, so what one leaves behind is
// there for the next.
TEST_F(MainMissions, MeasureOrCountWhatTheyAskFor) {
    const auto& chests = ChestController::instance();
    const auto fight = [](bool won) { BountyMissionController::instance()->onCompleteBountyMission.fire(won); };
    const auto soul = [&](int amount) { inventory->addSpecificDragonSoul(1, amount); };
    // Stocked before a mission begins, as only what is taken out later counts.
    chests->addChest(ChestTier::RareChest, 3);
    inventory->addInstantCash(3600, 5);
    const struct {
        const char* mission;
        int before;
        std::function<void()> act;
        int after;
    } cases[] = {
        {R"("LevelUpDragon")", 1, [&] { inventory->upgradeDragon(ember, 6); }, 7},
        {R"("LevelUpBank", "parameters": ["1"])", 1, [&] { purse->levelUpBank("1", 2); }, 3},
        {R"("LevelUpElevator", "parameters": ["1"])", 1, [&] { purse->levelUpElevator("1", 1); }, 2},
        {R"("UnlockFloor", "parameters": ["1"])", 1, [&] { purse->unlockFloorWithSoftCurrency("1", 2); }, 2},
        {R"("UnlockWorld", "parameters": ["2"])", 0, [&] { purse->unlockWorld("2"); }, 1},
        {R"("Gacha", "parameters": ["dragon"])", 0,
         [] { GachaController::instance()->increaseGachaCount("dragon", 2); }, 2},
        {R"("CollectCurrency", "parameters": ["HardCurrency"])", 5,
         [&] {
             // 5 gems are there already, so the peak is 45.
             purse->addMoney(CurrencyType::HardCurrency, 40);
             purse->reduceMoney(CurrencyType::HardCurrency, 30);  // the most at once counts
         },
         45},
        {R"("UseItem", "parameters": ["InstantCash"])", 0,
         [&] {
             // 5 - 2 + 1 leaves 4 for the last use. 2 + 4 are used, and the one added in between
             // doesn't lower the 6.
             inventory->consumeInstantCash(3600, 2);
             inventory->addInstantCash(3600, 1);
             inventory->consumeInstantCash(3600, 4);  // the last ones
         },
         6},
        {R"("UseItem", "parameters": ["Boost"])", 0,
         [&] {
             for (int i = 0; i < 2; ++i) Boosts::instance()->activateBoost(2, 60, BoostType::Normal);
         },
         2},
        {R"("ActivateSkill")", 0, [&] { inventory->invokeCharacterSkill(ember); }, 1},
        {R"("Prestige", "parameters": ["Awaken0"])", 0,
         [] { PrestigeController::instance()->prestigeLvUp(Awaken::Awaken0); }, 1},
        {R"("OpenChest")", 0,
         [&] {
             // Two leave and five arrive, and only the two count as opened.
             chests->removeChest(ChestTier::RareChest, 2);
             chests->addChest(ChestTier::RareChest, 5);
         },
         2},
        {R"("ClearExpedition")", 0, [] { ExpeditionController::instance()->onRedeemExpedition.fire(); }, 1},
        {R"("ClearBountyMission")", 0, [&] { fight(true), fight(false); }, 1},
        {R"("Awaken", "parameters": ["Awaken1"])", 0, [&] { dragon("ember_proud"), dragon("frost"); }, 1},
        {R"("LevelUpTalent")", 0,
         [&] {
             soul(2);
             gallery->getTalentMap(1);
             gallery->levelUpTalent(DragonTalentType::DamageMultiplier, 1, 1);
         },
         1},
        {R"("SoulTransform")", 0,
         [&] {
             soul(3);
             inventory->consumeSpecificDragonSoul(1, 1);
         },
         2},
    };
    std::string rows;
    int id = 0;
    // The target of 100 is above every value in the table, so no mission is finished on the way
    // and stops counting. The first row becomes mission 1, the next mission 2, and so on.
    for (const auto& each : cases)
        rows += R"({"value": 100, "missionId": )" + toText(++id) + R"(, "type": )" + each.mission + "},";
    // Drops the comma after the last row, which JSON doesn't allow.
    rows.pop_back();
    load<MainMissionInfoManager>("[" + rows + "]");
    id = 0;
    for (const auto& each : cases) {
        begin(++id);
        EXPECT_EQ(progress(), each.before) << each.mission;
        each.act();
        EXPECT_EQ(progress(), each.after) << each.mission;
    }
}

TEST_F(MainMissions, LeadOnOneByOne) {
    load<MainMissionInfoManager>(R"rows([
        {"missionId": 1, "type": "LevelUpDragon", "value": 5, "reward": "Currency(HardCurrency,10)"},
        {"missionId": 2, "type": "CollectCurrency", "value": 10, "parameters": ["HardCurrency"],
         "reward": "Currency(HardCurrency,20)"},
        {"missionId": 3, "type": "ClearBountyMission", "value": 1, "reward": "Character(Dragon,nobody)"}])rows");
    begin(1);
    EXPECT_EQ(refusal(missions->claimReward()), "Exception_ClaimReward_RequirementNotMet");
    // 1 + 5 is 6, past the target of 5, so the level after it is dropped.
    inventory->upgradeDragon(ember, 5);
    inventory->upgradeDragon(ember, 1);
    EXPECT_EQ(progress(), 6);  // the levels after the target don't count
    EXPECT_TRUE(missions->claimReward().value());
    EXPECT_EQ(current(), 2);
    EXPECT_TRUE(missions->claimReward().value());  // the first reward was enough for it
    EXPECT_EQ(gems(), 30);

    // Reaches the target, but the reward names a dragon that doesn't exist.
    BountyMissionController::instance()->onCompleteBountyMission.fire(true);
    EXPECT_TRUE(missions->claimReward().hasException());
    EXPECT_EQ(current(), 3);  // and waits until its reward can be given
    ProfileData saved;
    missions->saveMainMissionDataToLocal(saved);
    EXPECT_EQ(saved.MainMission.missionId, 3);
    EXPECT_EQ(saved.MainMission.progressValue, 1);

    // One past the last mission. Nothing runs, yet the 4 has to survive the next save, or the
    // player would lose their place.
    begin(4);
    EXPECT_EQ(current(), 0);
    EXPECT_EQ(refusal(missions->claimReward()), "Exception_ClaimReward_RequirementNotMet");
    missions->saveMainMissionDataToLocal(saved);
    EXPECT_EQ(saved.MainMission.missionId, 4);
}
