/*
 * Each carrier walks between bank and warehouse, and his states drive him: while he moves, `move`
 * runs each frame and hands over to `arrive` at the goal. There he either turns round or enters a
 * timed transfer, whose end books the money with the player's profile and sends him walking again.
 * `toBank_`, `loaded_` and `moneyToLoad_` describe the trip and are shared by all these steps.
 * `initialize` has to come before any of them, since they reach the world through `delivery_`.
 */
#include "game/tower/transporter_controller.h"

#include "game/tower/bank_ui_panel.h"
#include "game/tower/delivery_controller.h"
#include "game/tower/hoardkeep_controller.h"
#include "game/tower/warehouse_ui_panel.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {

const TransporterStateID TransporterStateID::Idle{0}, TransporterStateID::Move{1}, TransporterStateID::LoadMoney{2},
    TransporterStateID::OffloadMoney{3};

void TransporterUIPanel::showMoney(const BigInt& money) {
    money_.setEnabled(money > 0);
    money_.write("money", BigIntHelper::toDisplayString(money));
}

void TransporterController::onCreated() {
    AnimatedComponentStateController::onCreated();
    transporterUIPanel_ = std::make_shared<TransporterUIPanel>();
    object().get<TorqScope>()->setProperty(transporterUIPanel_->map());
    // Gathered once, so that `initialize` can restack the same renderers each time the carrier is
    // used again.
    allRenderers_ = object().getAllInChildren<engine::Graphic>(true);
}

void TransporterController::initialize(DeliveryController& delivery, int index, float way) {
    delivery_ = &delivery;
    object().setPosition(lerp(delivery.bankPos(), delivery.warehousePos(), way));
    // Each carrier gets a band of a hundred orders. The remainder drops the band of an earlier
    // use: with index 3, order 7 becomes 307, and with index 1 the next time, 307 becomes 107 and
    // not 407.
    for (const auto& each : allRenderers_) each->setSortingOrder(index * 100 + each->sortingOrder() % 100);
    transporterUIPanel_->coins.setCurrency(WorldInfoManager::instance()->get(delivery.mapID())->getCurrencyImage());
    // A reused carrier may still have the trip he was taken from. It is reset before `updateLook`,
    // which reads it.
    loaded_ = false;
    moneyToLoad_ = 0;
    toBank_ = false;
    updateLook();
}

// He may be sent away in the middle of a transfer, so the bar and the coins are switched off here
// as well.
void TransporterController::clear() {
    AnimatedComponentStateController::clear();
    transporterUIPanel_->hideProgress();
    transporterUIPanel_->coins.setHopping(false);
}

// Track 1 has the bag at all times, track 2 only when it is full; a look of 2 plays "Bag2". The
// amount depends on `loaded_` because `arrive` sets `moneyToLoad_` before anything is in the bag.
void TransporterController::updateLook() {
    const std::string bag = "Bag" + std::to_string(delivery_->bagLook());
    animCtrl()->play(1, bag, true);
    animCtrl()->play(2, loaded_ ? bag : "Empty", true);
    transporterUIPanel_->showMoney(loaded_ ? moneyToLoad_ : 0);
}

// He turns round as he sets off.
void TransporterController::onFrame(float delta) {
    // The scale runs from 1 to -1, a way of 2, in 0.12 seconds. A frame of 0.03 seconds turns him
    // by 0.5, so he needs four of them.
    constexpr float turnsInASecond = 2 / 0.12f;
    engine::SceneObject& figure = animCtrl()->object();
    const float facing = figure.localScale().x, target = toBank_ ? -1 : 1;
    if (facing == target) return;
    // The clamp cuts the last step to what is left, so he doesn't swing past the target and back.
    const float turned = facing + std::clamp(target - facing, -turnsInASecond * delta, turnsInASecond * delta);
    figure.setLocalScale({turned, 1, 1});
}

void TransporterController::move(float delta) {
    constexpr float unitsInAPass = 0.9f, passLength = 0.48f;  // of the clip
    // Keeps his feet from sliding. The clip covers 0.9 units in 0.48 seconds, which is 1.875 units
    // a second; at that speed the scale is 1, and at 3.75 it is 2.
    setTimeScale(delivery_->movingSpeed() * passLength / unitsInAPass);
    const Vector3 goal = toBank_ ? delivery_->bankPos() : delivery_->warehousePos();
    if (approach(object(), goal, delivery_->movingSpeed() * delta)) arrive();
}

void TransporterController::arrive() {
    if (!toBank_) {
        // The load is settled on arrival, from what no other carrier holds: with 500 there, 200
        // held and room for 250, he takes min(300, 250) = 250. At the bank this is skipped, and
        // `moneyToLoad_` is still what he took.
        const auto elevator = UserProfileController::instance()->elevatorRecordMap->at(delivery_->mapID());
        moneyToLoad_ =
            std::min<BigInt>(elevator->warehouseCurrentMoney - elevator->warehouseMoneyHold, delivery_->maxLoad());
    }
    // With nothing to carry he stays in the Move state and only changes direction, so at an empty
    // warehouse he walks to the bank and back until there is some.
    if (moneyToLoad_ <= 0)
        toBank_ = !toBank_;
    else
        stateMachine()->tryGoToState(toBank_ ? TransporterStateID::OffloadMoney : TransporterStateID::LoadMoney,
                                     delivery_->secondsFor(moneyToLoad_));
}

// The amount reserved here has to be the one booked in `onLoadMoneyEnd`. It is, because `arrive`
// runs only while he moves. The panel counts its loaders, so each start needs its end.
void TransporterController::onLoadMoneyStart() {
    UserProfileController::instance()->transporterStartLoadMoney(delivery_->mapID(), moneyToLoad_);
    WarehouseUIPanel::instance()->startOffloading();
}

void TransporterController::onLoadMoneyEnd() {
    WarehouseUIPanel::instance()->endOffloading();
    UserProfileController::instance()->transporterEndLoadMoney(delivery_->mapID(), moneyToLoad_);
    // Set before `updateLook`, which fills the bag by it, and before he walks on, since `move`
    // picks its goal by `toBank_`.
    loaded_ = toBank_ = true;
    updateLook();
}

void TransporterController::onOffloadMoneyEnd() {
    BankUIPanel::instance()->moneyArrived();
    HoardkeepController::playSound("event:/Game/Coin", object().position());
    loaded_ = toBank_ = false;
    // The load is set to zero while the argument is made, so whatever reacts to the call finds him
    // empty.
    UserProfileController::instance()->transportedOffLoadedMoney(delivery_->mapID(), std::exchange(moneyToLoad_, 0));
    updateLook();
}

// The states

void TransporterState::onCreated() {
    AnimatedCharacterState::onCreated();
    transporterCtrl = object().get<TransporterController>();
}

void TransporterTransferState::_onEnter(const TransporterStateID* prevState, const Value& param) {
    // `move` has left the time scale at walking pace.
    transporterCtrl->setTimeScale(1);
    TransporterState::_onEnter(prevState, param);
    // The seconds that `arrive` got from `secondsFor`.
    loadingTime_ = param.get<float>();
    transporterCtrl->transporterUIPanel_->showProgress(0);
}
void TransporterTransferState::_onExit(const TransporterStateID&) {
    transporterCtrl->transporterUIPanel_->hideProgress();
}
void TransporterTransferState::_update(float) {
    // Tested before the division, so a time of 0 ends the transfer at once instead of dividing by
    // zero. After 0.5 of 2 seconds the bar stands at 0.25.
    if (stateTimerFrame() >= loadingTime_) return goToMove();
    transporterCtrl->transporterUIPanel_->showProgress(stateTimerFrame() / loadingTime_);
}

void TransporterLoadMoneyState::_onEnter(const TransporterStateID* prevState, const Value& param) {
    TransporterTransferState::_onEnter(prevState, param);
    transporterCtrl->onLoadMoneyStart();
}
void TransporterLoadMoneyState::_onExit(const TransporterStateID& nextState) {
    TransporterTransferState::_onExit(nextState);
    transporterCtrl->onLoadMoneyEnd();
}

void TransporterOffloadMoneyState::_onEnter(const TransporterStateID* prevState, const Value& param) {
    TransporterTransferState::_onEnter(prevState, param);
    transporterCtrl->transporterUIPanel_->coins.setHopping(true);
}
void TransporterOffloadMoneyState::_onExit(const TransporterStateID& nextState) {
    TransporterTransferState::_onExit(nextState);
    transporterCtrl->transporterUIPanel_->coins.setHopping(false);
    transporterCtrl->onOffloadMoneyEnd();
}

}  // namespace Kelmar::inline Hoardkeep
