#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/shell/model_binders.h"
#include "rules/money/big_int_float.h"

namespace Kelmar::inline Hoardkeep {

// What the eggs of one floor hold and how fast they come, as it was when the panel opened.
class FarmDetailUIPanel final : public AnimatedPanel<FarmDetailUIPanel> {
public:
    FarmDetailUIPanel();
    using AnimatedUIPanelElement::showPanel;
    void showPanel(int floor, const std::string& eggSkin);
    void hidePanel() override;

private:
    void updateFloorStatus(int floor, const std::string& eggSkin);

    Property<std::string> health_{*this, "health"}, reward_{*this, "reward"}, respawnTime_{*this, "respawnTime"},
        multiplier_{*this, "multiplier"};
    Property<int> eggCount_{*this, "eggCount"};
    Part<UIElement> worker_{*this, "worker"};  // hides the multiplier where nobody works
    Part<ButtonElement> okButton_{*this, "okButton"};
    Part<UISpineModelElement> spine_{*this, "spine"};
};

class FarmDetailState final : public SheetState<FarmDetailState, FarmDetailUIPanel, HoardkeepState::UI_FarmDetail> {
public:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
    void physicalBackButton() override { goToStateIfCurrentState(HoardkeepState::Battle); }
};

}  // namespace Kelmar::inline Hoardkeep
