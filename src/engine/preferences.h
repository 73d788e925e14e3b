#pragma once

#include <string>
#include <string_view>

namespace engine {

// The player's choices on this device: texts by name, in one JSON file. What has changed is written at the end of the
// frame, so that a kill loses nothing.
class Preferences {
public:
    static bool has(std::string_view key);
    static std::string get(std::string_view key, std::string_view fallback = {});
    static void set(std::string_view key, std::string_view value);
    static void remove(std::string_view key);
    // Returns when everything is on the disk.
    static void save();

private:
    friend class Engine;
    static void load();
    static void writeChanges();
};

// What the people who run the game can set without building it: shipped values, overridden by the player's
// `settings.json`, then by `--set key=value`. Keys and tokens live here and are never logged.
class Settings {
public:
    static std::string get(std::string_view key, std::string_view fallback = {});
    static void set(std::string_view key, std::string_view value);  // for this run only

private:
    friend class Engine;
    static void load();
};

}  // namespace engine
