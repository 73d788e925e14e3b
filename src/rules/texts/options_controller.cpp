/*
 * Keeps the options as text in a map that is filled from the device's preferences at construction.
 * A callback registered after that writes each later change back to the device. The typed getters
 * parse the text in the map anew on every call, so they follow setPreference without a cache of
 * their own.
 */
#include "rules/texts/options_controller.h"

#include <cmath>

#include "core/parse.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/preferences.h"
#include "observable/bulk_change_extension.h"
#include "rules/texts/language.h"

namespace Kelmar::inline Hoardkeep {
namespace {

std::optional<bool> flagOf(const std::string& text) {
    if (sameIgnoringCase(trimmed(text), "True")) return true;
    if (sameIgnoringCase(trimmed(text), "False")) return false;
    return {};
}

// Whether a saved option is of the kind of its default. Files get edited by hand.
bool fits(const std::string& saved, const std::string& value) {
    // Asks whether the default is a flag at all, so a default of "False" enters here too. A saved
    // "1" is then refused.
    if (flagOf(value)) return flagOf(saved).has_value();
    const auto number = parseFloat(saved);
    // The bound is 2 to the power of 31, the first number too large for an int, so what fits here
    // also passes getPreferenceInt. NaN fails the comparison.
    return number && std::abs(*number) < 2147483648.0f;
}

}  // namespace

OptionsController::OptionsController() {
    const auto language = static_cast<int>(LocalizationHelper::fromCode(engine::Device::current().language));
    const std::pair<const char*, std::string> defaults[] = {{OPTION_LANGUAGE, toText(language)},
                                                            {OPTION_MUSIC_VOLUME, "1"},
                                                            {OPTION_SOUND_VOLUME, "1"},
                                                            {OPTION_BGM, "1"},
                                                            {OPTION_POWERSAVE, "10"},
                                                            {OPTION_SCIENTIFIC_NUMBER, "False"},
                                                            {OPTION_NOTIFICATION, "True"},
                                                            {OPTION_ROUNDUP_LEVELING, "False"}};
    for (const auto& [key, value] : defaults) {
        const std::string saved = engine::Preferences::get(key, value);
        // A saved text of the wrong kind gives way to the default: "True" as a volume becomes "1".
        preferences_->upsert(key, fits(saved, value) ? saved : value);
    }
    const auto changed = [this](const std::string& key, const std::string& value, const std::string&) {
        onPreferenceChanged(key, value);
    };
    reg_ = BulkChangeExtension::registerNewValue<std::string, std::string>(*preferences_, changed);
}

float OptionsController::getPreferenceFloat(const std::string& key) const {
    const std::string text = preferences_->getOrElse(key, "");
    if (const auto number = parseFloat(text)) return *number;
    engine::Log::exception(FormatError("The preference " + key + " is no number: \"" + text + "\""));
    return 0;
}

int OptionsController::getPreferenceInt(const std::string& key) const {
    // In the default rounding mode 2.5 gives 2 and 3.5 gives 4. Text that is no number has already
    // become 0.
    const double rounded = std::nearbyint(getPreferenceFloat(key));
    // Checked before the cast, as casting a double that an int cannot hold is undefined behaviour.
    if (std::abs(rounded) > 2147483647.0) throw ArgumentError("The preference " + key + " is too large");
    return static_cast<int>(rounded);
}

bool OptionsController::getPreferenceBool(const std::string& key) const {
    const std::string text = preferences_->getOrElse(key, "");
    if (const auto flag = flagOf(text)) return *flag;
    throw FormatError("The preference " + key + " is neither True nor False: \"" + text + "\"");
}

std::string OptionsController::getLocalPreference(const std::string& key, const std::string& defaultValue) {
    return engine::Preferences::get(key, defaultValue);
}

// This goes past the map: neither its followers nor the typed getters notice what is written here,
// even under the key of an option.
void OptionsController::setLocalPreference(const std::string& key, const std::string& value) {
    engine::Preferences::set(key, value);
}

void OptionsController::onPreferenceChanged(const std::string& key, const std::string& value) {
    // An empty value stays in the map alone, and this call leaves the stored one as it was.
    if (!value.empty()) engine::Preferences::set(key, value);
}

}  // namespace Kelmar::inline Hoardkeep
