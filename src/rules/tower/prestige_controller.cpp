/*
 * Keeps a prestige level for each tier and finds the table entry that belongs to it. The levels
 * live in one observable map: loading replaces its content, a prestige raises one entry, and
 * saving copies it to the profile. The info manager asks the controller for the current level, and
 * the controller reads the table as early as in its constructor.
 */
#include "rules/tower/prestige_controller.h"

#include "core/extensions/enum_extension.h"
#include "engine/log.h"
#include "observable/map/reconcile.h"
#include "rules/items/inventory_controller.h"
#include "rules/save/profile_data.h"

namespace Kelmar::inline Hoardkeep {

PrestigeInfoManager::PrestigeInfoManager() : ExcelConfigInfoManager(&PrestigeInfo::awaken) {}

const AwakenPrestigeInfo& PrestigeInfoManager::get(Awaken awaken, int level) const {
    const auto& levels = infos.at(awaken)->info;
    // A level is an index into info: with four entries, 0 to 3 are valid and 4 throws.
    if (level < 0 || level >= static_cast<int>(levels.size())) throw IndexError();
    return levels[static_cast<std::size_t>(level)];
}

const AwakenPrestigeInfo& PrestigeInfoManager::getCurrent(Awaken awaken) const {
    return get(awaken, PrestigeController::instance()->getPrestigeLevel(awaken));
}

// Throws at the highest level, so ask isPrestigeMax first.
const AwakenPrestigeInfo& PrestigeInfoManager::getNext(Awaken awaken) const {
    return get(awaken, PrestigeController::instance()->getPrestigeLevel(awaken) + 1);
}

// An empty profile puts each tier of the table at level 0.
PrestigeController::PrestigeController() { loadPrestigeDataFromLocal({}); }

int PrestigeController::getTotalPrestigeLv() const {
    int total = 0;
    for (const auto& [awaken, level] : *levels_) total += level;
    return total;
}

bool PrestigeController::isPrestigeMax(Awaken awaken) const {
    return getPrestigeLevel(awaken) >= PrestigeInfoManager::instance()->get(awaken)->maxLevel();
}

void PrestigeController::prestige(Awaken awaken) {
    if (isPrestigeMax(awaken)) return engine::Log::error("Prestige Already Max Level: " + toText(awaken));
    prestigeLvUp(awaken);
    // Runs after the level has gone up, so getPrestigeLevel already gives the new one here.
    InventoryController::instance()->prestigeDragons(awaken);
}

void PrestigeController::prestigeLvUp(Awaken awaken) { levels_->upsert(awaken, getPrestigeLevel(awaken) + 1); }

void PrestigeController::savePrestigeDataToLocal(ProfileData& profile) const { profile.Prestige = *levels_; }

void PrestigeController::loadPrestigeDataFromLocal(const ProfileData& profile) {
    OrderedMap<Awaken, int> levels;
    for (const auto& row : PrestigeInfoManager::instance()->allValues()) {
        const int* saved = profile.Prestige.find(row->awaken);
        // Fits the saved level to the table: with a maxLevel of 5, a saved 7 becomes 5, and a tier
        // that was never saved gets 0. Saved tiers without a row are dropped.
        levels.add(row->awaken, std::clamp(saved ? *saved : 0, 0, row->maxLevel()));
    }
    Observable::replaceAll(levels_, levels);
}

}  // namespace Kelmar::inline Hoardkeep
