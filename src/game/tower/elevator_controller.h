#pragma once

#include "game/tower/component_state_controller.h"
#include "game/tower/elevator_ui_panel.h"
#include "rules/items/inventory_item.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/modifiers.h"

namespace Kelmar::inline Hoardkeep {

class ElevatorState;

class ElevatorStateID final : public TorqStage::StateID {
public:
    using StateID::StateID;
    static const ElevatorStateID Idle, Move, LoadMoney, OffloadMoney;
};

class ElevatorStateMachine final : public TorqStage::ComponentStateMachine<ElevatorStateID, ElevatorState> {
    BOOST_DESCRIBE_CLASS(ElevatorStateMachine, (engine::Component), (), (), ())
};

// The cage that brings the floors' money to the warehouse. It rides down from floor 1, loads what has piled up, and
// returns when it is full or has seen the last open floor. Its money lies in the world's record alone. The tower's root
// owns it and starts it for each world.
class ElevatorController final : public PoolableComponentStateController<ElevatorStateMachine> {
public:
    void initialize(const std::string& mapID);
    void start() override;
    void clear() override;

    const BigInt& currentMaxLoad() const { return maxLoad_; }
    BigInt availableLoad() const;  // below 0 when the cage has shrunk since it loaded

    // What the skill of its manager multiplies.
    void updateMovementSpeedMultipler(float factor) { modify(&ElevatorModifier::movingSpeedMultiplier, factor); }
    void updateLoadingSpeedMultipler(float factor) { modify(&ElevatorModifier::loadingSpeedMultiplier, factor); }
    void updateMaxLoadMultipler(float factor) { modify(&ElevatorModifier::maxLoadMultiplier, factor); }

private:
    friend class ElevatorMoveState;
    friend class ElevatorTransferState;
    friend class ElevatorLoadMoneyState;
    friend class ElevatorOffloadMoneyState;

    void onCreated() override;
    void onFrame(float delta) override;

    // The ride
    void goToNextFloor();
    void goToWarehouse();
    void move(float delta);
    void arrive();
    void startTransfer(const ElevatorStateID& state, const BigInt& money);
    void onLoadMoneyEnd();
    void onOffloadMoneyEnd();

    Ref<const ElevatorRecord> record() const;
    void modify(float ElevatorModifier::*factor, float value);
    void updateStats();
    void showMoney() { panel_->showMoney(record()->elevatorCurrentMoney, maxLoad_); }
    void updateElevatorManager(Guid manager);
    void updateSkillState(const CharacterItem& manager);
    void modifySkill(float value);

    // How the cage hangs
    void swing(float delta);
    void shake() { swingSpeed_ -= 1.25f; }
    void hang();

    engine::Link<engine::SceneObject> elevatorStartPoint_, cage_, wheel_;
    engine::Link<engine::SpriteRenderer> rope_;
    float ropeEnd_ = 0;  // above the cage's floor

    Ref<ElevatorUIPanel> panel_;
    std::string mapID_;
    float movingSpeed_ = 0;     // floors a second
    BigIntFloat loadingSpeed_;  // money a second
    BigInt maxLoad_;
    ElevatorModifier modifier_;
    int currentFloorNumber_ = 0;  // where it is or is going; 0 is the warehouse
    Vector3 nextDestPos_;
    BigInt moneyToLoad_;                             // now under way between cage and pile
    float swing_ = 0, swingSpeed_ = 0, hungAt_ = 0;  // of the cage, from where the ride has it
    Guid elevatorManagerId_;
    Ref<const ElevatorManagerInfo> info_;  // the manager's
    RegistrationGroup registrations_;
    Ref<Registration> onElevatorManagerUpdatedReg_;

    BOOST_DESCRIBE_CLASS(ElevatorController, (PoolableComponent), (), (),
                         (elevatorStartPoint_, cage_, wheel_, rope_, ropeEnd_))
};

class ElevatorState : public TorqStage::State<ElevatorStateID> {
protected:
    void onCreated() override { elevatorCtrl = object().get<ElevatorController>(); }
    void _update(float) override {}
    bool goToMove() { return elevatorCtrl->stateMachine()->tryGoToState(ElevatorStateID::Move); }

    engine::Link<ElevatorController> elevatorCtrl;

    BOOST_DESCRIBE_CLASS(ElevatorState, (TorqStage::StateBase), (), (), ())
};

// Only on its way to the first ride. While no floor is open, the cage is hidden and stays here.
class ElevatorIdleState final : public ElevatorState {
    const ElevatorStateID& state() const override { return ElevatorStateID::Idle; }
    void _onEnter(const ElevatorStateID*, const Value&) override { goToMove(); }
    void _update(float) override { goToMove(); }
    BOOST_DESCRIBE_CLASS(ElevatorIdleState, (ElevatorState), (), (), ())
};

class ElevatorMoveState final : public ElevatorState {
    const ElevatorStateID& state() const override { return ElevatorStateID::Move; }
    void _onEnter(const ElevatorStateID*, const Value&) override { elevatorCtrl->goToNextFloor(); }
    void _update(float deltaTime) override { elevatorCtrl->move(deltaTime); }
    BOOST_DESCRIBE_CLASS(ElevatorMoveState, (ElevatorState), (), (), ())
};

// Money goes in or out for as many seconds as the state is given, and counts at the end.
class ElevatorTransferState : public ElevatorState {
protected:
    void _onEnter(const ElevatorStateID*, const Value& param) override;
    void _onExit(const ElevatorStateID&) override;
    void _update(float deltaTime) override;
    float loaded() const { return loadingTime_ > 0 ? std::min(stateTimerFrame() / loadingTime_, 1.0f) : 1; }

private:
    float loadingTime_ = 0;
    BOOST_DESCRIBE_CLASS(ElevatorTransferState, (ElevatorState), (), (), ())
};

class ElevatorLoadMoneyState final : public ElevatorTransferState {
    const ElevatorStateID& state() const override { return ElevatorStateID::LoadMoney; }
    void _update(float deltaTime) override;
    void _onEnter(const ElevatorStateID* prevState, const Value& param) override;
    void _onExit(const ElevatorStateID& nextState) override;
    BOOST_DESCRIBE_CLASS(ElevatorLoadMoneyState, (ElevatorTransferState), (), (), ())
};

class ElevatorOffloadMoneyState final : public ElevatorTransferState {
    const ElevatorStateID& state() const override { return ElevatorStateID::OffloadMoney; }
    void _onExit(const ElevatorStateID& nextState) override;
    BOOST_DESCRIBE_CLASS(ElevatorOffloadMoneyState, (ElevatorTransferState), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
