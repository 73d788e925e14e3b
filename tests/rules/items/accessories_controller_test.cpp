/*
 * Checks how accessories grow from copies, which one is worn, how they come back from a save, and
 * what chests do with them. The fixture builds a small set with plain numbers, and the tests add
 * copies through the controller, which turns them into levels at once. Chests draw on the same
 * infos: one test asks whether a product is still of use, the other counts what a thousand rolls
 * bring.
 */
#include "rules/items/accessories_controller.h"

#include "rules/items/chest_controller.h"
#include "rules/save/profile_data.h"
#include "rules/shop/product_info.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

constexpr auto Transporter = AccessoriesType::Transporter;

// Six accessories of each type, one of each tier. All need 2 copies for the second level and 3 for the third.
class Accessories : public RunningEngine {
protected:
    Accessories() {
        // Numbers run on across the types: Transporter has 1 to 6 and Elevator 7 to 12, so 8 is
        // the Elevator of tier 2.
        int id = 0;
        for (const auto type :
             {Transporter, AccessoriesType::Elevator, AccessoriesType::Bank, AccessoriesType::MoneyBox})
            for (int tier = 1; tier <= 6; ++tier) {
                const auto info = std::make_shared<AccessoriesInfo>();
                info->itemId = std::to_string(++id);
                info->tier = tier;
                info->type = type;
                AccessoriesInfoManager::instance()->add(info);
            }
        for (int tier = 1; tier <= 6; ++tier) {
            const auto levels = std::make_shared<AccessoriesLevelInfo>();
            levels->tier = tier;
            const float first = static_cast<float>(tier);
            // Level, multiplier and copies: tier 3 multiplies by 3, 3.25 and 3.5. The 4 of the
            // last level buys no further one and is the most that is kept.
            levels->list = {{1, first, 2}, {2, first + 0.25f, 3}, {3, first + 0.5f, 4}};
            AccessoriesLevelInfoManager::instance()->add(levels);
        }
    }
    std::string state(const std::string& id) const {
        const auto item = controller()->accessoriesMap->at(id);
        return fmt::format("level {}, {} copies{}", item->level, item->currentAmount, item->isActive() ? ", worn" : "");
    }
    std::string order(AccessoriesType type) const {
        std::string ids;
        for (const auto& item : *controller()->accessoriesGroup->at(type)) ids += item->id + " ";
        return ids;
    }
    static const Ref<AccessoriesController>& controller() { return AccessoriesController::instance(); }
};

}  // namespace

TEST_F(Accessories, CopiesRaiseTheLevelUpToTheLast) {
    EXPECT_EQ(state("1"), "level 1, 1 copies, worn");
    EXPECT_EQ(state("2"), "level 1, 0 copies");
    // The only one with a copy leads, the rest follow from the highest tier down. Below, 2 passes
    // 1 although 1 is still worn.
    EXPECT_EQ(order(Transporter), "1 6 5 4 3 2 ");
    // 2 of the 4 pay for level 2, and the other 2 are short of the 3 for the next.
    controller()->addAccessoriesCount("2", 4);
    EXPECT_EQ(state("2"), "level 2, 2 copies");
    EXPECT_EQ(order(Transporter), "2 1 6 5 4 3 ");
    // 2 + 3 lead to the last level and 2 are left. The next 100 stop at 4.
    controller()->addAccessoriesCount("3", 7);
    EXPECT_EQ(state("3"), "level 3, 2 copies");
    controller()->addAccessoriesCount("3", 100);
    EXPECT_EQ(state("3"), "level 3, 4 copies");
    // A better one isn't put on by itself, so number 1 still sets the multiplier.
    EXPECT_EQ(controller()->getActiveAccessories(Transporter)->multiplier(), 1);
    controller()->setActiveAccessories(Transporter, "3");
    EXPECT_EQ(controller()->getActiveAccessories(Transporter)->multiplier(), 3.5f);
}

TEST_F(Accessories, ASaveIsMadeWholeWhenItIsLoaded) {
    controller()->addAccessoriesCount("8", 2);
    controller()->setActiveAccessories(AccessoriesType::Elevator, "8");
    ProfileData saved;
    controller()->saveAccessoriesDataToLocal(saved);
    const auto gone = std::make_shared<AccessoriesItem>();
    gone->id = "gone";
    saved.Accessories.push_back(gone);
    saved.ActiveAccessories[Transporter] = "gone";

    // Back to a new player, so what returns below can only come from the save.
    controller()->loadAccessoriesDataFromLocal({});
    EXPECT_EQ(state("8"), "level 1, 0 copies");
    EXPECT_EQ(state("7"), "level 1, 1 copies, worn");
    controller()->loadAccessoriesDataFromLocal(saved);
    EXPECT_EQ(state("8"), "level 2, 0 copies, worn");
    EXPECT_EQ(state("1"), "level 1, 1 copies, worn");  // in the place of the one that is gone
    EXPECT_FALSE(controller()->accessoriesMap->containsKey("gone"));
}

TEST_F(Accessories, ChestsAreOfUseUntilNothingInThemCanGrow) {
    const auto chest = std::make_shared<ChestInfo>();
    chest->rewards = {{Rarity::rarity1, 0.5f}, {Rarity::rarity2, 0.5f}};
    ChestInfoManager::instance()->add(chest);
    ProductInfo product, bundle;
    product.rewards = {"Chest(NormalChest,1)"};
    bundle.rewards = {"Chest(NormalChest,1)", "Currency(HardCurrency,60)"};
    for (const auto& info : AccessoriesInfoManager::instance()->allValues()) {
        // The chest holds tiers 1 and 2, so only these eight accessories have to be full.
        if (info->tier > 2) continue;
        EXPECT_TRUE(product.isUseful());
        // 5 copies are 2 + 3, enough for the last level. The product stays useful until the eighth
        // has them.
        controller()->addAccessoriesCount(info->itemId, 5);
    }
    EXPECT_FALSE(product.isUseful());
    EXPECT_TRUE(bundle.isUseful());
}

TEST_F(Accessories, ChestsHoldWhatTheirSharesSay) {
    const auto chest = std::make_shared<ChestInfo>();
    chest->chestID = ChestTier::RareChest;
    chest->rollTimes = 1000;
    // The shares add up to 0.9. The missing 0.1 goes to tier 6, which gets about 200 instead of
    // 100.
    chest->rewards = {{Rarity::rarity1, 0.5f}, {Rarity::rarity4, 0.3f}, {Rarity::rarity6, 0.1f}};
    ChestInfoManager::instance()->add(chest);
    const auto& chests = *ChestController::instance();
    EXPECT_FALSE(chests.hasChest());
    ChestController::instance()->addChest(ChestTier::RareChest, 2);
    std::map<int, int> tiers;
    for (const auto& [info, count] : ChestController::instance()->openChest(ChestTier::RareChest))
        tiers[info->tier] += count;
    // With 1000 rolls a count of 500 has a standard deviation of about 16, so 80 is some five
    // times that and chance hardly ever fails the test.
    EXPECT_NEAR(tiers[1], 500, 80);
    EXPECT_NEAR(tiers[4], 300, 80);
    EXPECT_EQ(tiers[1] + tiers[4] + tiers[6], 1000);  // the last row takes what the shares leave over
    // Opening took one of the two.
    EXPECT_EQ(chests.chestMap->at(ChestTier::RareChest), 1);

    ProfileData saved;
    chests.saveChestDataToLocal(saved);
    ChestController::instance()->loadChestDataFromLocal({});
    EXPECT_FALSE(chests.hasChest());
    ChestController::instance()->loadChestDataFromLocal(saved);
    EXPECT_TRUE(chests.hasChestTier(ChestTier::RareChest));
}
