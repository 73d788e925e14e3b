#include "game/menu/tv_popup_ui_panel.h"

#include "game/account/rating_popup_ui_panel.h"
#include "observable/monitors.h"
#include "online/ad_service.h"
#include "online/synchronized_time.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/receipt_service.h"
#include "rules/flow/shell_service.h"
#include "rules/money/big_int_float.h"
#include "rules/money/tv_drop_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/misc_data_controller.h"

namespace Kelmar::inline Hoardkeep {

TVPopupUIPanel::TVPopupUIPanel() {
    cancelButton_.setLeftClick([this] { cleanUpAndHide(); });
    watchButton_.setLeftClick([this] { return onWatchButtonClicked(); });
}

Ref<Future<bool>> TVPopupUIPanel::onWatchButtonClicked() {
    const auto film = Service<IAdService>::get().showRewardedAd(AdPlacementID::TV);
    film->onComplete([this](const Validation<bool>& watched) {
        if (tellFailure(watched) || !watched.value()) return;
        hidePanel();
        TVDropController::instance()->watchedAdAndGiveBoost(UserProfileController::instance()->mapID());
        if (DevStateMachine::instance()->currentState() != HoardkeepState::Battle) return;
        Service<IReceipts>::get().showQueue()->onComplete(
            [](const Validation<bool>&) { RatingPopupUIPanel::instance()->inquire(); });
    });
    return film;
}

TVBurstPopUIPanel::TVBurstPopUIPanel() {
    const auto& burst = *MiscDataController::instance();
    cancelButton_.setLeftClick([this] { cleanUpAndHide(); });
    watchButton_.setLeftClick([this] { return onWatchButtonClicked(); });
    timer_.setTimeUpCallback([this] { setPanel(false); });
    mapChangeReg_ =
        UserProfileController::instance()->mapIDVar->explicitHandle([this, &burst](const std::string& mapID) {
            if (mapID.empty()) return;
            currency_.setCurrentState(currencyOf(mapID));
            setup(burst.tvBurst->getValue());
        });
    burstReg_ = burst.tvBurst->explicitHandle([this](DateTime end) { setup(end); });
    setup(burst.tvBurst->getValue());
}

void TVBurstPopUIPanel::setup(DateTime burstEnd) {
    const bool running = burstEnd != DateTime::minimum();
    gainChangeReg_ = {};
    setPanel(running);
    if (!running) return timer_.reset();
    timer_.start(SynchronizedTime::timeUntil(burstEnd).totalSeconds());
    const auto& gains = MiscDataController::instance()->tvBurstGainMap;
    const CurrencyType currency = currency_.currentState();
    setAmount(gains->getOrElse(currency, 0));
    gainChangeReg_ = Observable::monitorNewValue(*gains, currency, [this](const BigInt& gain) { setAmount(gain); });
}

void TVBurstPopUIPanel::setPanel(bool running) {
    if (running || !enabled()) countdownAnimation_.setCurrentState(activeIf(running));
    timer_.setEnabled(running);
    watchButton_.setEnabled(!running);
}

void TVBurstPopUIPanel::hidePanel() {
    AnimatedPopupUIPanelElement::hidePanel();
    setPanel(!watchButton_.enabled());
}

void TVBurstPopUIPanel::setAmount(const BigInt& gain) { amount_ = BigIntHelper::toDisplayString(gain); }

Ref<Future<bool>> TVBurstPopUIPanel::onWatchButtonClicked() {
    const auto film = MiscDataController::instance()->watchTvBurst();
    film->onFailure(tellFailure);
    return film;
}

}  // namespace Kelmar::inline Hoardkeep
