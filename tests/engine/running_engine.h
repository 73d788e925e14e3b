#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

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
    ~RunningEngine() override {
        engine::Engine::reset();
        if (!folder_.empty()) std::filesystem::remove_all(folder_);
    }

    // Starts anew as players do, with a screen and a loudspeaker that only pretend.
    void startInAWindow() {
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        engine::Options options;
        options.data = ownFolder();
        engine::Engine::start(options);
    }

    // A place for saves, which goes with the test.
    const std::string& ownFolder() { return folder_ = testing::TempDir() + "engine-" + std::to_string(getpid()); }

    static void steps(int count, float delta = 0.1f) {
        for (int i = 0; i < count; ++i) engine::Engine::step(delta);
    }

private:
    std::string folder_;
};
