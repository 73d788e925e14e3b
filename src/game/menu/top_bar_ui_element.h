#pragma once

#include "game/shell/currency_item_element.h"
#include "game/shell/decorations.h"
#include "rules/flow/notify_controller.h"
#include "rules/money/big_int_float.h"
#include "rules/money/currency.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

struct BoostMultiplierRecord;

// The upper bar: what the player owns in the world on screen, what the worlds earn alone, and what multiplies it.
// Nothing is read before the first world opens.
class TopBarUIElement : public UIElement {
public:
    TopBarUIElement();

private:
    void initWorld(const std::string& mapID);
    void showBalance(CurrencyType type, const BigInt& balance, bool grown = false);
    void updateActiveBoostTimer(const BoostMultiplierRecord& first);
    void resetBoostTimers();
    void updateActiveMultiplier();
    void updateIdleMultiplier();
    void openBoostOverview();
    void updateSubscription();

    Part<StateControl<CurrencyType>> currencyState_{*this, ""};
    Property<std::string> money_{*this, "money", "0"}, hardCurrency_{*this, "hardCurrency", "0"},
        idleCash_{*this, "idleCash", "0"};
    Part<ShopButton> plusButton_{*this, "plusButton"};
    Part<ScreenButton> optionsButton_{*this, "optionsButton", HoardkeepState::UI_Options};
    Part<ScreenButton> referralButton_{*this, "referralButton", HoardkeepState::UI_Referral};
    Part<NotifierElement> referralNotifier_{referralButton_, "notifier", NotifyController::REFERRAL_REWARD};

    // Both lead to what runs at the moment
    Part<LocalizedCountdown> idleBoostTimer_{*this, "idleBoost"}, activeBoostTimer_{*this, "activeBoost"};
    Property<std::string> idleMultiplier_{idleBoostTimer_, "multiplier"},
        activeMultiplier_{activeBoostTimer_, "multiplier"};
    ButtonElement boostOverviewButton_;

    Part<ScreenButton> subscriptionOverviewButton_{*this, "subscription", HoardkeepState::UI_SubOverview};
    Property<int> expireDay_{subscriptionOverviewButton_, "expireDay"};
    Property<std::string> subscriptionName_{subscriptionOverviewButton_, "subscriptionName"};

    Ref<Registration> onWorldChangeReg_, onCurrencyReg_, onIdleCashReg_, onShortestMultiplierChangedReg_,
        onMultiplierChangedReg_, onForeverIncomeMultiplierChangedReg_, onForeverIdleMultiplierChangedReg_,
        onSubscriptionChangedReg_;
};

}  // namespace Kelmar::inline Hoardkeep
