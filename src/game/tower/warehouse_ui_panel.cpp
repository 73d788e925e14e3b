/*
 * Shows the money waiting in one world's warehouse, as text and as the chest's animation, and lets
 * coins hop while the number of loading carriers is above zero.
 */
#include "game/tower/warehouse_ui_panel.h"

#include "game/tower/battle_state.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {

void WarehouseUIPanel::initialize(const std::string& mapID) {
    const auto& elevators = UserProfileController::instance()->elevatorRecordMap;
    // Has to come before `moneyReg_` is set: it ends up in `clear`, which drops that registration
    // and the count of loaders.
    follow(mapID, elevators, TowerModifiers::instance()->warehouse(mapID));
    elevatorBaseSprite_.setSpriteName("map_" + mapID + "_lift_fg");
    teleportAnim_.setCurrency(WorldInfoManager::instance()->get(mapID)->getCurrencyImage());
    const BigInt& money = elevators->at(mapID)->warehouseCurrentMoney;
    chest_.playAnimation(money > 0 ? "idle_money" : "idle", true);
    showMoney(money);
    moneyReg_ = Observable::monitorUpdateOnly(
        *elevators, mapID, [this](const Ref<const ElevatorRecord>& now, const Ref<const ElevatorRecord>& old) {
            // The record also changes for other reasons, such as a new level, and those must not
            // restart the chest. From 0 to 50 it plays "add_money", from 50 to 20 only the text
            // changes, and from 20 to 0 it goes idle.
            if (now->warehouseCurrentMoney == old->warehouseCurrentMoney) return;
            if (now->warehouseCurrentMoney > old->warehouseCurrentMoney) chest_.playAnimation("add_money", false);
            if (now->warehouseCurrentMoney == 0) chest_.playAnimation("idle", true);
            showMoney(now->warehouseCurrentMoney);
        });
}

void WarehouseUIPanel::clear() {
    WorkplaceUIPanel::clear();
    moneyReg_ = {};
    setOffloadingCount(0);
}

void WarehouseUIPanel::showMoney(const BigInt& money) { write("money", BigIntHelper::toDisplayString(money)); }

void WarehouseUIPanel::setOffloadingCount(int count) {
    currentOffloadingCount_ = count;
    // When one of two carriers is done, the count is 1 and the coins go on.
    teleportAnim_.setHopping(count > 0);
}

void WarehouseUIPanel::onClickManager() { BattleState::instance()->onClickElevatorManager(); }
void WarehouseUIPanel::onClickUpgrade() { BattleState::instance()->onClickElevatorUpgrade(); }

}  // namespace Kelmar::inline Hoardkeep
