#include "engine/device.h"

#include <SDL_clipboard.h>
#include <SDL_locale.h>
#include <SDL_misc.h>
#include <sys/utsname.h>

#include <random>

#include "core/process_wide.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/preferences.h"

namespace engine {
namespace {

struct State {
    Device device;
    bool headless = true;
    std::vector<std::string> opened, shared;
};

ProcessWide<State> state;

std::string systemLanguage() {
    std::string language = "en";
    if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
        if (locales[0].language) {
            language = locales[0].language;
            const std::string country = locales[0].country ? locales[0].country : "";
            if (language == "zh") language += country == "TW" || country == "HK" || country == "MO" ? "-Hant" : "-Hans";
        }
        SDL_free(locales);
    }
    return language;
}

// Not from the run's seed: two players must never share it.
std::string idOfThisDevice() {
    if (std::string chosen = Settings::get("device.id"); !chosen.empty()) return chosen;
    const std::string file = Paths::data() + "/device-id";
    if (std::string known = Files::exists(file) ? Files::read(file) : ""; !known.empty()) return known;
    std::random_device source;
    std::string id;
    for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[source() & 15];
    Files::writeEventually(file, id, true);
    return id;
}

}  // namespace

Device& Device::current() { return state->device; }

void Device::openUrl(const std::string& url) {
    state->opened.push_back(url);
    if (!state->headless && SDL_OpenURL(url.c_str()) != 0) Log::warning("The address cannot be opened");
}

void Device::share(const std::string& text) {
    state->shared.push_back(text);
    if (!state->headless) SDL_SetClipboardText(text.c_str());
}

const std::vector<std::string>& Device::opened() { return state->opened; }
const std::vector<std::string>& Device::shared() { return state->shared; }

void Device::fitScreen(Vector2 pixels) {
    state->device.screen = pixels;
    state->device.safeArea = {0, 0, pixels.x, pixels.y};  // no desktop has a notch
}

void Device::identify(bool headless, const std::string& language) {
    state->headless = headless;
    Device& device = state->device;
    utsname system{};
    uname(&system);
    device.model = system.machine;
    device.system = std::string(system.sysname) + " " + system.release;
    device.language = !language.empty() ? language : headless ? "en" : systemLanguage();
    guarded(nullptr, [&] { device.id = idOfThisDevice(); });
    device.appId = Settings::get("app.id", "game.hoardkeep");
    device.appVersion = Settings::get("app.version", "1.0.0");
}

}  // namespace engine
