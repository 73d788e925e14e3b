/*
 * Covers the way from a key to the text on the screen: the choice of language, countdowns, the
 * shaping of Arabic and the options behind them. The fixture fills the table by hand, and its
 * timer formats contain their own names, so a result tells which format was chosen. Language and
 * options are shared state that is also written to the preferences, where the tests look it up.
 */
#include "rules/texts/localization.h"

#include "engine/preferences.h"
#include "rules/texts/arabic_text.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/options_controller.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

class Texts : public RunningEngine {
protected:
    Texts() {
        // Uses the table declared below, which is initialized before this body runs. Rows without
        // Arabic text get an empty one.
        const auto add = [this](const std::string& key, const std::string& english, const std::string& arabic = "") {
            const auto row = std::make_shared<LocalizationInfo>();
            row->key = key;
            row->English = english;
            row->Arabic = arabic;
            table->add(row);
        };
        add("Egg", "One egg\\nand a coin \\t", "بيضة");
        // Both placeholders are in every format. A format that receives a single number leaves {1}
        // standing, which shows that no second unit was passed.
        for (const char* name : {"Dd", "Hh", "Mm", "Ss", "DdHh", "HhMm", "MmSs"})
            add(std::string("TimerFormat_") + name, std::string(name) + " {0} {1}");
        LocalizationInfoManager::setLanguage(CustomSystemLanguage::English, false);
    }
    const Ref<LocalizationInfoManager> table = LocalizationInfoManager::instance();
};

}  // namespace

TEST_F(Texts, ComeInThePlayersLanguageOrSayWhatIsMissing) {
    // The table holds a backslash and an n as two characters, which become a line break. The
    // backslash and t stay as they are.
    EXPECT_EQ(table->getString("Egg"), "One egg\nand a coin \\t");
    EXPECT_EQ(table->getString("Dragon"), "ERROR: Dragon");
    int told = 0;
    const auto listening = LocalizationController::instance()->OnLanguageChanged.register_([&] { ++told; });
    LocalizationInfoManager::setLanguage(CustomSystemLanguage::Arabic, true);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(table->getString("Egg"), "ﺔﻀﻴﺑ");
    EXPECT_EQ(engine::Preferences::get("OPTION_LANGUAGE"), "1");
    // The texts fall back to English, but the preference keeps the player's own choice, stored as
    // 9.
    LocalizationInfoManager::setLanguage(CustomSystemLanguage::Dutch, true);
    EXPECT_EQ(LocalizationInfoManager::systemLanguage(), CustomSystemLanguage::English);
    EXPECT_EQ(engine::Preferences::get("OPTION_LANGUAGE"), "9");
}

TEST_F(Texts, CountdownsShowTheirTwoLargestUnits) {
    // One second decides between formats: 86400 seconds are 1 day and 0 hours, 86399 are 23 hours
    // and 59 minutes, and the 59 seconds left over are cut off, not rounded up.
    const std::pair<int, const char*> cases[] = {
        {86400, "DdHh 1 0"}, {86399, "HhMm 23 59"}, {3599, "MmSs 59 59"}, {59, "Ss 59 {1}"}, {0, "Ss 0 {1}"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(table->localizedTimerFormatter(TimeSpan::fromSeconds(seconds)), text);
    EXPECT_EQ(table->getLocalizedTimerSpriteDisplay("clock3")(TimeSpan::fromSeconds(7)),
              "<sprite name=clock3> Ss 7 {1}");
    // A duration shows just its largest unit, unlike a countdown: 86399 seconds are 23 hours here.
    EXPECT_EQ(LocalizationResolver::localizeDuration(86399), "Hh 23 {1}");
    EXPECT_EQ(LocalizationResolver::localizeDuration(60), "Mm 1 {1}");
}

TEST(ArabicText, IsDrawnFromLeftToRightWithItsPlaceholdersWhole) {
    // The flags say whether to keep diacritics and whether to use Hindu digits. The expected text
    // is in drawing order, so the first Arabic word stands at the right. Each line is turned by
    // itself, numbers and tags stay readable, and a size tag that spans two lines is closed and
    // opened again on each, so that no line depends on another.
    const std::tuple<const char*, bool, bool, const char*> cases[] = {
        {"سلام", false, false, "ﻡﻼﺳ"},                           // lam and alef join
        {"{0} يوم {1}", false, false, "{1} ﻡﻮﻳ {0}"},            // read from the right
        {"بيت x{0}،\u200F {1}", false, false, "{1} ،x{0} ﺖﻴﺑ"},  // a mark keeps two numbers apart
        {"بيت: +{0}", false, false, "+{0} :ﺖﻴﺑ"},                // a sign belongs to its number
        {"-2 بيت +5%", false, false, "+5% ﺖﻴﺑ -2"},
        {"<sprite name=egg> بيضة", false, false, "ﺔﻀﻴﺑ <sprite name=egg>"},
        {"بيت\nسلام 12", false, true, "ﺖﻴﺑ\n١٢ ﻡﻼﺳ"},
        {"Level 3", false, false, "Level 3"},
        {"<color=#FF0000>بيت</color> سلام", false, false, "ﻡﻼﺳ <color=#FF0000>ﺖﻴﺑ</color>"},
        {"<size=80%>سلام\nبيت</size>", false, false, "<size=80%>ﻡﻼﺳ</size>\n<size=80%>ﺖﻴﺑ</size>"},
        {"", false, false, ""},
    };
    for (const auto& [text, diacritics, hindu, shown] : cases) EXPECT_EQ(shapeArabic(text, diacritics, hindu), shown);
    // Without the flag the vowel mark is dropped, so both spellings give the same result. With it
    // the mark stays and they differ.
    EXPECT_EQ(shapeArabic("بَيت"), shapeArabic("بيت"));
    EXPECT_NE(shapeArabic("بَيت", true), shapeArabic("بيت"));
}

TEST_F(Texts, PreferencesAreReadAsWhatTheyMean) {
    const auto& options = *OptionsController::instance();
    // Halves go to the even neighbour, so 5.5 gives 6 but 4.5 gives 4. Text that is no number
    // counts as 0.
    const std::pair<const char*, int> cases[] = {{"5.5", 6}, {"4.5", 4}, {"10", 10}, {"soon", 0}};
    for (const auto& [text, minutes] : cases) {
        // The text is wrapped because a bare const char* converts to bool more readily than to
        // std::string.
        OptionsController::instance()->setPreference(OptionsController::OPTION_POWERSAVE, std::string(text));
        EXPECT_EQ(options.getPreferenceInt(OptionsController::OPTION_POWERSAVE), minutes);
    }
    OptionsController::instance()->setPreference(OptionsController::OPTION_SCIENTIFIC_NUMBER, true);
    EXPECT_TRUE(options.getPreferenceBool(OptionsController::OPTION_SCIENTIFIC_NUMBER));
    EXPECT_EQ(engine::Preferences::get("OPTION_SCIENTIFIC_NUMBER"), "True");
}
