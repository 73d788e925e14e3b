/*
 * Gives the tests of goals a game that is already in the Battle state, ways to leave it and come
 * back, and a short form of asking why a claim was refused.
 */
#pragma once

#include "rules/flow/dev_state_machine.h"
#include "rules/goals/progress.h"
#include "tests/rules/items/owned_things.h"

namespace Kelmar {

// A new player in the small game, who plays or is about to.
class Goals : public OwnedThings {
protected:
    Goals() {
        // Both states have to be registered before play goes to one of them.
        DevStateMachine::instance()->registerState(make<State>(HoardkeepState::ResetUser));
        DevStateMachine::instance()->registerState(make<State>(HoardkeepState::Battle));
        play();
    }
    static void play() { DevStateMachine::instance()->goToState(HoardkeepState::Battle); }
    static void loadAnother() { DevStateMachine::instance()->goToState(HoardkeepState::ResetUser); }
    BigInt gems() const { return balance(CurrencyType::HardCurrency); }

private:
    struct State final : TorqStage::GameFlowState<HoardkeepState> {
        explicit State(HoardkeepState state) : state(state) {}
        HoardkeepState gameState() const override { return state; }
        void onEnter(const Param&, HoardkeepState) override {}
        void onExit(HoardkeepState) override {}
        HoardkeepState state;
    };
};

// Also empty for an exception of another kind, so an empty text alone doesn't prove success.
template <class T>
std::string refusal(const Validation<T>& done) {
    const auto* error = done.exception().template as<LocalizedException>();
    return error ? error->localizationKey.key : "";
}

}  // namespace Kelmar
