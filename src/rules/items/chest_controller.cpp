/*
 * Keeps the number of chests of each tier and draws accessories from them. Opening a chest rolls
 * as often as its table row says, with each roll picking a tier by weight and then an accessory of
 * that tier evenly. The draws are returned to the caller, and one chest is taken away. Every load,
 * including the empty one in the constructor, gives each tier an entry.
 */
#include "rules/items/chest_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/random.h"
#include "observable/map/reconcile.h"
#include "rules/save/profile_data.h"

namespace Kelmar::inline Hoardkeep {

ChestInfoManager::ChestInfoManager() : ExcelConfigInfoManager(&ChestInfo::chestID) {}

ChestController::ChestController() { resetChestData(); }
void ChestController::resetChestData() { loadChestDataFromLocal({}); }

bool ChestController::hasChest() const {
    // Tiers without chests are entries of 0, so the map being filled says nothing and the counts
    // must be checked.
    for (const auto& [tier, count] : *chests_)
        if (count > 0) return true;
    return false;
}

bool ChestController::isWorthOpening(ChestTier tier) {
    const auto chest = ChestInfoManager::instance()->get(tier);
    for (const auto& [id, accessory] : *AccessoriesController::instance()->accessoriesMap)
        for (const ChestRewardList& row : chest->rewards)
            if (accessory->tier == static_cast<int>(row.rewardTier) && !accessory->isMaxed()) return true;
    return false;
}

std::vector<ChestResultItem> ChestController::openChest(ChestTier tier) {
    std::vector<ChestResultItem> results;
    for (int i = ChestInfoManager::instance()->get(tier)->rollTimes; i > 0; --i) {
        ChestResultItem drawn{getChestAccessoriesReward(tier)};
        const auto former = std::find_if(results.begin(), results.end(),
                                         [&](const ChestResultItem& result) { return result.info == drawn.info; });
        // Equal draws are merged and move to the end: A, B, A becomes B, then A with both counts
        // added.
        if (former != results.end()) {
            drawn.count += former->count;
            results.erase(former);
        }
        results.push_back(drawn);
    }
    removeChest(tier, 1);
    return results;
}

Ref<const AccessoriesInfo> ChestController::getChestAccessoriesReward(ChestTier tier) {
    Random random("ChestController");
    float left = random.fraction();
    const auto chest = ChestInfoManager::instance()->get(tier);
    // With shares of 0.6, 0.3 and 0.1, a roll of 0.75 passes the first row, leaves 0.15 and stops
    // at the second. The last row takes whatever remains, so shares that add up to slightly less
    // than 1 do no harm. There must be at least one row.
    auto row = chest->rewards.begin();
    while (std::next(row) != chest->rewards.end() && left > row->percentage) left -= (row++)->percentage;
    // Each tier that a chest offers needs at least one accessory in the table to draw from.
    std::vector<Ref<const AccessoriesInfo>> candidates;
    for (const auto& info : AccessoriesInfoManager::instance()->allValues())
        if (info->tier == static_cast<int>(row->rewardTier)) candidates.push_back(info);
    return candidates.at(static_cast<std::size_t>(random.below(static_cast<std::int64_t>(candidates.size()))));
}

void ChestController::saveChestDataToLocal(ProfileData& profile) const { profile.Chest = *chests_; }

void ChestController::loadChestDataFromLocal(const ProfileData& profile) {
    OrderedMap<ChestTier, int> counts = profile.Chest;
    // Tiers that the profile doesn't mention, such as new ones, start with 0.
    for (const ChestTier tier : EnumExtension::getValuesAs<ChestTier>())
        if (!counts.contains(tier)) counts.add(tier, 0);
    Observable::replaceAll(chests_, counts);
}

}  // namespace Kelmar::inline Hoardkeep
