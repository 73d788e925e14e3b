#include "core/parse.h"

#include <algorithm>
#include <charconv>
#include <string>

#include "core/text.h"

namespace TorqEngine {
namespace {

// `from_chars` takes no plus sign.
std::string_view withoutPlus(std::string_view text) {
    text = trimmed(text);
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    return text;
}

template <class Number>
std::optional<Number> whole(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto [after, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || after != end) return {};
    return number;
}

}  // namespace

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    const std::size_t first = text.find_first_not_of(blanks);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string withoutBlanksAround(std::string_view text) {
    const auto isBlank = [](char16_t unit) {
        return (unit >= 0x09 && unit <= 0x0D) || unit == ' ' || unit == 0x85 || unit == 0xA0 || unit == 0x1680 ||
               (unit >= 0x2000 && unit <= 0x200A) || unit == 0x2028 || unit == 0x2029 || unit == 0x202F ||
               unit == 0x205F || unit == 0x3000;
    };
    std::u16string units = toUnits(text);
    while (!units.empty() && isBlank(units.back())) units.pop_back();
    units.erase(units.begin(), std::find_if_not(units.begin(), units.end(), isBlank));
    return fromUnits(units);
}

bool sameIgnoringCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}

std::optional<std::int64_t> parseInteger(std::string_view text) { return whole<std::int64_t>(withoutPlus(text)); }
std::optional<std::int32_t> parseInt(std::string_view text) { return whole<std::int32_t>(withoutPlus(text)); }

std::optional<float> parseFloat(std::string_view text) {
    std::string digits(withoutPlus(text));
    const auto point = std::find(digits.begin(), digits.end(), '.');
    digits.erase(std::remove(digits.begin(), point, ','), point);
    // No "inf" and no "nan".
    if (digits.find_first_not_of("+-.0123456789eE") != std::string::npos) return {};
    return whole<float>(digits);
}

}  // namespace TorqEngine
