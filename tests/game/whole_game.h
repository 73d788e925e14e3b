#pragma once

#include "engine/engine.h"
#include "game/features.h"
#include "rules/flow/dev_state_machine.h"

// The game as players have it, but without a window and without the guide through the first steps.
struct WholeGame {
    static engine::Options options() {
        Kelmar::Features::instance();
        engine::Options options;
        options.headless = true;
        options.scene = "main";
        options.settings["tutorial"] = "off";
        return options;
    }
    // Up to the tower. False when the game doesn't get there.
    static bool start(const engine::Options& options) {
        engine::Engine::start(options);
        return engine::Engine::runUntil(
            [] { return Kelmar::DevStateMachine::instance()->currentState() == Kelmar::HoardkeepState::Battle; });
    }
};
