#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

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

}  // namespace engine
