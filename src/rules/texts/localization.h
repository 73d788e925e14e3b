#pragma once

#include "core/process_wide.h"
#include "events/smart_event.h"
#include "host/tables/config_info.h"
#include "rules/texts/language.h"

namespace Kelmar::inline Localization {

using namespace TorqEngine;

// A text of the game in every language. "\n" in a cell is a line break.
struct LocalizationInfo {
    std::string key;
    std::string English, ChineseTraditional, ChineseSimplified, Japanese, Korean, Italian, German, French, Portuguese,
        Spanish, Arabic, Thai, Malay, Russian, Indonesian;
};
BOOST_DESCRIBE_STRUCT(LocalizationInfo, (),
                      (key, English, ChineseTraditional, ChineseSimplified, Japanese, Korean, Italian, German, French,
                       Portuguese, Spanish, Arabic, Thai, Malay, Russian, Indonesian))

// All texts, and the language in which they are shown.
class LocalizationInfoManager final
    : public ExcelConfigInfoManager<std::string, Ref<const LocalizationInfo>, LocalizationInfoManager> {
public:
    static constexpr CustomSystemLanguage DEFAULT_LANGUAGE = CustomSystemLanguage::English;

    LocalizationInfoManager();

    // A text that is missing shows as an error with its key.
    std::string getString(const std::string& key) const;
    std::string getTimerFormatString(const std::string& key) const { return getString("TimerFormat_" + key); }
    std::string secondsUnit() const;  // as it stands behind a rate: "s"
    // The two largest units of the time that is left.
    std::string localizedTimerFormatter(TimeSpan time) const;
    // The same behind an inline sprite.
    Function<TimeSpan, std::string> getLocalizedTimerSpriteDisplay(const std::string& spriteName) const;

    static const std::vector<CustomSystemLanguage>& supportedLanguage();  // in the order of the language list
    static bool isSupported(CustomSystemLanguage language);
    static CustomSystemLanguage systemLanguage();
    static void setLanguage(CustomSystemLanguage language, bool savePref);
    // The one that this run was started with, or the one that the player chose.
    static CustomSystemLanguage languageAtStart();

private:
    void onLoadComplete() override;
};

// Tells every localised text to read itself again.
class LocalizationController final : public Object {
public:
    static const Ref<LocalizationController>& instance() { return singleton<LocalizationController>(); }
    void localizeText() { OnLanguageChanged.fire(); }
    SmartEvent<> OnLanguageChanged{this};
};

}  // namespace Kelmar::inline Localization
