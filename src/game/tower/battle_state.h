#pragma once

#include "game/flow/ui_panel_game_state.h"

namespace Kelmar::inline Hoardkeep {

// The tower on the screen. Its buttons lead from here to the screens that they belong to.
class BattleState final : public UIPanelGameState<BattleState> {
public:
    void onClickTower(int floor);
    void onClickTowerUpgrade(int floor);
    void onClickFloorDetail(int floor, const std::string& eggSkin);
    void onClickBankManager();
    void onClickBankUpgrade();
    void onClickElevatorManager();
    void onClickElevatorUpgrade();
    void onClickBoosts();

private:
    HoardkeepState gameState() const override { return HoardkeepState::Battle; }
    MenuUIType showMenuUI() const override;
    TorqStage::UI::UIPanelElement* myPanel() const override { return nullptr; }
    bool enableMainCamera() const override { return true; }
    bool allowTutorial() const override { return true; }
};

}  // namespace Kelmar::inline Hoardkeep
