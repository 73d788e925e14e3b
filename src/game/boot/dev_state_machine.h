#pragma once

#include "game/boot/hoardkeep_state.h"
#include "game/economy/tower_service.h"
#include "game/shell/shell_service.h"
#include "host/state/game_state_machine.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;
using TorqStage::StateParam;

// The game's flow from state to state.
class DevStateMachine final : public Object {
public:
    using StateEvent = Event<HoardkeepState, HoardkeepState>;  // from, to

    static const Ref<DevStateMachine>& instance();
    void init();
    void registerState(const Ref<TorqStage::GameFlowState<HoardkeepState>>& state) {
        machine_->registerState(state, "default");
    }
    void start() { goToState(HoardkeepState::Bootstrapping); }

    void goToState(HoardkeepState state, const Ref<StateParam>& param = {}) { machine_->changeState(state, param); }
    void goToStateIfNotCurrentState(HoardkeepState state, const Ref<StateParam>& param = {}) {
        if (state != currentState()) goToState(state, param);
    }
    HoardkeepState currentState() const {
        return isInit() ? machine_->currentGameState()->gameState() : HoardkeepState::None;
    }
    bool isInit() const { return machine_ && machine_->currentGameState(); }
    // Closes the popup on top, or is the current state's to answer.
    void backButton();

    StateEvent& onChangedStateFromTo() { return machine_->onChangedStateFromTo(); }
    StateEvent& onBeforeChangeStateFromTo() { return machine_->onBeforeChangeStateFromTo(); }

private:
    Ref<TorqStage::GameStateMachine<HoardkeepState>> machine_;
};

// A state that is reached through its class. A is the class itself.
template <class A>
class SingletonGameFlowState : public TorqStage::GameFlowState<HoardkeepState> {
public:
    static const Ref<A>& instance() { return singleton<A>(); }
    void onExit(HoardkeepState) override {}
};

// A screen. On entry it brings its panel, the bars around it and the tower's camera into order.
template <class A>
class UIPanelGameState : public SingletonGameFlowState<A> {
public:
    virtual MenuUIType showMenuUI() const = 0;
    virtual TorqStage::UI::UIPanelElement* myPanel() const = 0;
    virtual bool enableMainCamera() const = 0;
    virtual bool allowTutorial() const = 0;
    virtual void showPanel(const Ref<StateParam>&, HoardkeepState /*prevState*/) {
        if (auto* panel = myPanel()) panel->showPanel();
    }

    void onEnter(const Ref<StateParam>& param, HoardkeepState prevState) override {
        auto& shell = TorqStage::Service<IShellService>::get();
        if (!allowTutorial() && shell.tutorialActive()) return this->goToState(prevState);
        shell.showMenu(showMenuUI());
        TorqStage::Service<ITowerService>::get().SetMainCamera(enableMainCamera());
        showPanel(param, prevState);
    }
    void onExit(HoardkeepState) override {
        if (auto* panel = myPanel()) panel->hidePanel();
    }
};

}  // namespace Kelmar::inline Hoardkeep
