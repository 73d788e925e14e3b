#include "game/tower/bank_controller.h"

#include "game/tower/bank_ui_panel.h"
#include "game/tower/hoardkeep_controller.h"
#include "rules/items/inventory_controller.h"

namespace Kelmar::inline Hoardkeep {

void BankController::onCreated() { object().get<TorqScope>()->setProperty(BankUIPanel::instance()->map()); }

void BankController::initialize(const std::string& mapID) {
    mapID_ = mapID;
    updateUpgradeCostMultipler(1);
    const auto& banks = UserProfileController::instance()->bankRecordMap;
    updateBankManager(banks->at(mapID)->characterID);
    onBankRecordUpdatedReg_ = Observable::monitorNewValue(*banks, mapID, [this](const Ref<const BankRecord>& bank) {
        if (bank->characterID != managerID_) updateBankManager(bank->characterID);
    });
    BankUIPanel::instance()->initialize(mapID);
}

void BankController::clear() {
    onBankRecordUpdatedReg_ = {};
    clearBankManager();
    BankUIPanel::instance()->clear();
}

void BankController::updateUpgradeCostMultipler(float value) {
    TowerModifiers::instance()->bank(mapID_)->setContent({value});
}

void BankController::updateBankManager(Guid id) {
    clearBankManager();
    managerID_ = id;
    if (id == Guid()) return;
    const auto& managers = InventoryController::instance()->bankManagerMap;
    const auto* manager = managers->tryGetValue(id);
    if (!manager) return engine::Log::error("The bank of world " + mapID_ + " has no manager " + id.toString());
    info_ = (*manager)->bankManagerInfo();
    updateSkillState(**manager);
    onCharacterUpdatedReg_ = Observable::monitorNewValue(
        *managers, id, [this](const Ref<const BankManagerItem>& changed) { updateSkillState(*changed); });
}

void BankController::clearBankManager() {
    managerID_ = {};
    onCharacterUpdatedReg_ = {};
    if (const auto info = std::exchange(info_, {}))
        HoardkeepController::instance()->modifyBankManagerSkill(info->attribute, 1);
}

void BankController::updateSkillState(const BankManagerItem& manager) {
    HoardkeepController::instance()->modifyBankManagerSkill(
        info_->attribute, manager.skillState == SkillState::activated ? info_->value : 1);
}

}  // namespace Kelmar::inline Hoardkeep
