#pragma once

#include "game/tower/component_state_controller.h"
#include "game/tower/tower_widgets.h"
#include "rules/money/big_int_float.h"

namespace Kelmar::inline Hoardkeep {

class DeliveryController;
class TransporterState;

class TransporterStateID final : public TorqStage::StateID {
public:
    using StateID::StateID;
    static const TransporterStateID Idle, Move, LoadMoney, OffloadMoney;
};

class TransporterStateMachine final : public TorqStage::ComponentStateMachine<TransporterStateID, TransporterState> {
    BOOST_DESCRIBE_CLASS(TransporterStateMachine, (engine::Component), (), (), ())
};

// What a carrier shows besides himself.
class TransporterUIPanel final : public UIElement {
public:
    void showMoney(const BigInt& money);
    void showProgress(float part) { loadMoneyBar_.setEnabled(true), loadMoneyBar_.setBarFill(part); }
    void hideProgress() { loadMoneyBar_.setEnabled(false); }

    Part<HoppingCoinsElement> coins{*this, "coins"};  // out of his bag at the bank

private:
    Part<UIElement> money_{*this, "load"};
    Part<LoadMoneyBarElement> loadMoneyBar_{*this, "loadMoneyBar"};
    Part<AccessoryElement> accessory_{*this, "accessory", AccessoriesType::Transporter};
};

// A carrier between the warehouse and the bank. He reserves what he is going to load, so that nobody else takes it, and
// only what he has unloaded is the player's. On his way he may be sent to his pool at any time: the world's record
// knows what he had.
class TransporterController final : public AnimatedComponentStateController<TransporterStateMachine> {
public:
    // `way` is the part of the way from the bank at which he begins.
    void initialize(DeliveryController& delivery, int index, float way);
    void clear() override;
    void updateLook();  // his bag grows with the bank

private:
    friend class TransporterIdleState;
    friend class TransporterMoveState;
    friend class TransporterTransferState;
    friend class TransporterLoadMoneyState;
    friend class TransporterOffloadMoneyState;

    void onCreated() override;
    void onFrame(float delta) override;
    void move(float delta);
    void arrive();
    void onLoadMoneyStart();
    void onLoadMoneyEnd();
    void onOffloadMoneyEnd();

    engine::Link<DeliveryController> delivery_;
    Ref<TransporterUIPanel> transporterUIPanel_;
    std::vector<engine::Link<engine::Graphic>> allRenderers_;
    bool toBank_ = false;
    BigInt moneyToLoad_;  // of this trip
    bool loaded_ = false;

    BOOST_DESCRIBE_CLASS(TransporterController, (PoolableComponent), (), (), ())
};

using TransporterControllerPool = TorqStage::CharacterControllerAssetsPool<std::string, TransporterController>;

class TransporterState : public AnimatedCharacterState<TransporterStateID, TransporterStateMachine> {
protected:
    void onCreated() override;
    void goToMove() { transporterCtrl->stateMachine()->tryGoToState(TransporterStateID::Move); }

    engine::Link<TransporterController> transporterCtrl;

    BOOST_DESCRIBE_CLASS(TransporterState, (AnimatedCharacterState), (), (), ())
};

// Until he has been placed.
class TransporterIdleState final : public TransporterState {
    const TransporterStateID& state() const override { return TransporterStateID::Idle; }
    void _update(float) override { goToMove(); }
    BOOST_DESCRIBE_CLASS(TransporterIdleState, (TransporterState), (), (), ())
};

class TransporterMoveState final : public TransporterState {
    const TransporterStateID& state() const override { return TransporterStateID::Move; }
    void _update(float deltaTime) override { transporterCtrl->move(deltaTime); }
    BOOST_DESCRIBE_CLASS(TransporterMoveState, (TransporterState), (), (), ())
};

// Money goes into the bag or out of it for as many seconds as the state is given, and counts at the end.
class TransporterTransferState : public TransporterState {
protected:
    void _onEnter(const TransporterStateID* prevState, const Value& param) override;
    void _onExit(const TransporterStateID& nextState) override;
    void _update(float deltaTime) override;

private:
    float loadingTime_ = 0;
    BOOST_DESCRIBE_CLASS(TransporterTransferState, (TransporterState), (), (), ())
};

class TransporterLoadMoneyState final : public TransporterTransferState {
    const TransporterStateID& state() const override { return TransporterStateID::LoadMoney; }
    void _onEnter(const TransporterStateID* prevState, const Value& param) override;
    void _onExit(const TransporterStateID& nextState) override;
    BOOST_DESCRIBE_CLASS(TransporterLoadMoneyState, (TransporterTransferState), (), (), ())
};

class TransporterOffloadMoneyState final : public TransporterTransferState {
    const TransporterStateID& state() const override { return TransporterStateID::OffloadMoney; }
    void _onEnter(const TransporterStateID* prevState, const Value& param) override;
    void _onExit(const TransporterStateID& nextState) override;
    BOOST_DESCRIBE_CLASS(TransporterOffloadMoneyState, (TransporterTransferState), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
