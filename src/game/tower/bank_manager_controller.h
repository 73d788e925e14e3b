#pragma once

#include "game/tower/component_state_controller.h"
#include "rules/items/inventory_item.h"
#include "rules/tower/bank_info.h"

namespace Kelmar::inline Hoardkeep {

class BankManagerState;

class BankManagerStateID final : public TorqStage::StateID {
public:
    using StateID::StateID;
    static const BankManagerStateID Spawn, Idle, Skill, Cooldown;
};

class BankManagerStateMachine final : public TorqStage::ComponentStateMachine<BankManagerStateID, BankManagerState> {
    BOOST_DESCRIBE_CLASS(BankManagerStateMachine, (engine::Component), (), (), ())
};

// Who manages the bank. His skill works for exactly as long as he is in its state, and that is as long as it runs.
class BankManagerController final : public AnimatedComponentStateController<BankManagerStateMachine> {
public:
    void initBankManager(const Ref<const BankManagerItem>& manager);
    void clear() override;
    void applySkill() { modifySkill(info_->value); }
    void removeSkill() { modifySkill(1); }

private:
    void updateSkillState(SkillState skill);
    void modifySkill(float value);

    Ref<const BankManagerInfo> info_;
    Ref<Registration> onCharacterUpdatedReg_;

    BOOST_DESCRIBE_CLASS(BankManagerController, (PoolableComponent), (), (), ())
};

using BankManagerControllerPool = TorqStage::CharacterControllerAssetsPool<std::string, BankManagerController>;

class BankManagerState : public AnimatedCharacterState<BankManagerStateID, BankManagerStateMachine> {
protected:
    void onCreated() override;
    engine::Link<BankManagerController> bankManagerCtrl;

    BOOST_DESCRIBE_CLASS(BankManagerState, (AnimatedCharacterState), (), (), ())
};

// Until he knows who he is.
class BankManagerSpawnState final : public BankManagerState {
    const BankManagerStateID& state() const override { return BankManagerStateID::Spawn; }
    BOOST_DESCRIBE_CLASS(BankManagerSpawnState, (BankManagerState), (), (), ())
};

class BankManagerIdleState final : public BankManagerState {
    const BankManagerStateID& state() const override { return BankManagerStateID::Idle; }
    BOOST_DESCRIBE_CLASS(BankManagerIdleState, (BankManagerState), (), (), ())
};

class BankManagerSkillState final : public BankManagerState {
    const BankManagerStateID& state() const override { return BankManagerStateID::Skill; }
    void _onEnter(const BankManagerStateID* prevState, const Value& param) override;
    void _onExit(const BankManagerStateID& nextState) override;
    BOOST_DESCRIBE_CLASS(BankManagerSkillState, (BankManagerState), (), (), ())
};

class BankManagerCooldownState final : public BankManagerState {
    const BankManagerStateID& state() const override { return BankManagerStateID::Cooldown; }
    BOOST_DESCRIBE_CLASS(BankManagerCooldownState, (BankManagerState), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
