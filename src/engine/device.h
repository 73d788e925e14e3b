#pragma once

#include <string>
#include <vector>

#include "core/vectors.h"

namespace engine {

using namespace TorqEngine;

// The machine that the game runs on. Tests may set every value.
struct Device {
    std::string model;
    std::string id;  // random, kept in the player's folder
    std::string system;
    std::string language;  // "en", "zh-Hant"
    bool mobile = false;
    Area safeArea;   // in pixels, free of notches and round corners
    Vector2 screen;  // in pixels
    std::string appId;
    std::string appVersion;  // three numbers
    bool keepAwake = false;

    static Device& current();

    // Headless runs only record what would have been opened or shared.
    static void openUrl(const std::string& url);
    static void share(const std::string& text);
    static const std::vector<std::string>& opened();
    static const std::vector<std::string>& shared();

private:
    friend class Engine;
    static void identify(bool headless, const std::string& language);
    static void fitScreen(Vector2 pixels);
};

}  // namespace engine
