#include "game/menu/statistics_popup_ui_panel.h"

#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

UserProfileController& profile() { return *UserProfileController::instance(); }

int countWorkplaces(const Seq<Ref<const FloorRecord>>& openFloors) {
    const auto& dragons = *InventoryController::instance()->dragonMap;
    return static_cast<int>(std::count_if(openFloors.begin(), openFloors.end(), [&dragons](const auto& floor) {
        return dragons.containsKey(floor->characterID);
    }));
}

}  // namespace

WorldStatisticsUIItem::WorldStatisticsUIItem(const std::string& worldID) {
    const auto& floors = *profile().unlockedFloorRecordByWorldMap->at(worldID);
    const int active = countWorkplaces(floors);
    title_ = worldID;
    levelCount_ = std::to_string(floors.count());
    activeLevelCount_ = std::to_string(active);
    idleLevelCount_ = std::to_string(floors.count() - active);
    const auto idleCash = IdleCashController::instance()->getMultipliedWorldIdleCashRate(worldID);
    idleCash_ = IdleCashController::applyBoostToIdleCashRate(idleCash).toString();
    incomeFactor_ = BigIntHelper::toDisplayString(WorldInfoManager::instance()->get(worldID)->eggRewardMultiplier);
}

StatisticsPopupUIPanel::StatisticsPopupUIPanel() {
    cancelBtn_.setLeftClick([this] { hidePanel(); });
}

void StatisticsPopupUIPanel::showPanel() {
    const BigInt spent = StatisticController::instance()->getStatistic<BigInt>(enumName(CurrencyType::Soft0));
    netWorth_ = BigIntHelper::toDisplayString(spent + profile().currencyMap->at(CurrencyType::Soft0));
    idleCash_ = IdleCashController::instance()->getBoostedAllWorldIdleCashRate(profile().mapID()).toString();
    towerCount_ = InventoryController::instance()->dragonMap->count();
    uniqueTowerCount_ = GalleryController::instance()->collectionSet->count();

    std::vector<Ref<WorldStatisticsUIItem>> worlds;
    int active = 0;
    for (const auto& world : WorldInfoManager::instance()->allValues()) {
        active += countWorkplaces(*profile().unlockedFloorRecordByWorldMap->at(world->worldID));
        if (profile().worldRecordMap->at(world->worldID)->unlocked)
            worlds.push_back(make<WorldStatisticsUIItem>(world->worldID));
    }
    const int open = profile().getTotalUnlockedFloor();
    levelCount_ = open;
    activeLevelCount_ = active;
    idleLevelCount_ = std::to_string(open - active);
    worldStatList_.setSequence(worlds);
    AnimatedPopupUIPanelElement::showPanel();
}

}  // namespace Kelmar::inline Hoardkeep
