#include "game/tower/bank_manager_controller.h"

#include "game/tower/hoardkeep_controller.h"
#include "rules/items/inventory_controller.h"

namespace Kelmar::inline Hoardkeep {

const BankManagerStateID BankManagerStateID::Spawn{0}, BankManagerStateID::Idle{1}, BankManagerStateID::Skill{2},
    BankManagerStateID::Cooldown{3};

void BankManagerController::initBankManager(const Ref<const BankManagerItem>& manager) {
    info_ = manager->bankManagerInfo();
    updateSkillState(manager->skillState);
    onCharacterUpdatedReg_ = Observable::monitorNewValue(
        *InventoryController::instance()->bankManagerMap, manager->itemID,
        [this](const Ref<const BankManagerItem>& changed) { updateSkillState(changed->skillState); });
}

void BankManagerController::clear() {
    AnimatedComponentStateController::clear();
    onCharacterUpdatedReg_ = {};
    if (info_) removeSkill();
    info_ = {};
}

void BankManagerController::updateSkillState(SkillState skill) {
    const auto& state = skill == SkillState::activated  ? BankManagerStateID::Skill
                        : skill == SkillState::cooldown ? BankManagerStateID::Cooldown
                                                        : BankManagerStateID::Idle;
    if (stateMachine()->currentState()->stateId() != state.id) stateMachine()->forceGoToState(state);
}

void BankManagerController::modifySkill(float value) {
    HoardkeepController::instance()->modifyBankManagerSkill(info_->attribute, value);
}

void BankManagerState::onCreated() {
    AnimatedCharacterState::onCreated();
    bankManagerCtrl = object().get<BankManagerController>();
}

void BankManagerSkillState::_onEnter(const BankManagerStateID* prevState, const Value& param) {
    BankManagerState::_onEnter(prevState, param);
    bankManagerCtrl->applySkill();
}
void BankManagerSkillState::_onExit(const BankManagerStateID&) { bankManagerCtrl->removeSkill(); }

}  // namespace Kelmar::inline Hoardkeep
