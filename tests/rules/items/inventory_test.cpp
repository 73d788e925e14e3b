/*
 * Exercises the inventory as the one owner of dragons, managers, boosts, instant cash and souls:
 * adding, stacking, spending, placing, upgrading, awakening, selling and saving them. Most actions
 * return a validation holding either a value or an exception, and a refused action must change
 * neither items nor money. Derived maps, groups and lists have to follow the items without being
 * asked. Where somebody works is shared with the purse, whose floors name the dragon, so the tests
 * go through both. The later tests load profiles that are damaged, edited or made by another
 * version, and check that nothing in them gets lost.
 */
#include "core/json.h"
#include "core/random.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/money/idle_cash_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;
using testing::ElementsAre;

namespace {

class Inventory : public OwnedThings {
protected:
    // Meant for refused actions, as it asks for the exception without looking whether there is
    // one.
    std::string error(const auto& validation) { return validation.exception().message(); }
    int count() const { return inventory->itemMap->count(); }
    // A change stores a new item under the same id, as PrestigeRemembersTheLevels shows, so read
    // through this again after each change instead of keeping the reference.
    const DragonItem& at(const Guid& id) const { return *inventory->dragonMap->at(id); }
    static CostHandler::Costs souls(int dragonIndex, int amount) {
        return {std::make_shared<DragonSoulCost>(dragonIndex, amount)};
    }
    // A dragon on the first floor.
    Guid working(const std::string& id) {
        const Guid worker = dragon(id);
        // Without a floor the dragon would be refused any upgrade.
        purse->setDragon("1", 1, worker);
        return worker;
    }
};

}  // namespace

// What makes a kind differs by item: a boost is known by multiplier and duration together, instant
// cash by its duration. Thus 2 + 3 boosts of 1800 make one stack of 5, the boost of 3600 makes a
// second and the cash a third.
TEST_F(Inventory, ThingsOfOneKindAreOneStack) {
    inventory->addBoost(2, 1800, 2);
    inventory->addBoost(2, 1800, 3);
    inventory->addBoost(2, 3600, 1);
    inventory->addInstantCash(7200, 4);
    EXPECT_EQ(count(), 3);
    EXPECT_EQ(inventory->boostItemMap->at({2, 1800})->quantity, 5);
    EXPECT_EQ(error(inventory->addBoost(2, 1800, 0)), "Exception_InvalidOperation");
    EXPECT_EQ(error(inventory->addSpecificDragonSoul(7, 1)), "Invalid DragonSoulID: 7");
    EXPECT_EQ(error(inventory->consumeSpecificDragonSoul(7, 1)), "Invalid DragonSoulID: 7");

    EXPECT_EQ(error(inventory->consumeInstantCash(7200, 5)), "Exception_NotEnoughQuantity");
    EXPECT_EQ(error(inventory->consumeInstantCash(60, 1)), "Exception_NotEnoughQuantity");
    // Consuming returns what is left, 4 - 1 = 3. A stack that reaches 0 is removed, so its key is
    // gone as well.
    EXPECT_EQ(inventory->consumeInstantCash(7200, 1).value(), 3);
    EXPECT_EQ(inventory->consumeInstantCash(7200, 3).value(), 0);
    EXPECT_FALSE(inventory->instantCashItemMap->containsKey(7200));
}

// A dragon's own souls are spent first, and general souls of its rarity cover the rest. With 4 and
// 8 for a cost of 10, all 4 go and 6 general ones follow, leaving 0 and 2. With 12 and 8 the
// general ones aren't touched. With 4 and 5 one soul is missing, and then neither stack may
// shrink.
TEST_F(Inventory, GeneralSoulsFillUpWhatIsMissing) {
    struct Case {
        int specific, general, cost;
        int specificLeft, generalLeft;  // -1: it can't be paid
    };
    const Case cases[] = {
        {4, 8, 10, 0, 2}, {12, 8, 10, 2, 8}, {0, 10, 10, 0, 0}, {10, 0, 10, 0, 0}, {4, 5, 10, -1, -1}};
    for (const Case& c : cases) {
        inventory->resetInventoryData();
        inventory->addSpecificDragonSoul(1, c.specific);
        inventory->addGeneralDragonSoul(Rarity::rarity1, c.general);
        inventory->addGeneralDragonSoul(Rarity::rarity2, 100);  // of no use
        const bool payable = c.specificLeft >= 0;
        EXPECT_EQ(CostHandler::hasEnough(souls(1, c.cost)), payable);
        EXPECT_EQ(!CostHandler::purchase(souls(1, c.cost), [] { return true; }).hasException(), payable);
        EXPECT_EQ(inventory->getSpecificSoulItemCount(1), payable ? c.specificLeft : c.specific);
        EXPECT_EQ(inventory->getGeneralSoulItemCount(Rarity::rarity1), payable ? c.generalLeft : c.general);
    }
    // An index that no dragon has counts as not payable, and the purchase reports it as an error.
    EXPECT_FALSE(CostHandler::hasEnough(souls(-1, 1)));
    EXPECT_EQ(error(CostHandler::purchase(souls(-1, 1), [] { return true; })), "Invalid DragonSoulID: -1");
}

TEST_F(Inventory, EverybodyWorksInOnePlace) {
    const Guid a = dragon("ember"), b = dragon("frost");
    const auto available = [&] { return inventory->availableDragonMap->count(); };
    purse->setDragon("1", 1, a);
    EXPECT_EQ(at(a).place, Place::Tower);
    EXPECT_EQ(inventory->dragonFloorMap->at(a)->row, 1);
    // Giving the floor to another dragon sends the first one home in the same step, so two dragons
    // can't hold one floor. An empty id, as below, just clears it.
    purse->setDragon("1", 1, b);
    EXPECT_EQ(at(a).place, Place::None);
    EXPECT_EQ(at(b).place, Place::Tower);
    purse->setDragon("1", 1, {});
    EXPECT_EQ(available(), 2);

    // Whoever is away can neither be given a floor nor be sold, and leaving a floor doesn't bring him home.
    EXPECT_TRUE(inventory->setPlace(a, Place::Region).value());
    EXPECT_TRUE(inventory->setPlace(a, Place::Tower).hasException());
    EXPECT_TRUE(purse->setDragon("1", 1, a).hasException());
    EXPECT_FALSE(purse->getFloorRecord("1", 1)->characterID);
    purse->setDragon("1", 1, {});
    EXPECT_TRUE(inventory->sellCharacter(a, 1).hasException());
    EXPECT_EQ(at(a).place, Place::Region);
    EXPECT_TRUE(inventory->setPlace(a, Place::None).value());
    EXPECT_EQ(available(), 2);
    EXPECT_TRUE(purse->setDragon("1", 1, a).value());
    EXPECT_TRUE(purse->setDragon("1", 1, a).value());  // is there already
    // A dragon who works has to leave his floor before he gets another; he isn't moved silently.
    EXPECT_TRUE(purse->setDragon("1", 2, a).hasException());
    purse->setDragon("1", 1, {});

    const Guid manager = inventory->addCharacterItem("hodge", CharacterType::BankManager).value()->itemID;
    purse->setBankManager("1", manager);
    // The available group loses whoever works, while the full group still has him.
    EXPECT_EQ(inventory->availableBankManagerAwakenGroup->at(Awaken::Awaken0)->count(), 0);
    EXPECT_EQ(inventory->bankManagerAwakenGroup->at(Awaken::Awaken0)->count(), 1);
}

TEST_F(Inventory, AFloorMayNameADragonWhoIsNotThere) {
    ProfileData profile = saved();
    FloorRecord floor = *profile.Floors[0];
    floor.characterID = Guid::make();
    profile.Floors[0] = std::make_shared<const FloorRecord>(floor);
    start(profile);
    EXPECT_TRUE(engine::Log::contains("Somebody who isn't there has a place in the tower"));
    // The unknown id stays in the floor record after loading, yet it must not block the floor for
    // the next dragon.
    EXPECT_EQ(purse->floorRecordMap->at({"1", 1})->characterID, floor.characterID);
    purse->setDragon("1", 1, dragon("ember"));
    EXPECT_EQ(inventory->availableDragonMap->count(), 0);
}

TEST_F(Inventory, ListsFollowTheDragons) {
    const Guid a = working("ember"), b = dragon("ember"), c = dragon("frost");
    const auto& levels = [&] { return inventory->getHighestLevelTowerList(5); };
    purse->addMoney(CurrencyType::Soft0, 1'000'000);
    EXPECT_THAT(levels(), ElementsAre(1));  // one dragon for each level
    inventory->upgradeDragon(a, 8);
    EXPECT_THAT(levels(), ElementsAre(9, 1));
    EXPECT_EQ(inventory->dragonAwakenMaxLevelMap->at(Awaken::Awaken0)->at(0)->itemID, a);
    EXPECT_EQ(inventory->dragonAwakenCountGroup->at(Awaken::Awaken0)->at(0), 3);
    EXPECT_EQ(inventory->dragonIdGroup->at("ember")->count(), 2);
    EXPECT_EQ(inventory->dragonAwakenGroup->at(Awaken::Awaken1)->count(), 0);
    EXPECT_EQ(at(b).order, 1);
    EXPECT_EQ(at(c).order, 2);
    inventory->sellCharacter(c, 1);
    // Selling frost takes away one of two dragons at level 1. A list that simply dropped the sold
    // dragon's level would now show 9 alone.
    EXPECT_THAT(levels(), ElementsAre(9, 1));  // the other one still has it
}

TEST_F(Inventory, ADragonIsWorthItsLevel) {
    const Guid ember = working("ember"), frost = dragon("frost");
    // The argument counts levels on top of the present one. Ember does 10 damage per level, so
    // level 1 + 4 gives 5 * 10 = 50, and an attack speed of 4 makes that 12.5 a second. The reward
    // multiplier below goes the same way, 1 + 6 = 7.
    EXPECT_EQ(at(ember).getTotalDamage(4), BigIntFloat(50));
    EXPECT_EQ(at(ember).getDps(4), BigIntFloat(12.5));  // divided by the attack speed
    EXPECT_EQ(at(frost).getDps(), BigIntFloat(30));     // which may be 0
    EXPECT_EQ(at(ember).getRewardMultiplier(6), BigIntFloat(7));
    EXPECT_EQ(at(ember).dpsSortKey(), BigIntFloat(2.5));
    purse->addMoney(CurrencyType::Soft0, 20);
    inventory->upgradeDragon(ember, 1);
    EXPECT_EQ(at(ember).dpsSortKey(), BigIntFloat(5));
}

TEST_F(Inventory, LevelsCostWhatTheyPass) {
    const Guid ember = working("ember"), idle = dragon("ember");
    int clicked = 0;
    const auto reg = HoardkeepEventManager::instance()->registerEvent(HoardkeepTutorialEventID::onTowerUpgradeClicked,
                                                                      [&] { ++clicked; });
    purse->addMoney(CurrencyType::Soft0, 100);
    EXPECT_EQ(inventory->getDragonUpgradeCost(ember, 3).amount, 20 + 30 + 40);
    EXPECT_FALSE(inventory->upgradeDragon(ember, 3).hasException());
    EXPECT_EQ(at(ember).level, 4);
    EXPECT_EQ(balance(CurrencyType::Soft0), 10);
    // Refused in turn: too little money, more levels than there are, no levels, negative levels,
    // and a dragon without a floor. A negative number let through could lower the level or pay
    // money out.
    for (const auto& [who, levels] : {std::pair{ember, 1}, {ember, 600}, {ember, 0}, {ember, -2}, {idle, 1}})
        EXPECT_TRUE(inventory->upgradeDragon(who, levels).hasException()) << levels;
    EXPECT_EQ(at(ember).level, 4);
    EXPECT_EQ(balance(CurrencyType::Soft0), 10);
    // The event comes once per successful upgrade, not once per level, and refusals don't send it.
    EXPECT_EQ(clicked, 1);
}

TEST_F(Inventory, SkillsRunAndCoolDown) {
    const Guid ember = dragon("ember");
    const auto later = [&](double seconds) {
        WallClock::advance(TimeSpan::fromSeconds(seconds));
        // The state changes when the game takes a step, not when the clock moves, so a step has to
        // follow each advance.
        steps(1);
        return at(ember).skillState;
    };
    EXPECT_EQ(at(ember).skillState, SkillState::ready);
    EXPECT_FALSE(inventory->invokeCharacterSkill(ember).hasException());
    EXPECT_EQ(error(inventory->invokeCharacterSkill(ember)), "Invoke Skill Error: character skill is not ready");
    // The skill runs for 30 seconds and then cools for 60. The checks sit one second before and
    // right at each border, 29 and 30, then 89 and 90, with a save and a load between them.
    EXPECT_EQ(later(29), SkillState::activated);
    EXPECT_EQ(later(1), SkillState::cooldown);

    start(saved());  // a saved skill cools on
    EXPECT_EQ(at(ember).skillState, SkillState::cooldown);
    EXPECT_EQ(later(59), SkillState::cooldown);
    EXPECT_EQ(later(1), SkillState::ready);

    EXPECT_EQ(error(inventory->invokeCharacterSkill({})), "Invoke Skill Error: ID is empty");
    EXPECT_EQ(error(inventory->invokeCharacterSkill(Guid::make())), "Invoke Skill Error: ID does not exist");
    EXPECT_EQ(error(inventory->invokeCharacterSkill(inventory->addBoost(2, 60, 1).value()->itemID)),
              "Invoke Skill Error: ID is not character item");
}

TEST_F(Inventory, SkillsOutlastACorrectedClock) {
    const Guid ember = dragon("ember");
    inventory->invokeCharacterSkill(ember);
    // Counted from the start of the skill, 40 seconds lie past its run, 100 past its cooldown and
    // -10 before it began. Only the synchronized time jumps while no real time passes, so the
    // skill must keep running.
    for (const double wrong : {40, 100, -10}) {
        SynchronizedTime::synchronize(WallClock::now() + TimeSpan::fromSeconds(wrong));
        EXPECT_EQ(at(ember).skillState, SkillState::activated);
    }
    inventory->resetInventoryData();  // and nothing runs for those who have gone
    // Later than both the run and the cooldown would have ended, so a timer left behind would now
    // look for a dragon that no longer exists.
    WallClock::advance(TimeSpan::fromSeconds(100));
    steps(2);
}

TEST_F(Inventory, CopiesOfADragonAwakenAsOne) {
    const Guid a = dragon("ember"), b = dragon("ember"), frost = dragon("frost"), busy = working("ember");
    // The first two copies are enough, as the success below shows, so the last case fails over the
    // third one, who is working. Naming a dragon twice must not pass for two copies.
    const std::pair<std::vector<Guid>, std::string> refused[] = {
        {{}, "Exception_Dragon_AwakenFail"},           {{a, frost}, "Exception_Dragon_AwakenFail"},
        {{a, a}, "Exception_Dragon_AwakenFail"},       {{a, Guid::make()}, "Exception_Dragon_AwakenFail"},
        {{frost}, "Exception_Dragon_AwakenFail"},  // has no second tier
        {{a, b, busy}, "Exception_Dragon_AwakenFail"},
    };
    for (const auto& [dragons, why] : refused) EXPECT_EQ(error(inventory->awakenDragon(dragons)), why);
    EXPECT_EQ(count(), 4);
    EXPECT_EQ(inventory->awakenDragon({a, b}).value()->id, "ember_proud");
    // Two embers are used up and one ember_proud appears: 4 - 2 + 1 = 3.
    EXPECT_EQ(count(), 3);
    const Guid awakened = inventory->dragonAwakenGroup->at(Awaken::Awaken1)->at(0)->itemID;
    EXPECT_EQ(error(inventory->awakenDragon({awakened})), "Exception_Dragon_AwakenMax");
}

TEST_F(Inventory, DragonsBecomeSouls) {
    const Guid a = dragon("ember"), b = dragon("ember"), proud = dragon("ember_proud"), busy = working("frost");
    EXPECT_EQ(error(inventory->transformDragons({a, busy})), "Exception_Dragon_TransformBusyDragon");
    EXPECT_EQ(error(inventory->transformDragons({a, a})), "Exception_Dragon_TransformFail");
    // This choice holds a busy dragon and would also leave nobody, and the error names the latter,
    // so that check comes before the one for busy dragons.
    EXPECT_EQ(error(inventory->transformDragons({a, b, proud, busy})), "Exception_Dragon_TransformLastDragon");
    // A refused choice is refused as a whole: the idle dragons in it give no souls either.
    EXPECT_EQ(inventory->getSpecificSoulItemCount(1), 0);
    EXPECT_FALSE(inventory->transformDragons({a, b, proud}).hasException());
    EXPECT_EQ(inventory->getSpecificSoulItemCount(1), 7);
    EXPECT_EQ(inventory->dragonMap->count(), 1);
}

TEST_F(Inventory, SomebodyIsSold) {
    const Guid frost = dragon("frost");
    EXPECT_TRUE(inventory->sellCharacter(frost, 1).hasException());             // nobody would be left
    EXPECT_TRUE(inventory->sellCharacter(working("ember"), 1).hasException());  // the floor needs it
    inventory->sellCharacter(frost, 2);
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 18);
    EXPECT_TRUE(inventory->sellCharacter(frost, 1).hasException());

    // Raises the count without hiring, so that the next hire costs 900 and the sale below has a
    // price to halve.
    GachaController::instance()->increaseGachaCount("bankAwaken0", 2);
    const Guid third = inventory->addCharacterItem("hodge", CharacterType::BankManager).value()->itemID;
    inventory->sellCharacter(third, 1);
    EXPECT_EQ(balance(CurrencyType::Soft0), 100 * 9 / 2);  // half the price of the third hire
    EXPECT_EQ(count(), 1);
}

TEST_F(Inventory, BoostsAreUsedUp) {
    inventory->addBoost(5, 60, 1);
    EXPECT_FALSE(inventory->useBoost(5, 60).hasException());
    EXPECT_EQ(boosts->getCurrentMultiplier(), 5);
    // Using the boost took the last one of its stack, and the stack went with it.
    EXPECT_TRUE(inventory->useBoost(5, 60).hasException());
    EXPECT_EQ(count(), 0);
}

TEST_F(Inventory, PrestigeRemembersTheLevels) {
    const Guid ember = working("ember"), proud = dragon("ember_proud");
    purse->addMoney(CurrencyType::Soft0, 1000);
    inventory->upgradeDragon(ember, 3);
    const auto before = inventory->dragonMap->at(ember);
    inventory->prestigeDragons(Awaken::Awaken0);
    // The second prestige finds ember at level 1 and notes that too, which gives 4 and then 1.
    // Ember_proud is of the next tier and isn't touched by either.
    inventory->prestigeDragons(Awaken::Awaken0);
    EXPECT_EQ(at(ember).level, 1);
    EXPECT_THAT(at(ember).rewardedLevels, ElementsAre(4, 1));
    EXPECT_TRUE(at(proud).rewardedLevels.empty());
    // Whoever saves the game still reads the dragon as it was.
    EXPECT_EQ(before->level, 4);
    EXPECT_TRUE(before->rewardedLevels.empty());
}

TEST_F(Inventory, EverythingIsSavedAsWhatItIs) {
    const Guid ember = working("ember");
    inventory->invokeCharacterSkill(ember);
    inventory->prestigeDragons(Awaken::Awaken0);
    inventory->addCharacterItem("hodge", CharacterType::BankManager);
    inventory->addCharacterItem("skitter", CharacterType::ElevatorManager);
    inventory->addBoost(2, 1800, 3);
    inventory->addInstantCash(7200, 1);
    inventory->addSpecificDragonSoul(2, 4);
    inventory->addGeneralDragonSoul(Rarity::rarity4, 5);

    const std::string text = writeJson(saved(), saveRules());
    const std::string id = ember.toString();
    // The id is made anew in each run, so it is put into the expected text. The rest pins names
    // and order of the fields, which existing saves rely on.
    EXPECT_THAT(text, testing::HasSubstr(
                          R"({"type":"Dragon","itemID":")" + id +
                          R"(","id":"ember","lastSkillInvokedTime":638501616000000000,"skillDuration":"00:00:30",)"
                          R"("cooldownDuration":"00:01:00","order":0,"level":1,"rewardedLevels":[1]})"));
    for (const char* part : {R"({"type":"Boost",)", R"("quantity":3,"key":{"value1":2,"value2":1800}})",
                             R"("quantity":1,"duration":7200})", R"({"type":"DragonSoul","soulType":"Specific",)",
                             R"("quantity":4,"index":2})", R"("quantity":5,"_rarity":4})"})
        EXPECT_THAT(text, testing::HasSubstr(part));

    ProfileData read;
    readJson(read, text, saveRules());
    for (int i = 0; i < 2; ++i) {  // a second load replaces the first
        start(read);
        // A dragon, two managers, a boost, instant cash and two kinds of souls make 7. Were the
        // second load to add to the first, stacks would double and the text would differ.
        EXPECT_EQ(count(), 7);
        EXPECT_EQ(writeJson(saved(), saveRules()), text);
    }
    // The saved dragon has no field for its place; loading finds it from the floor that names the
    // dragon.
    EXPECT_EQ(at(ember).place, Place::Tower);
    EXPECT_EQ(at(ember).skillState, SkillState::activated);
    EXPECT_EQ(inventory->getGeneralSoulItemCount(Rarity::rarity4), 5);
}

TEST_F(Inventory, WhatCantBeReadStaysInTheSaveWordForWord) {
    // An unknown type, no type at all, a soul without its soulType, a level that isn't a number,
    // and something that isn't an object. Each must get through loading without becoming an item.
    for (const char* unreadable : {R"({"type":"Egg","itemID":"7","yolks":[1,2]})", R"({"itemID":""})",
                                   R"({"type":"DragonSoul","index":1})", R"({"type":"Dragon","level":"high"})", "5"}) {
        ProfileData read;
        readJson(read, R"({"Inventory":[)" + std::string(unreadable) + "]}", saveRules());
        start(read);
        dragon("ember");
        EXPECT_EQ(count(), 1);
        // The text has to come back unchanged, so it must be kept as it was read; writing it from
        // parsed fields would lose what this version doesn't know, such as the yolks.
        EXPECT_THAT(writeJson(saved(), saveRules()), testing::HasSubstr(unreadable));
    }
}

TEST_F(Inventory, AnotherVersionsItemsWaitInTheSave) {
    const Guid ember = dragon("ember");
    ProfileData other = saved();
    const auto grown = std::make_shared<DragonItem>(ember, "ember");
    grown->level = 900;
    const auto shrunk = std::make_shared<DragonItem>(Guid::make(), "ember");
    shrunk->level = -3;
    other.Inventory = {std::make_shared<DragonItem>(Guid::make(), "basilisk"), grown, shrunk,
                       std::make_shared<BankManagerItem>(Guid::make(), "ghost"),
                       std::make_shared<SpecificDragonSoulItem>(Guid::make(), 99, 5)};
    // The second round loads what the first one saved, so an item that was set aside once must
    // survive being set aside again.
    for (int i = 0; i < 2; ++i) {
        start(other);
        // The two embers become items with their levels brought into 1 to 600. The basilisk, the
        // ghost and the souls of index 99 are unknown and just wait, but all five are saved again.
        EXPECT_EQ(count(), 2);
        EXPECT_EQ(at(ember).level, 600);  // there are no more
        EXPECT_EQ(at(shrunk->itemID).level, 1);
        EXPECT_GT(at(ember).getDps(), BigIntFloat(0));
        other = saved();
        EXPECT_EQ(other.Inventory.size(), 5u);
    }
}

TEST_F(Inventory, TwoStacksOfAKindAreOne) {
    ProfileData edited;
    // Each kind gets two stacks with different item ids, 2 and 3 strong, which loading has to
    // merge into one of 5 instead of letting the second replace the first.
    for (const int amount : {2, 3}) {
        edited.Inventory.push_back(std::make_shared<BoostItem>(Guid::make(), 2, 600, amount));
        edited.Inventory.push_back(std::make_shared<InstantCashItem>(Guid::make(), 600, amount));
        edited.Inventory.push_back(std::make_shared<SpecificDragonSoulItem>(Guid::make(), 2, amount));
        edited.Inventory.push_back(std::make_shared<GeneralDragonSoulItem>(Guid::make(), Rarity::rarity2, amount));
    }
    start(edited);
    EXPECT_EQ(count(), 4);
    for (const auto& [id, item] : *inventory->itemMap) EXPECT_EQ(as<const StackableItem>(item)->quantity, 5);
}

TEST_F(Inventory, NewIdsAreNotThoseOfAnEarlierRun) {
    const auto run = [this](const ProfileData& profile) {
        // The same seed gives both runs the same random numbers, so an id made from those alone
        // would repeat.
        Random::seed(7);
        start(profile);
        return dragon("ember");
    };
    const Guid first = run({});
    ProfileData profile = saved();
    // With the inventory empty, nothing in it tells that the first id was ever given out, so
    // looking for a clash among the owned items wouldn't help.
    profile.Inventory.clear();  // it has been sold since
    EXPECT_NE(run(profile), first);
}
