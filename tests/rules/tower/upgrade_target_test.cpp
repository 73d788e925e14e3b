/*
 * Tests buying levels through UpgradeTarget, for a dragon at work and for a bank: how many levels
 * a balance pays for, what they cost, which payouts they bring and what listeners hear of it. The
 * dragon is placed on floor 1 first, since its target is made from that floor's record.
 */
#include "rules/tower/upgrade_target.h"

#include "rules/tower/modifiers.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

class Upgrades : public OwnedThings {
protected:
    Ref<UpgradeTarget> dragonAtWork() {
        purse->setDragon("1", 1, dragon("ember"));
        return UpgradeTarget::dragon(*purse->getFloorRecord("1", 1));
    }
    // Hands over exactly the price first, so the purchase neither fails for want of money nor
    // leaves some over for the next one.
    void levelUp(UpgradeTarget& target, int levels) {
        purse->addMoney(target.currency, target.next(levels).price);
        ASSERT_FALSE(target.levelUp(levels).hasException());
    }
};

}  // namespace

TEST_F(Upgrades, AsManyLevelsAsTheBalancePaysFor) {
    const auto target = dragonAtWork();  // from level 1 on: 20, 30, 40 …
    // With 50 the first two levels are paid, 20 + 30; at half price it is three, 10 + 15 + 20 =
    // 45. The last case runs into the highest level, 600: 599 steps from 20 to 6000 add up to
    // 1802990, however much money is left.
    const struct {
        BigInt balance;
        float costFactor;
        int levels, price;
    } cases[] = {{19, 1, 0, 0},  {20, 1, 1, 20},    {49, 1, 1, 20},
                 {50, 1, 2, 50}, {50, 0.5f, 3, 45}, {1000000000, 1, 599, 1802990}};
    for (const auto& [balance, costFactor, levels, price] : cases) {
        // The target was made before the loop, so a changed factor has to reach one that already
        // exists.
        TowerModifiers::instance()->dragon({"1", 1})->setContent({.upgradeCostMultiplier = costFactor});
        const auto purchase = target->affordable(balance);
        EXPECT_EQ(purchase.levels, levels);
        EXPECT_EQ(purchase.price, price);
        EXPECT_EQ(target->next(levels).price, price);  // what the owner will ask for
    }
}

TEST_F(Upgrades, StepsEndAtTheHighestLevel) {
    const auto bank = UpgradeTarget::bank("1");
    // A step of 100 is cut to the 2 levels that remain, and its price covers only those.
    EXPECT_EQ(bank->next(100).levels, 2);
    EXPECT_EQ(bank->next(100).price, 33);
    levelUp(*bank, 2);
    EXPECT_EQ(bank->next(1).levels, 0);
    EXPECT_EQ(bank->affordable(1000).levels, 0);
    EXPECT_EQ(bank->payout(1, 3), 5);
}

TEST_F(Upgrades, MilestonesOfEarlierLivesPayHalfAsMuchEachTime) {
    // Two prestiges quarter the 10 of level 50, and 2.5 is cut down to 2. Small payouts can shrink
    // to nothing that way.
    const struct {
        int level, prestiges, paid;
    } cases[] = {{50, 0, 10}, {50, 2, 2}, {51, 2, 1}, {52, 1, 3}, {53, 1, 0}};
    for (const auto& [level, prestiges, paid] : cases) {
        // Each case needs a new game, or the prestiges of the case before would go on counting.
        start({});
        const auto target = dragonAtWork();
        for (int i = 0; i < prestiges; ++i) {
            // Up to level 60, beyond the milestones asked for, so that they were really reached in
            // the earlier life.
            levelUp(*target, 59);
            inventory->prestigeDragons(Awaken::Awaken0);
        }
        EXPECT_EQ(target->payout(level - 1, level), paid) << "level " << level << " after " << prestiges;
    }
}

TEST_F(Upgrades, ARiseIsToldOnceAndOtherChangesAreNot) {
    const auto target = dragonAtWork();
    std::vector<int> told;
    // The listener gets the new level first; the list keeps them the other way round. Seven levels
    // at once make one call, from 1 to 8.
    const auto listening = target->onLevelUp([&](int now, int before) { told.insert(told.end(), {before, now}); });
    levelUp(*target, 7);
    inventory->invokeCharacterSkill(target->character()->itemID);
    inventory->prestigeDragons(Awaken::Awaken0);
    EXPECT_EQ(told, (std::vector{1, 8}));
}
