#pragma once

#include "futures/future.h"
#include "rules/flow/dev_state_machine.h"

// The way from a game that can show its screens to the player's own tower.
namespace Kelmar::inline Hoardkeep {

// Gives the player's progress back, loads the scene of the tower and asks for the time. Whatever of the outside world
// doesn't answer, the game goes on.
class InitializationState final : public SingletonGameFlowState<InitializationState> {
    HoardkeepState gameState() const override { return HoardkeepState::Initialization; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;

    void startServices();
    static void refuse();
    void rescue();
    void loadTower();
    static Ref<Future<bool>> login();
    void proceedToGame();
};

}  // namespace Kelmar::inline Hoardkeep
