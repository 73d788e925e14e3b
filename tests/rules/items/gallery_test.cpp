/*
 * Checks what the gallery keeps beyond the single dragon: which dragons were ever owned, which
 * talents were bought with souls and gems, and which awaken tier is open. Inventory actions feed
 * the gallery, and its talents in turn change the damage and upgrade costs the inventory reports.
 * Several tests pass the state through saved() and start(), since loading must restore it, fill in
 * what an older save lacks and clear what belonged to another player.
 */
#include "rules/flow/notify_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;
using testing::ElementsAre;

namespace {

class Gallery : public OwnedThings {
protected:
    static constexpr auto damage = DragonTalentType::DamageMultiplier;

    bool lit(const char* notifier) const { return NotifyController::instance()->notifierSet()->contains(notifier); }
    std::vector<std::string> collection() const {
        return {gallery->collectionSet->begin(), gallery->collectionSet->end()};
    }
    // Puts a new dragon on the first floor, because an idle one can't be upgraded, and buys level
    // - 1 levels, since it starts at 1. Whoever had the floor before has to leave it.
    Guid atLevel(const std::string& id, int level) {
        const Guid grown = dragon(id);
        purse->setDragon("1", 1, grown);
        purse->addMoney(CurrencyType::Soft0, 10'000'000);
        inventory->upgradeDragon(grown, level - 1);
        return grown;
    }
};

}  // namespace

TEST_F(Gallery, RemembersEveryDragonEverOwned) {
    const Guid ember = dragon("ember");
    dragon("frost");
    dragon("ember");
    EXPECT_TRUE(lit(NotifyController::GALLERY));
    inventory->sellCharacter(ember, 1);
    EXPECT_THAT(collection(), ElementsAre("ember", "frost"));

    ProfileData profile = saved();
    profile.Collection.clear();  // saved before there was a collection
    // Put out before the load, so that the check below shows whether rebuilding the collection
    // lights it again. Dragons that were owned all along are no news.
    NotifyController::instance()->deactivateNotifier(NotifyController::GALLERY);
    start(profile);
    EXPECT_THAT(collection(), testing::UnorderedElementsAre("ember", "frost"));
    EXPECT_FALSE(lit(NotifyController::GALLERY));
}

TEST_F(Gallery, TalentsAddUp) {
    EXPECT_EQ(gallery->getTalentBuff(damage, 1), 1);
    EXPECT_EQ(gallery->getTalentMap(1)->count(), 3);
    gallery->levelUpTalent(damage, 1, 1);  // without souls
    EXPECT_EQ(gallery->getTotalTalentLevel(), 0);

    inventory->addSpecificDragonSoul(1, 100);
    gallery->levelUpTalent(damage, 1, 1);
    gallery->levelUpTalent(damage, 1, 1);  // costs a gem too
    // The second attempt found no gem, so the level stays at 1 and 98 of the 100 souls are left.
    EXPECT_EQ(gallery->getTalentLevel(damage, 1, 1), 1);
    EXPECT_EQ(inventory->getSpecificSoulItemCount(1), 98);
    purse->addMoney(CurrencyType::HardCurrency, 1);
    for (int i = 0; i < 5; ++i) gallery->levelUpTalent(damage, 1, 1);  // only three levels exist
    gallery->levelUpTalent(damage, 2, 1);
    // The tiers add up rather than multiply: the second tier's first level gives 0.1, as the next
    // test shows, and the three levels of the first tier give the other 0.15.
    EXPECT_FLOAT_EQ(gallery->getTalentBuff(damage, 1), 1.25f);
    EXPECT_EQ(gallery->getTalentBuff(damage, 2), 1);
    EXPECT_EQ(inventory->getSpecificSoulItemCount(1), 90);
    // Talents belong to the dragon index, which ember and ember_proud share, so the awakened one
    // gains too: 100 * 1.25 = 125.
    EXPECT_EQ(inventory->dragonMap->at(dragon("ember_proud"))->getTotalDamage(), BigIntFloat(125));

    gallery->levelUpTalent(DragonTalentType::CostReduction, 1, 1);
    const Guid ember = dragon("ember");
    purse->setDragon("1", 1, ember);
    // The second level costs 20 without the talent.
    EXPECT_EQ(inventory->getDragonUpgradeCost(ember, 1).amount, 15);

    const ProfileData profile = saved();
    start({});
    EXPECT_EQ(gallery->getTalentBuff(damage, 1), 1);  // another player's dragon
    start(profile);
    EXPECT_FLOAT_EQ(gallery->getTalentBuff(damage, 1), 1.25f);
    EXPECT_EQ(gallery->getTotalTalentLevel(), 5);
}

TEST_F(Gallery, TalentsOfAnotherVersionDoNoHarm) {
    const auto talent = [](int tier) {
        DragonTalentRecord record;
        record.tier = tier;
        record.level = 1;
        record.dragonIndex = 1;
        return std::make_shared<const DragonTalentRecord>(record);
    };
    ProfileData other = saved();
    other.Talent = {talent(2), talent(7)};
    start(other);
    EXPECT_FLOAT_EQ(gallery->getTalentBuff(damage, 1), 1.1f);
    // Tier 7 doesn't exist here and is dropped on loading, while the known tier 2 still counts.
    EXPECT_EQ(gallery->getTalentMap(1)->count(), 1);
}

TEST_F(Gallery, AGrownDragonOpensTheSecondTier) {
    atLevel("ember", 499);
    EXPECT_EQ(gallery->unlockedAwakenVar->getValue(), Awaken::Awaken0);
    int opened = 0;
    const auto reg = gallery->unlockedAwakenVar->explicitHandle([&](Awaken) { ++opened; });
    const Guid grown = atLevel("ember", 500);
    inventory->upgradeDragon(grown, 1);
    // Level 499 opened nothing, 500 opened the tier, and 501 must not announce it again. The
    // handler isn't called for the value it finds when it is registered, or this would be 2.
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(gallery->unlockedAwakenVar->getValue(), Awaken::Awaken1);
    EXPECT_TRUE(lit(NotifyController::TRAINING_STATION));

    ProfileData profile = saved();
    EXPECT_EQ(profile.UnlockedAwaken, 1);
    profile.UnlockedAwaken = 0;  // the load opens it again
    start(profile);
    EXPECT_EQ(gallery->unlockedAwakenVar->getValue(), Awaken::Awaken1);
    // An empty profile closes the tier again; otherwise it would leak into the next player's game.
    start({});
    EXPECT_EQ(gallery->unlockedAwakenVar->getValue(), Awaken::Awaken0);
}
