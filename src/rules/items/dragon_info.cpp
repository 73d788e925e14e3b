/*
 * Builds the lookups over the dragon table, so that finding a dragon by index and tier, category
 * or rarity takes no search through the rows. onLoadComplete fills three maps from infoList, and
 * the const getters only read them, so they find nothing before it has run. The managers for
 * prices and talents mainly name the field or method that serves as their key.
 */
#include "rules/items/dragon_info.h"

#include "rules/money/info_util.h"

namespace Kelmar::inline Hoardkeep {

DragonInfoManager::DragonInfoManager() : ExcelConfigInfoManager(&DragonInfo::id) {}

void DragonInfoManager::onLoadComplete() {
    for (const auto& row : infoList) {
        pairDictionary_.add({row->dragonIndex, row->awaken}, row);
        // Rows of other tiers stop here: a dragon with two tiers is in pairDictionary_ twice but
        // in its category once.
        if (row->awaken != Awaken::Awaken0) continue;
        categorized_[row->category].push_back(row);
        if (row->category == DragonCategory::Gacha) gachaRarityLookup_[static_cast<Rarity>(row->rarity)].push_back(row);
    }
}

Ref<const DragonInfo> DragonInfoManager::get(int dragonIndex, Awaken awaken) const {
    return pairDictionary_.at({dragonIndex, awaken});
}

bool DragonInfoManager::tryGetValue(int dragonIndex, Awaken awaken, Ref<const DragonInfo>& info) const {
    const auto* row = pairDictionary_.find({dragonIndex, awaken});
    info = row ? *row : nullptr;
    return row;
}

const DragonInfoManager::Rows& DragonInfoManager::categorized(DragonCategory category) const {
    static const Rows none;
    const Rows* rows = categorized_.find(category);
    return rows ? *rows : none;
}

const DragonInfoManager::Rows& DragonInfoManager::gachaRarity(Rarity rarity) const {
    static const Rows none;
    const Rows* rows = gachaRarityLookup_.find(rarity);
    return rows ? *rows : none;
}

TowerPriceInfoManager::TowerPriceInfoManager() : ExcelConfigInfoManager(&TowerPriceInfo::rarity) {}

std::string DragonTalentInfo::getKey() const { return InfoUtil::genKey(type, tier); }

DragonTalentInfoManager::DragonTalentInfoManager() : ExcelConfigInfoManager(&DragonTalentInfo::key) {}

// Counts rows, which is the last tier's number only while tiers run from 1 without gaps: 1, 2, 3
// give 3. A talent without rows gives 0.
int DragonTalentInfoManager::getLastTier(DragonTalentType type) const {
    const auto ofType = [type](const Ref<const DragonTalentInfo>& row) { return row->type == type; };
    return static_cast<int>(std::count_if(infoList.begin(), infoList.end(), ofType));
}

}  // namespace Kelmar::inline Hoardkeep
