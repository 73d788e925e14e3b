/*
 * Looks up the game's texts in the present language and formats time spans with them. One table
 * ties each supported language to its column in a text row, and both the lookup and the check for
 * support go through it. The language itself is a single value for the whole process, set once the
 * rows are loaded and changed later by setLanguage.
 */
#include "rules/texts/localization.h"

#include "core/format_text.h"
#include "core/localized_exception.h"
#include "core/parse.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "rules/texts/arabic_text.h"
#include "rules/texts/options_controller.h"

namespace Kelmar::inline Localization {
namespace {

struct Column {
    CustomSystemLanguage language;
    std::string LocalizationInfo::*text;
};
// Adding a language here makes it supported, and it then appears in supportedLanguage() in this
// order.
constexpr Column columns[] = {
    {CustomSystemLanguage::English, &LocalizationInfo::English},
    {CustomSystemLanguage::ChineseTraditional, &LocalizationInfo::ChineseTraditional},
    {CustomSystemLanguage::ChineseSimplified, &LocalizationInfo::ChineseSimplified},
    {CustomSystemLanguage::Japanese, &LocalizationInfo::Japanese},
    {CustomSystemLanguage::Korean, &LocalizationInfo::Korean},
    {CustomSystemLanguage::Italian, &LocalizationInfo::Italian},
    {CustomSystemLanguage::German, &LocalizationInfo::German},
    {CustomSystemLanguage::French, &LocalizationInfo::French},
    {CustomSystemLanguage::Portuguese, &LocalizationInfo::Portuguese},
    {CustomSystemLanguage::Spanish, &LocalizationInfo::Spanish},
    {CustomSystemLanguage::Arabic, &LocalizationInfo::Arabic},
    {CustomSystemLanguage::Thai, &LocalizationInfo::Thai},
    {CustomSystemLanguage::Malay, &LocalizationInfo::Malay},
    {CustomSystemLanguage::Russian, &LocalizationInfo::Russian},
    {CustomSystemLanguage::Indonesian, &LocalizationInfo::Indonesian},
};

ProcessWide<CustomSystemLanguage> language_;

// Returns null for a language without texts, which callers use as the test for support.
const Column* columnOf(CustomSystemLanguage language) {
    const auto at = std::find_if(std::begin(columns), std::end(columns),
                                 [language](const Column& column) { return column.language == language; });
    return at == std::end(columns) ? nullptr : at;
}

// The search goes on behind the inserted text, so a replacement is not replaced again. from must
// not be empty, or the loop would not end.
void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (std::size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

// The format's key and its numbers.
struct TimerParts {
    const char* format;
    std::vector<Value> numbers;
};
// Keeps the largest unit that is not zero and the one below it. With days() 1 and hours() 3 the
// result is "DdHh" with 1 and 3, and the minutes are dropped. A zero span gives "Ss" with 0.
TimerParts timerParts(TimeSpan time) {
    if (time.days() >= 1) return {"DdHh", {time.days(), time.hours()}};
    if (time.hours() >= 1) return {"HhMm", {time.hours(), time.minutes()}};
    if (time.minutes() >= 1) return {"MmSs", {time.minutes(), time.seconds()}};
    return {"Ss", {time.seconds()}};
}

}  // namespace

LocalizationInfoManager::LocalizationInfoManager() : ExcelConfigInfoManager(&LocalizationInfo::key) {}

// Does not throw for a missing key or column: it logs the failure and returns "ERROR: " with the
// key, which then shows up in place of the text.
std::string LocalizationInfoManager::getString(const std::string& key) const {
    Ref<const LocalizationInfo> row;
    if (!tryGetValue(key, row)) {
        engine::Log::error("Localization Key not found: " + key + " in " + toText(systemLanguage()));
        return "ERROR: " + key;
    }
    const Column* column = columnOf(systemLanguage());
    if (!column) {
        engine::Log::error("Localization Language not supported: " + toText(systemLanguage()));
        return "ERROR: " + key;
    }
    std::string text = (*row).*column->text;
    // Table texts hold a line end as a backslash and an n. It must become a real one before
    // shaping, which orders each line for itself.
    replaceAll(text, "\\n", "\n");
    // Arabic keeps its vowel signs and its 0 to 9 here, unlike the defaults of shapeArabic.
    return column->language == CustomSystemLanguage::Arabic ? shapeArabic(text, true, false) : text;
}

// Fills the seconds format with an empty value and trims the rest, so the unit needs no text of
// its own.
std::string LocalizationInfoManager::secondsUnit() const {
    return std::string(trimmed(formatText(getTimerFormatString("Ss"), "")));
}

std::string LocalizationInfoManager::localizedTimerFormatter(TimeSpan time) const {
    const auto [format, numbers] = timerParts(time);
    return formatText(getTimerFormatString(format), std::span<const Value>(numbers));
}

Function<TimeSpan, std::string> LocalizationInfoManager::getLocalizedTimerSpriteDisplay(
    const std::string& spriteName) const {
    // spriteName is copied, but the manager is held by pointer and must outlive the function. The
    // time is formatted anew at each call.
    return [this, spriteName](TimeSpan time) {
        return "<sprite name=" + spriteName + "> " + localizedTimerFormatter(time);
    };
}

const std::vector<CustomSystemLanguage>& LocalizationInfoManager::supportedLanguage() {
    // Built at the first call and kept, so the returned reference stays valid.
    static const std::vector<CustomSystemLanguage> languages = [] {
        std::vector<CustomSystemLanguage> all;
        for (const Column& column : columns) all.push_back(column.language);
        return all;
    }();
    return languages;
}

bool LocalizationInfoManager::isSupported(CustomSystemLanguage language) { return columnOf(language); }
CustomSystemLanguage LocalizationInfoManager::systemLanguage() { return *language_; }

void LocalizationInfoManager::setLanguage(CustomSystemLanguage language, bool savePref) {
    engine::Log::info("setLanguage: " + toText(language));
    *language_ = isSupported(language) ? language : DEFAULT_LANGUAGE;
    // Stores the language asked for, even where the default is used instead. onLoadComplete checks
    // it again after reading it back.
    if (savePref)
        OptionsController::instance()->setPreference(OptionsController::OPTION_LANGUAGE, static_cast<int>(language));
    engine::Log::info("Localization Change Language: " + toText(language));
    // Comes after language_ is set, so that texts fetched from here on are in the new language.
    LocalizationController::instance()->localizeText();
}

// A language given in the engine options goes before the stored one and is not saved by this.
CustomSystemLanguage LocalizationInfoManager::languageAtStart() {
    const std::string& wanted = engine::Engine::options().language;
    if (!wanted.empty()) return LocalizationHelper::fromCode(wanted);
    return static_cast<CustomSystemLanguage>(
        OptionsController::instance()->getPreferenceInt(OptionsController::OPTION_LANGUAGE));
}

void LocalizationInfoManager::onLoadComplete() {
    // From here on a LocalizationKey gets its text through getString, asking for the instance at
    // each call.
    LocalizationKey::setGetFunction([](const std::string& key) { return instance()->getString(key); });
    // Unknown codes and stored numbers without a column end up at the default. Nothing is saved,
    // and localizeText is not called.
    const CustomSystemLanguage chosen = languageAtStart();
    *language_ = isSupported(chosen) ? chosen : DEFAULT_LANGUAGE;
}

}  // namespace Kelmar::inline Localization
