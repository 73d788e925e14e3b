/*
 * Finds payout levels by binary search in an ascending list, and a dragon's level row by tier,
 * rarity and level. The payout lists are filled from the loaded table in onLoadComplete.
 */
#include "rules/tower/tower_level_info.h"

namespace Kelmar::inline Hoardkeep {

int PayoutLevels::getLastPayoutLevel(int level) const {
    const auto next = std::upper_bound(levels_.begin(), levels_.end(), level);
    // With payouts at 10 and 25, level 25 gives 25, level 24 gives 10 and level 9 gives 0.
    return next == levels_.begin() ? 0 : *std::prev(next);
}

int PayoutLevels::getNextPayoutLevel(int level) const {
    const auto next = std::upper_bound(levels_.begin(), levels_.end(), level);
    return next == levels_.end() ? 0 : *next;
}

std::vector<int> PayoutLevels::getAllPayoutLevelWithinRange(int currentLevel, int targetLevel) const {
    const auto first = std::upper_bound(levels_.begin(), levels_.end(), currentLevel);
    // The max turns a target below the current level into an empty range instead of a reversed
    // one.
    return {first, std::max(first, std::upper_bound(levels_.begin(), levels_.end(), targetLevel))};
}

DragonLevelInfoManager::DragonLevelInfoManager() : ExcelConfigInfoManager(&TowerLevelInfo::key) {}

const TowerLevelInfoRow& DragonLevelInfoManager::get(Awaken awaken, Rarity rarity, int level) const {
    const auto& rows = infos.at({awaken, rarity})->list;
    if (level < 1 || level > static_cast<int>(rows.size())) throw IndexError();
    return rows[static_cast<std::size_t>(level) - 1];
}

void DragonLevelInfoManager::onLoadComplete() {
    for (const auto& row : infoList) payouts_.set(row->key(), PayoutLevels(row->list));
}

}  // namespace Kelmar::inline Hoardkeep
