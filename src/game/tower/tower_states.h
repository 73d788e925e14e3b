#pragma once

#include "futures/future_with_progress.h"
#include "game/flow/ui_panel_game_state.h"

namespace Kelmar::inline Hoardkeep {

// Which world the tower is to show. Without it, the one where the player was.
struct BattleInitializationStateParam final : TorqStage::StateParamOf<BattleInitializationStateParam> {
    explicit BattleInitializationStateParam(std::string mapID) : mapID(std::move(mapID)) {}
    std::string mapID;
};
struct BattleCleanUpStateParam final : TorqStage::StateParamOf<BattleCleanUpStateParam> {
    explicit BattleCleanUpStateParam(std::string nextMapID) : nextMapID(std::move(nextMapID)) {}
    std::string nextMapID;
};

// Loads what a world needs, builds its tower and goes there. What a former world has loaded stays and is used again.
class BattleInitializationState final : public SingletonGameFlowState<BattleInitializationState> {
    HoardkeepState gameState() const override { return HoardkeepState::BattleInitialization; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;

    void load(const std::string& mapID);
    Ref<FutureWithProgress<bool>> loadTemplates(const std::string& mapID);
    void onGameAssetsLoaded(const std::string& mapID);
};

// Takes the tower down and goes on to the next world.
class BattleCleanUpState final : public UIPanelGameState<BattleCleanUpState> {
    HoardkeepState gameState() const override { return HoardkeepState::BattleCleanUp; }
    MenuUIType showMenuUI() const override { return MenuUIType::None; }
    TorqStage::UI::UIPanelElement* myPanel() const override { return nullptr; }
    bool enableMainCamera() const override { return true; }
    bool allowTutorial() const override { return true; }
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

// Drops the running game and begins again from what was saved.
class ResetUserState final : public SingletonGameFlowState<ResetUserState> {
    HoardkeepState gameState() const override { return HoardkeepState::ResetUser; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;
    void clearGame();

    Promise<bool> loaded_;
    bool cleared_ = false;
};

}  // namespace Kelmar::inline Hoardkeep
