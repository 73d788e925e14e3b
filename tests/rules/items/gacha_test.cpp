/*
 * Draws dragons for hard currency and hires managers for soft currency, checking the price, the
 * result and the count kept for each gacha. That count drives the price of the next hire and
 * travels through the saved profile. A refused draw or hire must leave both money and count alone.
 */
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

class Gacha : public OwnedThings {
protected:
    const Ref<GachaController> gacha = GachaController::instance();
};

}  // namespace

TEST_F(Gacha, DrawsDragonsByTheirShares) {
    purse->addMoney(CurrencyType::HardCurrency, 60 * 1000);
    int common = 0;
    for (int i = 0; i < 1000; ++i) common += gacha->gachaTower("dragon", false).value()->rarity == 1;
    // With a share of 70%, a thousand draws give 700 on average with a standard deviation of about
    // 14.5, so 60 leaves room for some four deviations.
    EXPECT_NEAR(common, 700, 60);
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 0);
    EXPECT_EQ(inventory->dragonMap->count(), 1000);

    EXPECT_TRUE(gacha->gachaTower("dragon", false).hasException());
    // The second argument makes the draw free, so it works with an empty purse. It still counts:
    // 1000 paid draws and this one make 1001, while the refused one adds nothing.
    EXPECT_FALSE(gacha->gachaTower("dragon", true).hasException());
    EXPECT_EQ(gacha->getGachaCount("dragon"), 1001);
    EXPECT_EQ(gacha->gachaMap->count(), 2);  // those that give dragons
}

TEST_F(Gacha, EachHireMakesTheNextDearer) {
    for (const int price : {100, 300, 900}) {
        EXPECT_EQ(gacha->getGachaCost("bankAwaken0"), price);
        // The refused hire must not raise the price, or the money added next would fall short.
        EXPECT_TRUE(gacha->hireManager("bankAwaken0").hasException());
        purse->addMoney(CurrencyType::Soft0, price);
        EXPECT_EQ(gacha->hireManager("bankAwaken0").value(), "hodge");
        EXPECT_EQ(balance(CurrencyType::Soft0), 0);
    }
    std::vector<int> orders;
    for (const auto& [id, manager] : *inventory->bankManagerMap) orders.push_back(manager->order);
    EXPECT_THAT(orders, testing::ElementsAre(0, 1, 2));

    ProfileData profile = saved();
    EXPECT_EQ(profile.GachaRecord.at("bankAwaken0"), 3);
    profile.GachaRecord = {};
    profile.GachaRecord.add("dragon", 2);
    gacha->loadGachaDataFromLocal(profile);
    // Loading replaces the counts as a whole: a gacha the record doesn't name goes back to 0
    // instead of keeping its 3.
    EXPECT_EQ(gacha->getGachaCount("bankAwaken0"), 0);
    EXPECT_EQ(gacha->getGachaCount("dragon"), 2);
}

TEST_F(Gacha, NobodyPaysForNothing) {
    purse->addMoney(CurrencyType::Soft0, 1000);
    purse->addMoney(CurrencyType::HardCurrency, 1000);
    // The gacha exists but gives a manager who doesn't, which has to be noticed before any money
    // is taken.
    EXPECT_EQ(gacha->hireManager("nobody").exception().message(), "Invalid BankManagerID: ghost");
    EXPECT_TRUE(gacha->gachaTower("empty", false).hasException());
    EXPECT_TRUE(gacha->gachaTower("unknown", false).hasException());
    EXPECT_EQ(balance(CurrencyType::Soft0), 1000);
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 1000);
    EXPECT_EQ(gacha->softGachaMap->count(), 0);
    EXPECT_EQ(GachaController::getSoftGachaID(InventoryItemType::ElevatorManager, Awaken::Awaken1), "elevatorAwaken1");
    EXPECT_THROW(GachaController::getSoftGachaID(InventoryItemType::Dragon, Awaken::Awaken0), NotSupportedError);
}
