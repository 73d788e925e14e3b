#pragma once

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/scene.h"

// A headless engine without a scene, fresh for every test.
class RunningEngine : public testing::Test {
protected:
    RunningEngine() {
        engine::Options options;
        options.headless = true;
        engine::Engine::start(options);
    }
    ~RunningEngine() override { engine::Engine::reset(); }

    static void steps(int count, float delta = 0.1f) {
        for (int i = 0; i < count; ++i) engine::Engine::step(delta);
    }
};
