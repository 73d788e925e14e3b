#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "rules/money/currency.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// A dark screen for a device that lies around: what the player owns, what comes in, and a slider to wake the game up.
class PowerSavingUIPanel final : public UIPanel<PowerSavingUIPanel> {
public:
    PowerSavingUIPanel();

private:
    void setCurrency(const std::string& mapID);
    void checkSlider(float value);

    Part<SliderElement> slider_{*this, "Slider"};
    Part<StateControl<CurrencyType>> state_{*this, "", CurrencyType::Soft0};
    Property<std::string> currentCash_{*this, "currentCash"}, rate_{*this, "rate"};
    bool sliding_ = false;
    RegistrationGroup currencyRegs_;
    Ref<Registration> mapIDReg_, sliderReg_;
};

// Nothing moves here, and automatic saves stay on the device until the player is back.
class PowerSavingState final
    : public ScreenState<PowerSavingState, PowerSavingUIPanel, HoardkeepState::UI_PowerSaving> {
public:
    void physicalBackButton() override { goToStateIfCurrentState(HoardkeepState::Battle); }
    void onExit(HoardkeepState nextState) override;

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
