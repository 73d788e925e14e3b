/*
 * Gives a language's display name and finds the language for a device's code. Both are plain
 * lookups without state: a switch for the names and an ordered list of code beginnings for the
 * other way. They cover different sets, so a language found by its code may have no spelling of
 * its own in the switch.
 */
#include "rules/texts/language.h"

#include "core/enumeration.h"
#include "rules/texts/arabic_text.h"

namespace Kelmar::inline Localization {

// The names are fixed here and do not depend on the language now in use. A new language needs a
// case of its own, or it gets its enum name.
std::string LocalizationHelper::toLocalizedString(CustomSystemLanguage language) {
    using enum CustomSystemLanguage;
    switch (language) {
        case English:
            return "English";
        case Chinese:
            return "中文";
        case ChineseTraditional:
            return "繁體中文";
        case ChineseSimplified:
            return "简体中文";
        case Japanese:
            return "日本語";
        case Korean:
            return "한국어";
        case Italian:
            return "Italiano";
        case German:
            return "Deutsch";
        case French:
            return "Français";
        case Portuguese:
            return "Português";
        case Spanish:
            return "Español";
        case Arabic:
            // The literal is in reading order, so it is shaped here for drawing. The result must
            // not be shaped a second time, as its letters are already reordered.
            return shapeArabic("العربية");
        case Thai:
            return "ภาษาไทย";
        case Malay:
            return "Bahasa Melayu";
        case Russian:
            return "Русский";
        case Indonesian:
            return "Bahasa Indonesia";
        // Takes in languages such as Dutch and Polish, which fromCode can return, and also
        // Unknown.
        default:
            return TorqEngine::enumName(language);
    }
}

// Compares beginnings, so region and script may follow: "pt-BR" begins with "pt" and gives
// Portuguese. Case and hyphens must match those in the list.
CustomSystemLanguage LocalizationHelper::fromCode(std::string_view code) {
    using enum CustomSystemLanguage;
    // The order matters, because the first fit wins. The longer Chinese codes must stand before
    // "zh": with "zh" in front, "zh-TW" would give ChineseSimplified. As it is, "zh-Hant-HK" gives
    // ChineseTraditional, while "zh-CN" and a bare "zh" give ChineseSimplified. The plain Chinese
    // value is never returned.
    static constexpr std::pair<std::string_view, CustomSystemLanguage> codes[] = {{"zh-Hant", ChineseTraditional},
                                                                                  {"zh-TW", ChineseTraditional},
                                                                                  {"zh-HK", ChineseTraditional},
                                                                                  {"zh", ChineseSimplified},
                                                                                  {"en", English},
                                                                                  {"ja", Japanese},
                                                                                  {"ko", Korean},
                                                                                  {"it", Italian},
                                                                                  {"de", German},
                                                                                  {"fr", French},
                                                                                  {"pt", Portuguese},
                                                                                  {"es", Spanish},
                                                                                  {"ar", Arabic},
                                                                                  {"th", Thai},
                                                                                  {"ms", Malay},
                                                                                  {"ru", Russian},
                                                                                  {"id", Indonesian},
                                                                                  {"nl", Dutch},
                                                                                  {"pl", Polish},
                                                                                  {"tr", Turkish},
                                                                                  {"uk", Ukrainian},
                                                                                  {"vi", Vietnamese},
                                                                                  {"sv", Swedish},
                                                                                  {"da", Danish},
                                                                                  {"nb", Norwegian},
                                                                                  {"no", Norwegian},
                                                                                  {"fi", Finnish},
                                                                                  {"cs", Czech},
                                                                                  {"hu", Hungarian},
                                                                                  {"el", Greek},
                                                                                  {"he", Hebrew},
                                                                                  {"ro", Romanian}};
    for (const auto& [start, language] : codes)
        if (code.starts_with(start)) return language;
    // Reached by an empty code too, since no entry is empty. Callers have to choose a fallback
    // themselves, as LocalizationInfoManager does when it finds no text column for the language.
    return Unknown;
}

}  // namespace Kelmar::inline Localization
