#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/callback.h"
#include "core/date_time.h"
#include "core/vectors.h"

namespace engine {

using namespace TorqEngine;

// How a run is started. `parse` reads the command line; whatever it doesn't know is an error.
struct Options {
    bool help = false;  // print `usage` and end
    bool headless = false;
    bool check = false;             // look through all content and end
    int frames = -1;                // then quit
    float frameLength = 1.0f / 60;  // headless
    std::optional<std::uint64_t> seed;
    std::optional<DateTime> clock;
    std::string content;  // beside the program unless given
    std::string data;     // headless: a new temporary folder unless given
    std::string script;
    std::string scene;
    std::string language;
    Vector2 window{540, 960};
    bool offline = false;
    std::map<std::string, std::string> settings;

    static Options parse(const std::vector<std::string>& arguments);
    static Vector2 parseSize(const std::string& text);  // "540x960"
    static const char* const usage;
};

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
