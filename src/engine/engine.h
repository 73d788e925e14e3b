#pragma once

#include <functional>

#include "core/callback.h"
#include "core/date_time.h"
#include "engine/options.h"

namespace engine {

using namespace TorqEngine;

// The frame loop. `run` plays until somebody quits; tests take single steps.
class Engine {
public:
    static void start(const Options& options);
    // One whole frame of that length; never taken for sleep.
    static void step(float delta = 1.0f / 60);
    // Frames until `done` or until so many seconds of game time have passed. Tells whether it was done.
    static bool runUntil(const std::function<bool()>& done, float seconds = 30);
    // Until the player or `quit` ends it; gives the exit code.
    static int run();

    static bool isPlaying();  // from start until quitting begins; false in tools
    // Another game runs over the player's folder, so this one only says so. It writes to a folder that goes with it.
    static bool isSecond();
    static const Options& options();
    static void quit(int code = 0);  // once the frame is over

    static void resize(Vector2 window);

    // The way back from other threads: runs in the next frame, in order, with no lock held. What a task posts runs
    // in the same frame. Behind a task that throws, the others wait for the next frame.
    static void post(Procedure<> task);

    // As if the game had been minimised for so long.
    static void away(TimeSpan time);

    // Throws the state of all services away, for the next test.
    static void reset();

private:
    static void frame(float delta);
    static void followWindow();
    static void fitWindow();
    static void end();
};

// While one lives, the next frame of a headless run waits (10 s at most), so that work on other threads takes no time.
class Background {
public:
    Background();
    ~Background();
    Background(const Background&) = delete;
    Background& operator=(const Background&) = delete;
};

}  // namespace engine
