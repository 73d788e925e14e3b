#pragma once

#include "engine/engine.h"
#include "engine/scene.h"

// A headless engine for the length of one benchmark.
struct RunningEngine {
    RunningEngine() {
        engine::Options options;
        options.headless = true;
        engine::Engine::start(options);
    }
    ~RunningEngine() { engine::Engine::reset(); }
};
