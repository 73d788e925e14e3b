/*
 * Writes numbers after a pattern in three steps. `layoutOf` turns the pattern into counts and
 * flags, each `formatNumber` makes the plain digits of the absolute value, and `arranged` pads,
 * trims, groups and adds the sign. Both number kinds share the first and last step, so they differ
 * just in how digits and rounding come about.
 */
#include "core/number_pattern.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "core/text.h"

namespace TorqEngine {
namespace {

// What a pattern asks for.
struct Layout {
    int least = 1;     // digits before the point
    int decimals = 0;  // digits after it that always show
    int optional = 0;  // and further ones that show unless they are zeros at the end
    bool grouped = false;
    bool percent = false;
    // Text of the pattern around the digits, copied as it stands.
    std::string before, after;
};

// Empty when the pattern is unknown, which callers answer with the plain number.
std::optional<Layout> layoutOf(std::string_view pattern) {
    if (pattern.empty()) return {};
    Layout layout;
    if (std::string_view("dDfFnNpP").find(pattern[0]) != std::string_view::npos) {
        // -1 stands for a letter without a count. A sign, trailing characters or a count above 99
        // make the pattern unknown.
        int digits = -1;
        if (pattern.size() > 1) {
            const char* end = pattern.data() + pattern.size();
            if (const auto [after, error] = std::from_chars(pattern.data() + 1, end, digits);
                error != std::errc() || after != end || digits < 0 || digits > 99)
                return {};
        }
        if ((pattern[0] | 32) == 'd') {
            layout.least = std::max(digits, 1);
        } else {
            // "N" gives two decimals, "N0" none.
            layout.decimals = digits < 0 ? 2 : digits;
            layout.grouped = (pattern[0] | 32) != 'f';
            layout.percent = (pattern[0] | 32) == 'p';
            if (layout.percent) layout.after = "%";
        }
        return layout;
    }
    const auto drawn = [](char c) { return c == '0' || c == '#' || c == ',' || c == '.'; };
    // The first unbroken run of drawing characters is the number; "$#,##0.0# each" has "$" before
    // it and " each" after it, with least 1, decimals 1 and optional 1.
    const std::size_t first = std::find_if(pattern.begin(), pattern.end(), drawn) - pattern.begin();
    std::size_t last = first;
    while (last < pattern.size() && drawn(pattern[last])) ++last;
    if (first == last) return {};
    layout.before = pattern.substr(0, first);
    layout.after = pattern.substr(last);
    // The sign itself stays in the text before or after.
    layout.percent = pattern.find('%') != std::string_view::npos;
    layout.least = 0;
    bool point = false;
    for (const char c : pattern.substr(first, last - first)) {
        if (c == '.') point = true;
        if (c == ',') layout.grouped = true;
        if (c == '0') ++(point ? layout.decimals : layout.least);
        if (c == '#' && point) ++layout.optional;
    }
    return layout;
}

// `digits` is the absolute value with decimals + optional digits behind the point.
std::string arranged(std::string digits, bool negative, const Layout& layout) {
    const std::size_t point = digits.find('.');
    std::string whole = digits.substr(0, point);
    std::string fraction = point == std::string::npos ? "" : digits.substr(point + 1);
    while (fraction.size() > static_cast<std::size_t>(layout.decimals) && fraction.back() == '0') fraction.pop_back();
    // With "#.##" a half becomes ".5", as no digit before the point is demanded.
    if (whole == "0" && layout.least == 0) whole.clear();
    if (whole.size() < static_cast<std::size_t>(layout.least)) whole.insert(0, layout.least - whole.size(), '0');
    // Commas go in from the right, so that earlier positions stay valid: 1234567 gets one at 4,
    // then at 1, and reads 1,234,567. Padding zeros are in by now and are grouped too.
    if (layout.grouped)
        for (std::size_t at = whole.size(); at > 3;) whole.insert(at -= 3, ",");
    // A value whose shown digits are all zero gets no minus: -0.001 with "F2" is "0.00".
    const bool nothing = (whole + fraction).find_first_not_of("0,") == std::string::npos;
    std::string text = layout.before + whole;
    if (!fraction.empty()) text += "." + fraction;
    return (negative && !nothing ? "-" : "") + text + layout.after;
}

}  // namespace

std::string formatNumber(const BigInt& number, std::string_view pattern) {
    const auto layout = layoutOf(pattern);
    if (!layout) return number.str();
    BigInt shown = abs(number);
    if (layout->percent) shown *= 100;
    std::string digits = shown.str();
    // A whole number has no fraction to show, so optional decimals, being zeros, are not even
    // written.
    if (layout->decimals > 0) digits += "." + std::string(static_cast<std::size_t>(layout->decimals), '0');
    return arranged(std::move(digits), number < 0, *layout);
}

double asWritten(float number) {
    char text[64];
    double written = number;
    // The shortest text that reads back as the same float is read again as a double.
    std::from_chars(text, std::to_chars(text, text + sizeof text, number).ptr, written);
    return written;
}

std::string formatNumber(double number, std::string_view pattern) {
    const auto layout = layoutOf(pattern);
    if (!layout || !std::isfinite(number)) return numberText(number);
    // A finite double has at most 309 digits before the point, so with 30 behind it the text fits
    // the buffer below.
    const int decimals = std::min(layout->decimals + layout->optional, 30);
    double shown = std::abs(number) * (layout->percent ? 100 : 1);
    // Half a unit goes up, also where the binary number lies a hair below the half that was meant.
    if (decimals <= 15 && shown < 1e15 / std::pow(10, decimals)) {
        // 1.005 with "F2" scales to 100.49999999999999; the tiny factor lifts it past 100.5, and
        // adding a half and cutting gives 101, so 1.01. The bound above keeps the scaled value
        // small enough for a double to hold such fractions.
        const double scale = std::pow(10, decimals);
        shown = std::floor(shown * scale * (1 + 1e-15) + 0.5) / scale;
    }
    char buffer[400];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, shown, std::chars_format::fixed, decimals).ptr;
    return arranged({buffer, end}, number < 0, *layout);
}

}  // namespace TorqEngine
