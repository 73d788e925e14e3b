#include "rules/texts/arabic_text.h"

#include <fribidi.h>

#include <algorithm>
#include <vector>

namespace Kelmar::inline Localization {
namespace {

constexpr FriBidiChar firstMark = 0xE000;  // stands for a placeholder or tag while its line is put in order

bool isDiacritic(FriBidiChar c) { return (c >= 0x064B && c <= 0x0652) || c == 0x0670; }

std::string shapeLine(std::string_view line, bool keepDiacritics, bool hinduDigits) {
    std::string marked;
    std::vector<std::string_view> whole;
    for (std::size_t at = 0; at < line.size(); ++at) {
        const char close = line[at] == '{' ? '}' : line[at] == '<' ? '>' : 0;
        const std::size_t end = close ? line.find(close, at) : std::string_view::npos;
        if (end == std::string_view::npos) {
            marked += line[at];
            continue;
        }
        const FriBidiChar mark = firstMark + static_cast<FriBidiChar>(whole.size());
        whole.push_back(line.substr(at, end + 1 - at));
        marked += {static_cast<char>(0xE0 | mark >> 12), static_cast<char>(0x80 | (mark >> 6 & 63)),
                   static_cast<char>(0x80 | (mark & 63))};
        at = end;
    }

    std::vector<FriBidiChar> letters(marked.size() + 1);
    letters.resize(fribidi_charset_to_unicode(FRIBIDI_CHAR_SET_UTF8, marked.data(),
                                              static_cast<FriBidiStrIndex>(marked.size()), letters.data()));
    if (!keepDiacritics) std::erase_if(letters, isDiacritic);
    if (letters.empty()) return {};

    const bool arabic =
        std::any_of(letters.begin(), letters.end(), [](FriBidiChar c) { return c >= 0x0600 && c < 0x0780; });
    std::vector<FriBidiChar> shown(letters.size() + 1);
    FriBidiParType direction = arabic ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
    if (!fribidi_log2vis(letters.data(), static_cast<FriBidiStrIndex>(letters.size()), &direction, shown.data(),
                         nullptr, nullptr, nullptr))
        return std::string(line);
    shown.resize(fribidi_remove_bidi_marks(shown.data(), static_cast<FriBidiStrIndex>(letters.size()), nullptr, nullptr,
                                           nullptr));

    std::string out;
    for (FriBidiChar c : shown) {
        if (c >= firstMark && c < firstMark + whole.size()) {
            out += whole[c - firstMark];
            continue;
        }
        if (hinduDigits && c >= '0' && c <= '9') c += 0x0660 - '0';
        char bytes[8];
        out.append(bytes, fribidi_unicode_to_charset(FRIBIDI_CHAR_SET_UTF8, &c, 1, bytes));
    }
    return out;
}

}  // namespace

std::string shapeArabic(std::string_view text, bool keepDiacritics, bool hinduDigits) {
    std::string out;
    while (true) {
        const std::size_t end = text.find('\n');
        out += shapeLine(text.substr(0, end), keepDiacritics, hinduDigits);
        if (end == std::string_view::npos) return out;
        out += '\n';
        text.remove_prefix(end + 1);
    }
}

}  // namespace Kelmar::inline Localization
