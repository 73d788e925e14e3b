/*
 * Sorts owned dragons and managers through TowerHelper::sortBy and compares the order with short
 * strings of initials. Given a plain vector, sortBy returns a vector sorted that one time; given
 * an observable collection, it returns a live one that must stay in order while the inventory
 * changes beneath it. The tests get their dragons through the inventory, strengthen them by
 * upgrades, rooms, talents or prestige, and then read the live list again. Managers go through the
 * same call with fewer orders to choose from.
 */
#include "rules/items/dragon_list.h"

#include "tests/rules/items/owned_things.h"

using namespace Kelmar;
using testing::ElementsAre;

namespace {

class DragonLists : public OwnedThings {
protected:
    // Dragons by their first letter: (e)mber, (f)rost and the awakened (E)mber.
    static std::string names(const auto& dragons) {
        std::string all;
        for (const auto& dragon : dragons) all += dragon->id == "ember_proud" ? 'E' : dragon->id[0];
        return all;
    }
};

}  // namespace

TEST_F(DragonLists, AreSortedOnceOrAsLongAsSomebodyLooks) {
    const Guid frost = dragon("frost");
    dragon("ember_proud");
    dragon("ember");
    purse->setDragon("1", 1, frost);
    purse->addMoney(CurrencyType::Soft0, 1000);
    inventory->upgradeDragon(frost, 1);  // dragons now do 60, 100 and 2.5 a second

    // The dragons came as frost, ember_proud, ember, with frost at level 2 and the others at 1. So
    // LVUP puts the two equals first in the order they came, "Eef", and Sorting{9} leaves all
    // three as they were, "fEe".
    const std::tuple<Sorting, const char*> cases[] = {
        {Sorting::LVUP, "Eef"},     {Sorting::LVDOWN, "fEe"},  {Sorting::STARUP, "Eef"},
        {Sorting::STARDOWN, "fEe"}, {Sorting::IDUP, "fEe"},    {Sorting::IDDOWN, "Eef"},
        {Sorting::DPSUP, "efE"},    {Sorting::DPSDOWN, "Efe"}, {Sorting{9}, "fEe"},
    };
    const auto dragons = inventory->dragonMap->values();
    for (const auto& [sorting, order] : cases) {
        const std::string once =
            names(TowerHelper::sortBy(TowerHelper::Dragons(dragons->begin(), dragons->end()), sorting));
        EXPECT_EQ(once, order) << toText(sorting);  // equals stay as they came
        const auto live = TowerHelper::sortBy(dragons, sorting);
        const auto positions = [](std::string text) {
            // A live list doesn't promise which of two equals comes first, so both embers count as
            // the same letter here. The damage orders have no equals and are compared exactly.
            std::replace(text.begin(), text.end(), 'E', 'e');
            return text;
        };
        if (sorting != Sorting::DPSUP && sorting != Sorting::DPSDOWN)
            EXPECT_EQ(positions(names(*live)), positions(order)) << toText(sorting);
        else
            EXPECT_EQ(names(*live), order);
    }

    const auto byLevel = TowerHelper::sortBy(dragons, Sorting::LVDOWN);
    // This takes frost back to level 1, so a list that used the level alone as its key would drop
    // dragons as duplicates.
    inventory->prestigeDragons(Awaken::Awaken0);
    purse->setDragon("1", 1, dragon("ember_proud"));
    EXPECT_EQ(byLevel->count(), 4);  // all of them, though their levels are the same
}

TEST_F(DragonLists, FollowWhateverMakesDragonsStronger) {
    const std::pair<const char*, std::function<void()>> causes[] = {
        {"a room",
         [&] {
             const auto& rooms = TreehouseController::instance();
             rooms->startUpgrade(TreehouseType::increaseDamage);
             rooms->skipUpgradeTimeWithCurrency(TreehouseType::increaseDamage, TimeSpan::fromDays(1));
         }},
        {"talents",
         [&] {
             for (int i = 0; i < 2; ++i) gallery->levelUpTalent(DragonTalentType::DamageMultiplier, 1, 2);
         }},
        {"a prestige", [&] { PrestigeController::instance()->prestige(Awaken::Awaken0); }},
    };
    for (const auto& [cause, happen] : causes) {
        start({});
        purse->addMoney(CurrencyType::Soft0, BigInt("100000000000"));
        purse->addMoney(CurrencyType::HardCurrency, 1000);
        inventory->addSpecificDragonSoul(2, 100);
        const Guid ember = dragon("ember"), frost = dragon("frost");
        purse->setDragon("1", 1, ember);
        inventory->upgradeDragon(ember, 12);  // ember now does 32.5 a second and frost 30
        const auto live = TowerHelper::sortBy(inventory->dragonMap->values(), Sorting::DPSDOWN);
        EXPECT_EQ(names(*live), "ef");
        happen();
        // A list that kept old sort keys would now place frost's new strength among outdated ones
        // and end up in the wrong order.
        inventory->invokeCharacterSkill(frost);  // stores one of them anew
        // The expected order is a fresh sort of the same dragons, so the test holds whichever
        // dragon the cause favours.
        EXPECT_EQ(names(*live), names(TowerHelper::sortBy({live->begin(), live->end()}, Sorting::DPSDOWN))) << cause;
    }
}

TEST_F(DragonLists, ManagersKnowFewerOrders) {
    inventory->addCharacterItem("hodge", CharacterType::BankManager);
    inventory->addCharacterItem("abel", CharacterType::BankManager);
    const auto managers = inventory->bankManagerMap->values();
    EXPECT_EQ(names(*TowerHelper::sortBy(managers, Sorting::IDUP)), "ha");
    EXPECT_EQ(names(*TowerHelper::sortBy(managers, Sorting::STARUP)), "ah");
    // An order that managers don't have gives back the very collection that was passed in and
    // leaves a line in the log.
    EXPECT_EQ(TowerHelper::sortBy(managers, Sorting::LVUP), managers);
    EXPECT_TRUE(engine::Log::contains("Sorting Case not handled: LVUP"));
}
