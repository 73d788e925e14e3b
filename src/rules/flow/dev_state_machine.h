#pragma once

#include "core/process_wide.h"
#include "host/state/game_state_machine.h"
#include "rules/flow/hoardkeep_state.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;
using TorqStage::StateParam;

// The game's flow from state to state.
class DevStateMachine final : public Object {
public:
    using StateEvent = Event<HoardkeepState, HoardkeepState>;  // from, to
    using State = TorqStage::GameFlowState<HoardkeepState>;

    static const Ref<DevStateMachine>& instance() { return singleton<DevStateMachine>(); }
    void init();  // empty; boot registers the states
    void registerState(const Ref<State>& state) { machine_->registerState(state, "default"); }
    // Whether the game has that screen or step.
    bool hasState(HoardkeepState state) const {
        Ref<State> found;
        return machine_ && machine_->getStateAs(state, found);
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

}  // namespace Kelmar::inline Hoardkeep
