/*
 * Defines the language numbers shared by the settings and the text lookup, with helpers that turn
 * them into names and find them from device codes. An enum value does not mean that the game has
 * texts in that language.
 */
#pragma once

#include <boost/describe.hpp>
#include <string>
#include <string_view>

namespace Kelmar::inline Localization {

// The numbers by which devices name their languages. They are stored.
enum class CustomSystemLanguage {
    // Counting starts at 0, so English is 10 and Malay 43. A value put in between would shift the
    // later ones and change the meaning of stored settings; add new ones after Malay.
    Afrikaans,
    Arabic,
    Basque,
    Belarusian,
    Bulgarian,
    Catalan,
    Chinese,
    Czech,
    Danish,
    Dutch,
    English,
    Estonian,
    Faroese,
    Finnish,
    French,
    German,
    Greek,
    Hebrew,
    Hungarian,
    Icelandic,
    Indonesian,
    Italian,
    Japanese,
    Korean,
    Latvian,
    Lithuanian,
    Norwegian,
    Polish,
    Portuguese,
    Romanian,
    Russian,
    SerboCroatian,
    Slovak,
    Slovenian,
    Spanish,
    Swedish,
    Thai,
    Turkish,
    Ukrainian,
    Vietnamese,
    ChineseSimplified,
    ChineseTraditional,
    Unknown,
    Malay
};
// Repeats the enum by hand, so a new value has to be added here too.
BOOST_DESCRIBE_ENUM(CustomSystemLanguage, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech,
                    Danish, Dutch, English, Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian,
                    Icelandic, Indonesian, Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish,
                    Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish,
                    Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown, Malay)

struct LocalizationHelper {
    // The language's name as its speakers write it.
    static std::string toLocalizedString(CustomSystemLanguage language);
    // From a device's "en", "pt-BR" or "zh-Hant".
    static CustomSystemLanguage fromCode(std::string_view code);
};

}  // namespace Kelmar::inline Localization
