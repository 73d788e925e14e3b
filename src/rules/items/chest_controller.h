#pragma once

#include "rules/items/accessories_controller.h"

namespace Kelmar::inline Hoardkeep {

enum class ChestTier { NormalChest, UncommonChest, RareChest, LegendaryChest };
BOOST_DESCRIBE_ENUM(ChestTier, NormalChest, UncommonChest, RareChest, LegendaryChest)
constexpr bool savedByName(ChestTier) { return true; }

struct ChestRewardList {
    Rarity rewardTier = Rarity::rarity1;  // of the accessory
    float percentage = 0;                 // as a fraction
};
BOOST_DESCRIBE_STRUCT(ChestRewardList, (), (rewardTier, percentage))

// What lies in a chest. The shares of its rows add up to 1.
struct ChestInfo {
    ChestTier chestID = ChestTier::NormalChest;
    int rollTimes = 0;  // accessories in one chest
    std::vector<ChestRewardList> rewards;
};
BOOST_DESCRIBE_STRUCT(ChestInfo, (), (chestID, rollTimes, rewards))

class ChestInfoManager final : public ExcelConfigInfoManager<ChestTier, Ref<const ChestInfo>, ChestInfoManager> {
public:
    ChestInfoManager();
    bool recalculateExcel() const override { return false; }
};

struct ChestResultItem {
    Ref<const AccessoriesInfo> info;
    int count = 1;

    bool operator==(const ChestResultItem&) const = default;
};

// The chests that the player hasn't opened yet.
class ChestController final : public Object {
public:
    ChestController();
    static const Ref<ChestController>& instance() { return singleton<ChestController>(); }

    bool hasChest() const;
    bool hasChestTier(ChestTier tier) const { return chests_->getOrElse(tier, 0) > 0; }
    void addChest(ChestTier tier, int amount) { chests_->update(tier, chests_->at(tier) + amount); }
    void removeChest(ChestTier tier, int amount) { addChest(tier, -amount); }
    // Whether something may lie in it that hasn't reached its highest level.
    static bool isWorthOpening(ChestTier tier);
    // Takes one chest and tells what was in it. Whoever shows that also hands it out.
    std::vector<ChestResultItem> openChest(ChestTier tier);
    static Ref<const AccessoriesInfo> getChestAccessoriesReward(ChestTier tier);  // a single draw

    void resetChestData();  // to none of any tier
    void saveChestDataToLocal(ProfileData& profile) const;
    void loadChestDataFromLocal(const ProfileData& profile);

private:
    const Ref<MutableMap<ChestTier, int>> chests_ = make<MutableMap<ChestTier, int>>();

public:
    const Ref<Map<ChestTier, int>> chestMap = chests_;
};

}  // namespace Kelmar::inline Hoardkeep
