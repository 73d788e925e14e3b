/*
 * Shows the details of one farm floor: its eggs, their reward and the dragon at work there. The
 * state unpacks the floor and egg skin from its parameter and hands them to the panel, which fills
 * in its fields before it opens.
 */
#include "game/menu/farm_detail_ui_panel.h"

#include "core/format_text.h"
#include "game/flow/farm_detail_state_param.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/texts/localization.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {

FarmDetailUIPanel::FarmDetailUIPanel() {
    okButton_.setLeftClick([] { FarmDetailState::instance()->physicalBackButton(); });
}

void FarmDetailUIPanel::updateFloorStatus(int floor, const std::string& eggSkin) {
    const auto& profile = *UserProfileController::instance();
    const auto eggs = AdjustedEggRowInfo::get(profile.mapID(), floor);
    spine_.setModel("ui_egg");
    spine_.setSkin(eggSkin);
    health_ = BigIntHelper::toDisplayString(eggs->eggHealth);
    const auto& rooms = *IdleCashController::instance()->totalMultiplierMap;
    // The base reward is multiplied by the factor for its currency: 50 with a factor of 3 shows
    // 150.
    reward_ = (eggs->eggReward * rooms.at(eggs->softCurrencyType)).toString();
    respawnTime_ =
        formatText(LocalizationInfoManager::instance()->getTimerFormatString("Ss"), toText(eggs->respawnTime));
    eggCount_ = eggs->eggCount;
    const Guid worker = profile.getFloorRecord(profile.mapID(), floor)->characterID;
    // A floor whose worker is not among the player's dragons gives a null pointer; the multiplier
    // then reads "0" and the worker is hidden.
    const auto* dragon = InventoryController::instance()->dragonMap->tryGetValue(worker);
    multiplier_ = dragon ? (*dragon)->getRewardMultiplier().toString() : "0";
    worker_.setEnabled(dragon);
}

void FarmDetailUIPanel::showPanel(int floor, const std::string& eggSkin) {
    updateFloorStatus(floor, eggSkin);
    showPanel();
}

void FarmDetailUIPanel::hidePanel() {
    spine_.clearModel();
    AnimatedUIPanelElement::hidePanel();
}

void FarmDetailState::showPanel(const Ref<StateParam>& param, HoardkeepState) {
    const auto floor = as<FarmDetailStateParam>(param);
    // Without a floor there is nothing to show, so the state leaves again at once.
    floor ? FarmDetailUIPanel::instance()->showPanel(floor->floor, floor->eggSkin) : physicalBackButton();
}

}  // namespace Kelmar::inline Hoardkeep
