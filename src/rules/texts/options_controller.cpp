#include "rules/texts/options_controller.h"

#include <cmath>

#include "core/parse.h"
#include "core/process_wide.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/preferences.h"
#include "observable/bulk_change_extension.h"
#include "rules/texts/language.h"

namespace Kelmar::inline Hoardkeep {

namespace {

bool isSwitch(const std::string& text) {
    return sameIgnoringCase(trimmed(text), "True") || sameIgnoringCase(trimmed(text), "False");
}

}  // namespace

const Ref<OptionsController>& OptionsController::instance() { return singleton<OptionsController>(); }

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
        const std::string stored = engine::Preferences::get(key, value);
        // A switch that is neither on nor off would stop every screen that shows it.
        const bool readable = parseFloat(value) ? parseFloat(stored).has_value() : isSwitch(stored);
        if (!readable) engine::Log::error(std::string("The preference ") + key + " can't be read: \"" + stored + "\"");
        preferences_->upsert(key, readable ? stored : value);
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
    const double rounded = std::nearbyint(getPreferenceFloat(key));
    if (std::abs(rounded) > 2147483647.0) throw ArgumentError("The preference " + key + " is too large");
    return static_cast<int>(rounded);
}

bool OptionsController::getPreferenceBool(const std::string& key) const {
    const std::string text = preferences_->getOrElse(key, "");
    if (sameIgnoringCase(trimmed(text), "True")) return true;
    if (sameIgnoringCase(trimmed(text), "False")) return false;
    throw FormatError("The preference " + key + " is neither True nor False: \"" + text + "\"");
}

std::string OptionsController::getLocalPreference(const std::string& key, const std::string& defaultValue) {
    return engine::Preferences::get(key, defaultValue);
}

void OptionsController::setLocalPreference(const std::string& key, const std::string& value) {
    engine::Preferences::set(key, value);
}

void OptionsController::onPreferenceChanged(const std::string& key, const std::string& value) {
    if (!value.empty()) engine::Preferences::set(key, value);
}

}  // namespace Kelmar::inline Hoardkeep
