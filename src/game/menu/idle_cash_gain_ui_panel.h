#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/shell/decorations.h"
#include "rules/money/currency.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

// Welcomes the player back with what the world on screen has earned meanwhile, and doubles it for an advertisement.
class IdleCashGainUIPanel final : public AnimatedPanel<IdleCashGainUIPanel> {
public:
    enum class UIState { Double, Normal };
    BOOST_DESCRIBE_NESTED_ENUM(UIState, Double, Normal)

    IdleCashGainUIPanel();
    // Goes on to the tower at once when nothing has been earned.
    void showPanel() override;

private:
    void setWatchAdButton(bool loaded);
    void onClickCollect();
    void onClickDoubleReward();

    Part<StateControl<UIState>> uiState_{*this, "state", UIState::Normal};
    Property<std::string> duration_{uiState_, "duration"}, amount_{uiState_, "amount"},
        newAmount_{uiState_, "newAmount"};
    Part<StateControl<CurrencyType>> currencyType_{*this, ""};
    Part<ButtonElement> collectButton_{*this, "collectButton"};
    Part<ActiveButton> watchAdButton_{*this, "watchAdButton"};
    Part<AutoPlayTweenElement> glowTween_{*this, "glow", "shine", true},
        loadingTween_{watchAdButton_, "loadingIcon", "loading", true};
};

class IdleCashGainState final
    : public ScreenState<IdleCashGainState, IdleCashGainUIPanel, HoardkeepState::UI_IdleCashGain> {
public:
    void physicalBackButton() override {}  // the money is taken first

private:
    bool enableMainCamera() const override { return true; }
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;
};

}  // namespace Kelmar::inline Hoardkeep
