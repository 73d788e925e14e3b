#include "game/tower/bank_controller.h"

#include "game/tower/bank_ui_panel.h"
#include "rules/items/inventory_controller.h"

namespace Kelmar::inline Hoardkeep {

void BankController::onCreated() { object().get<TorqScope>()->setProperty(BankUIPanel::instance()->map()); }

void BankController::initialize(const std::string& mapID) {
    mapID_ = mapID;
    updateUpgradeCostMultipler(1);
    const auto& banks = UserProfileController::instance()->bankRecordMap;
    setupBankManager(banks->at(mapID)->characterID);
    onBankRecordUpdatedReg_ = Observable::monitorUpdateOnly(
        *banks, mapID, [this](const Ref<const BankRecord>& now, const Ref<const BankRecord>& old) {
            if (now->characterID != old->characterID) setupBankManager(now->characterID);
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

void BankController::setupBankManager(Guid id) {
    clearBankManager();
    if (id == Guid()) return;
    const auto* manager = InventoryController::instance()->bankManagerMap->tryGetValue(id);
    if (!manager) return engine::Log::error("The bank of world " + mapID_ + " has no manager " + id.toString());
    bankManagerCtrl_ = BankManagerControllerPool::instance()->getControllerInstance("BankManager");
    bankManagerCtrl_->object().setParent(bankManagerSpawnPoint_, false);
    bankManagerCtrl_->object().setLocalPosition({});
    bankManagerCtrl_->object().setActive(true);
    bankManagerCtrl_->initBankManager(*manager);
}

void BankController::clearBankManager() {
    if (const auto manager = std::exchange(bankManagerCtrl_, {})) manager->recycle();
}

}  // namespace Kelmar::inline Hoardkeep
