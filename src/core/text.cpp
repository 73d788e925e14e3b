#include "core/text.h"

#include <charconv>
#include <cmath>

namespace TorqEngine {
namespace {

constexpr char32_t replacement = 0xFFFD;

template <class Number>
std::string shortest(Number value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    char buffer[64];
    const double size = std::abs(static_cast<double>(value));
    // Plain digits wherever a person would write them.
    const auto format =
        size == 0 || (size >= 1e-5 && size < 1e15) ? std::chars_format::fixed : std::chars_format::scientific;
    return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value, format).ptr};
}

// Takes the next character off the text; anything malformed costs one byte and reads as U+FFFD.
char32_t nextCharacter(std::string_view& text) {
    const auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    const unsigned first = byte(0);
    std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    char32_t character = length == 1 ? first : first & (0x7Fu >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if (byte(i) >> 6 != 2) {
            length = 0;
            break;
        }
        character = character << 6 | (byte(i) & 0x3F);
    }
    constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
    if (length == 0 || character < least[length] || character > 0x10FFFF ||
        (character >= 0xD800 && character < 0xE000)) {
        text.remove_prefix(1);
        return replacement;
    }
    text.remove_prefix(length);
    return character;
}

void append(std::string& text, char32_t c) {
    if (c < 0x80) {
        text += static_cast<char>(c);
    } else if (c < 0x800) {
        text += {static_cast<char>(0xC0 | c >> 6), static_cast<char>(0x80 | (c & 0x3F))};
    } else if (c < 0x10000) {
        text += {static_cast<char>(0xE0 | c >> 12), static_cast<char>(0x80 | (c >> 6 & 0x3F)),
                 static_cast<char>(0x80 | (c & 0x3F))};
    } else {
        text += {static_cast<char>(0xF0 | c >> 18), static_cast<char>(0x80 | (c >> 12 & 0x3F)),
                 static_cast<char>(0x80 | (c >> 6 & 0x3F)), static_cast<char>(0x80 | (c & 0x3F))};
    }
}

template <class Take>
void forEachUnit(std::string_view text, Take take) {
    while (!text.empty()) {
        const char32_t c = nextCharacter(text);
        if (c < 0x10000) {
            take(static_cast<char16_t>(c));
        } else {
            take(static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10)));
            take(static_cast<char16_t>(0xDC00 + ((c - 0x10000) & 0x3FF)));
        }
    }
}

}  // namespace

std::string numberText(double value) { return shortest(value); }
std::string numberText(float value) { return shortest(value); }

std::int32_t textHash(std::string_view text) {
    std::uint32_t hash = 0;
    forEachUnit(text, [&](char16_t unit) { hash = hash * 31 + unit; });
    return static_cast<std::int32_t>(hash);
}

std::size_t textLength(std::string_view text) {
    std::size_t length = 0;
    forEachUnit(text, [&](char16_t) { ++length; });
    return length;
}

std::u16string toUnits(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    forEachUnit(text, [&](char16_t unit) { units += unit; });
    return units;
}

std::string fromUnits(std::u16string_view units) {
    std::string text;
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t c = units[i];
        const bool high = c >= 0xD800 && c < 0xDC00;
        if (high && i + 1 < units.size() && units[i + 1] >= 0xDC00 && units[i + 1] < 0xE000)
            c = 0x10000 + ((c - 0xD800) << 10) + (units[++i] - 0xDC00u);
        else if (c >= 0xD800 && c < 0xE000)
            c = replacement;
        append(text, c);
    }
    return text;
}

std::string validText(std::string_view text) {
    std::string valid;
    valid.reserve(text.size());
    while (!text.empty()) append(valid, nextCharacter(text));
    return valid;
}

}  // namespace TorqEngine
