#pragma once

#include "futures/future.h"
#include "game/shell/decorations.h"
#include "rules/money/currency.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

// Offers the film of the world's television: whoever watches it takes a boost home.
class TVPopupUIPanel final : public AnimatedPopupPanel<TVPopupUIPanel> {
public:
    TVPopupUIPanel();

private:
    Ref<Future<bool>> onWatchButtonClicked();

    Part<ButtonElement> cancelButton_{*this, "cancel"}, watchButton_{*this, "watchButton"};
    Part<AutoPlayTweenElement> rotate_{*this, "rotateBg", "rotate", true};
    Part<BlingTweenElement> bling_{*this, "bling"};
};

// Offers the burst, a short rain of money, and counts what it brings. The sum stays until the player has closed it.
class TVBurstPopUIPanel final : public AnimatedPopupPanel<TVBurstPopUIPanel> {
public:
    TVBurstPopUIPanel();
    void hidePanel() override;

private:
    void setup(DateTime burstEnd);
    void setPanel(bool running);
    void setAmount(const BigInt& gain);
    Ref<Future<bool>> onWatchButtonClicked();

    Part<StateControl<ActiveInactiveState>> countdownAnimation_{*this, "content", ActiveInactiveState::inactive};
    Property<std::string> amount_{countdownAnimation_, "amount"};
    Part<StateControl<CurrencyType>> currency_{countdownAnimation_, "currency"};
    Part<LocalizedCountdown> timer_{countdownAnimation_, "timer"};
    Part<ButtonElement> watchButton_{*this, "watchButton"}, cancelButton_{*this, "cancel"};
    Part<AutoPlayTweenElement> rotate_{*this, "rotateBg", "rotate", true};
    Part<BlingTweenElement> bling_{*this, "bling"};
    Ref<Registration> burstReg_, gainChangeReg_, mapChangeReg_;
};

}  // namespace Kelmar::inline Hoardkeep
