#include "game/menu/top_bar_ui_element.h"

#include "game/menu/boost_soul_inventory_ui_panel.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/shell_service.h"
#include "rules/money/boosts.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/texts/localization_resolver.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

std::string multiplierText(int multiplier) { return multiplier > 1 ? "x" + std::to_string(multiplier) : ""; }

}  // namespace

TopBarUIElement::TopBarUIElement() {
    for (auto* timer : {&idleBoostTimer_, &activeBoostTimer_}) timer->attach(boostOverviewButton_);
    boostOverviewButton_.setLeftClick([this] { openBoostOverview(); });
    idleBoostTimer_.setTimeUpCallback([this] {
        updateIdleMultiplier();
        idleBoostTimer_.setEnabled(false);
    });
    activeBoostTimer_.setTimeUpCallback([this] {
        updateActiveMultiplier();
        activeBoostTimer_.setEnabled(false);
    });
    resetBoostTimers();
    subscriptionOverviewButton_.setEnabled(false);

    const auto& profile = *UserProfileController::instance();
    const auto& shop = *ShopController::instance();
    onWorldChangeReg_ = profile.mapIDVar->explicitHandle([this](const std::string& mapID) { initWorld(mapID); });
    onCurrencyReg_ = BulkChangeExtension::registerNewValue(
        *profile.currencyMap, [this](CurrencyType type, const BigInt& balance, const BigInt& before) {
            showBalance(type, balance, balance > before);
        });
    onIdleCashReg_ = BulkChangeExtension::registerNewValue(
        *IdleCashController::instance()->totalMultipliedIdleCash,
        [this](CurrencyType type, const BigIntFloat& rate, const BigIntFloat&) {
            if (type == currencyState_.currentState())
                idleCash_ = IdleCashController::applyBoostToIdleCashRate(rate).toString();
        });
    using Boost = Ref<const BoostMultiplierRecord>;
    onShortestMultiplierChangedReg_ = Observable::onAnyChange(
        *Boosts::instance()->firstActiveBoostSingleSeq,
        [this](int, const Boost& first, const Boost&) { first ? updateActiveBoostTimer(*first) : resetBoostTimers(); });
    onMultiplierChangedReg_ = Observable::onAnyChange(*Boosts::instance()->totalActiveBoostMultiplierSeq, [this] {
        updateActiveMultiplier();
        updateIdleMultiplier();
    });
    onForeverIncomeMultiplierChangedReg_ = Observable::onAnyChange(*shop.foreverIncomeMultiplier, [this] {
        updateActiveMultiplier();
        updateIdleMultiplier();
    });
    onForeverIdleMultiplierChangedReg_ =
        shop.foreverIdleMultiplier->explicitHandle([this](int) { updateIdleMultiplier(); });
    onSubscriptionChangedReg_ =
        Observable::onAnyChange(*shop.closestExpirySubscriptionSeq, [this] { updateSubscription(); });
    setEnabled(false);
}

void TopBarUIElement::initWorld(const std::string& mapID) {
    const auto& balances = *UserProfileController::instance()->currencyMap;
    const CurrencyType currency = currencyOf(mapID);
    currencyState_.setCurrentState(currency);
    showBalance(currency, balances.at(currency));
    showBalance(CurrencyType::HardCurrency, balances.at(CurrencyType::HardCurrency));
    idleCash_ = IdleCashController::instance()->getBoostedAllWorldIdleCashRate(mapID).toString();
}

void TopBarUIElement::showBalance(CurrencyType type, const BigInt& balance, bool grown) {
    const bool ofWorld = type == currencyState_.currentState();
    if (!ofWorld && type != CurrencyType::HardCurrency) return;
    (ofWorld ? money_ : hardCurrency_) = BigIntHelper::toDisplayString(balance);
    if (grown) write(BinderProperty::playTweenProperty, std::string(ofWorld ? "moneyGrows" : "hardCurrencyGrows"));
}

void TopBarUIElement::updateActiveBoostTimer(const BoostMultiplierRecord& first) {
    for (auto* timer : {&idleBoostTimer_, &activeBoostTimer_}) {
        if (timer == &idleBoostTimer_ && first.isMoneyRain()) continue;
        timer->setEnabled(true);
        timer->start(first.remainingSeconds());
    }
}

void TopBarUIElement::resetBoostTimers() {
    for (auto* timer : {&idleBoostTimer_, &activeBoostTimer_}) {
        timer->reset();
        timer->setEnabled(false);
    }
}

void TopBarUIElement::updateActiveMultiplier() {
    activeMultiplier_ = multiplierText(Boosts::instance()->getCurrentMultiplier());
}
void TopBarUIElement::updateIdleMultiplier() {
    idleMultiplier_ = multiplierText(Boosts::instance()->getIdleMultiplierAtTimeStamp(SynchronizedTime::now()));
    idleCash_ =
        IdleCashController::instance()->getBoostedAllWorldIdleCashRate(currencyState_.currentState()).toString();
}

void TopBarUIElement::openBoostOverview() {
    const auto& flow = DevStateMachine::instance();
    if (flow->currentState() == HoardkeepState::UI_BoostSoulInventory)
        return BoostSoulInventoryUIPanel::instance()->goToState(BoostSoulState::Overview);
    flow->goToState(HoardkeepState::UI_BoostSoulInventory,
                    make<BoostSoulInventoryStateParam>(BoostSoulState::Overview));
}

void TopBarUIElement::updateSubscription() {
    constexpr double day = 86400;
    const auto closest = ShopController::instance()->closestExpirySubscriptionSeq->tryGetContent();
    subscriptionOverviewButton_.setEnabled(closest.has_value());
    if (!closest) return;
    // A half goes to the even day. What rests until the server has told the time may have ended long ago.
    expireDay_ = static_cast<int>(std::nearbyint(std::max((*closest)->remainingSeconds() / day, 0.0)));
    subscriptionName_ = LocalizationResolver::localizeTitle(*(*closest)->info()->productInfo());
}

}  // namespace Kelmar::inline Hoardkeep
