#include "engine/preferences.h"

#include <map>

#include "core/json.h"
#include "core/process_wide.h"
#include "engine/files.h"
#include "engine/log.h"

namespace engine {
namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

struct State {
    Texts preferences, settings;
    bool changed = false;  // preferences, since they were last written
};
ProcessWide<State> state;

std::string preferencesFile() { return Paths::data() + "/preferences.json"; }

std::string textOr(const Texts& texts, std::string_view key, std::string_view fallback) {
    const auto at = texts.find(key);
    return at == texts.end() ? std::string(fallback) : at->second;
}

// Adds the texts of a file to those there are. False when the file cannot be read.
bool readInto(Texts& texts, const std::string& file) {
    if (!Files::exists(file)) return true;
    try {
        Texts read;
        readJson(read, Files::read(file), {});
        for (auto& [key, value] : read) texts.insert_or_assign(key, std::move(value));
        return true;
    } catch (const std::exception&) {
        Log::error(file + ": " + Exception::current().message());
        return false;
    }
}

}  // namespace

bool Preferences::has(std::string_view key) { return state->preferences.contains(key); }
std::string Preferences::get(std::string_view key, std::string_view fallback) {
    return textOr(state->preferences, key, fallback);
}

void Preferences::set(std::string_view key, std::string_view value) {
    const auto [at, added] = state->preferences.try_emplace(std::string(key), value);
    state->changed |= added || at->second != value;
    at->second = value;
}

void Preferences::remove(std::string_view key) {
    const auto at = state->preferences.find(key);
    if (at == state->preferences.end()) return;
    state->preferences.erase(at);
    state->changed = true;
}

void Preferences::save() {
    state->changed = false;
    Files::writeEventually(preferencesFile(), writeJson(state->preferences, {}), true);
}

void Preferences::load() {
    if (!readInto(state->preferences, preferencesFile()))  // set aside, not overwritten
        guarded(nullptr, [] { Files::replace(preferencesFile(), preferencesFile() + ".broken"); });
}

void Preferences::writeChanges() {
    if (std::exchange(state->changed, false))
        Files::writeEventually(preferencesFile(), writeJson(state->preferences, {}), false);
}

std::string Settings::get(std::string_view key, std::string_view fallback) {
    return textOr(state->settings, key, fallback);
}
void Settings::set(std::string_view key, std::string_view value) {
    state->settings.insert_or_assign(std::string(key), value);
}

void Settings::load() {
    readInto(state->settings, Paths::content() + "/settings.json");
    readInto(state->settings, Paths::data() + "/settings.json");
}

}  // namespace engine
