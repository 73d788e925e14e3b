/*
 * Calculates with decimals of any size on whole numbers, and shortens numbers for labels. Operands
 * are first brought to a common count of decimals by mantissa(), after which plain BigInt
 * arithmetic does the rest. For display, BigIntFloat::toString() writes small numbers with a
 * fraction itself and leaves the others to BigIntHelper, which cuts to three digits and adds a
 * suffix or an exponent.
 */
#include "rules/money/big_int_float.h"

#include <cmath>
#include <limits>

#include "core/errors.h"
#include "core/number_pattern.h"
#include "core/text.h"
#include "engine/log.h"
#include "rules/texts/options_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr int accuracyOfSums = BigIntFloat::STANDARD_ACCURACY;
// Must stay 10^STANDARD_ACCURACY; change both together.
constexpr std::uint64_t unit = 1'000'000;  // 1 at the standard accuracy

// The number times 10^places, cut off toward zero where places are lost.
BigInt shifted(BigInt number, int places) {
    constexpr int most = 18;  // that one machine word holds
    static constexpr auto powers = [] {
        std::array<std::uint64_t, most + 1> all{1};
        for (int i = 1; i <= most; ++i) all[i] = all[i - 1] * 10;
        return all;
    }();
    // Larger shifts go in steps: 20 places are 10^18 and then 10^2. Dividing in steps cuts off the
    // same digits as one division would.
    for (; places > most; places -= most) number *= powers[most];
    for (; places < -most; places += most) number /= powers[most];
    return places < 0 ? BigInt(number / powers[-places]) : BigInt(number * powers[places]);
}

// The integer that stands for the number at the given accuracy: 1.5, held as 15 with one decimal,
// becomes 1500000 at six.
BigInt mantissa(const BigIntFloat& number, int accuracy = accuracyOfSums) {
    return shifted(number.bigInteger, accuracy - number.accuracy);
}

BigInt truncated(double number) {
    if (!std::isfinite(number)) throw ArgumentError("A number must be finite");
    return BigInt(number);
}

// "k" for thousands, then "m", "b", "t", "aa", "ab" …
std::string suffix(int thousands) {
    constexpr std::string_view first = "kmbt";
    // Four groups have a single letter, so group 5 gives 0 and "aa", and group 31 gives 26 and
    // "ba". `thousands` must be at least 1.
    const int more = thousands - 1 - static_cast<int>(first.size());
    if (more < 0) return std::string(1, first[thousands - 1]);
    return {static_cast<char>('a' + more / 26), static_cast<char>('a' + more % 26)};
}

}  // namespace

BigIntFloat::BigIntFloat(double number) {
    constexpr double largest = 1.797693134862316e302;  // whose decimals a double can still hold
    // From there on, the product with `unit` would overflow to infinity. NaN fails the comparison
    // too and is then refused by truncated().
    accuracy = number < largest ? STANDARD_ACCURACY : 0;
    bigInteger = truncated(accuracy ? number * unit : number);
}

BigIntFloat::operator BigInt() const { return mantissa(*this, 0); }

BigIntFloat::operator float() const {
    constexpr float largest = std::numeric_limits<float>::max();
    static const BigIntFloat limit(static_cast<double>(largest));
    // Both limits are checked before converting, so what follows fits a float.
    if (*this >= limit) return largest;
    if (*this <= -limit) return -largest;
    BigInt whole, fraction;
    // Whole and fraction carry the same sign, so -2.5 splits into -2 and -500000 and adds up
    // again.
    divide_qr(mantissa(*this), BigInt(unit), whole, fraction);
    return whole.convert_to<float>() + fraction.convert_to<float>() / static_cast<float>(unit);
}

BigIntFloat operator+(const BigIntFloat& a, const BigIntFloat& b) {
    // Returned untouched, because mantissa() would cut a product's twelve decimals to six.
    if (b.isZero()) return a;
    if (a.isZero()) return b;
    return {mantissa(a) + mantissa(b), accuracyOfSums};
}

BigIntFloat operator-(const BigIntFloat& a, const BigIntFloat& b) {
    if (b.isZero()) return a;
    if (a.isZero()) return -b;
    return {mantissa(a) - mantissa(b), accuracyOfSums};
}

BigIntFloat operator*(const BigIntFloat& a, const BigIntFloat& b) {
    // Six decimals times six make twelve: 1500000 * 2000000 is 3 at twelve. Operands are cut
    // first, so chains of products don't grow longer and longer.
    return {mantissa(a) * mantissa(b), 2 * accuracyOfSums};
}

BigIntFloat operator/(const BigIntFloat& a, const BigIntFloat& b) {
    if (a.isZero()) return a;
    const BigInt divisor = mantissa(b);
    // Without the check of b, a tiny a over 0 would give 1, since both are 0 at six decimals.
    if (!b.isZero() && mantissa(a) == divisor) return 1;
    // Also reached when b isn't zero but is smaller than 0.000001.
    if (divisor.is_zero()) throw ArgumentError("Attempted to divide by zero.");
    // Twelve decimals over six leave six: 1 / 4 is 10^12 / 4000000 = 250000, which is 0.25.
    return {mantissa(a, 2 * accuracyOfSums) / divisor, accuracyOfSums};
}

std::strong_ordering operator<=>(const BigIntFloat& a, const BigIntFloat& b) {
    // A shortcut that loses nothing. Finer numbers are cut to six decimals below, so those that
    // differ only from the seventh on are equal, in line with hash().
    if (a.accuracy == b.accuracy && a.accuracy <= accuracyOfSums) return a.bigInteger.compare(b.bigInteger) <=> 0;
    return mantissa(a).compare(mantissa(b)) <=> 0;
}

float BigIntFloat::divideToFloat01(const BigIntFloat& a, const BigIntFloat& b) {
    if (!a.isZero() && !b.isZero()) {  // b may still be too small to divide by
        if (a != b && (a.bigInteger < 0) != (b.bigInteger < 0)) return 0;
        // Also catches a b that is 0 at six decimals, before the division could fail. Equal signs
        // cancel out: -3 and -4 give 0.75.
        if (a.abs() >= b.abs()) return 1;
    }
    return static_cast<float>(a / b);
}

BigIntFloat BigIntFloat::withAccuracy(int newAccuracy) const { return {mantissa(*this, newAccuracy), newAccuracy}; }

std::string BigIntFloat::toString() const {
    const int decimals = std::max(accuracy, STANDARD_ACCURACY);
    BigInt whole, fraction;
    divide_qr(mantissa(*this, decimals), shifted(1, decimals), whole, fraction);
    // From 100 on, the three digits are used up and no decimal would show.
    if (fraction.is_zero() || boost::multiprecision::abs(whole) >= 100) return BigIntHelper::toDisplayString(whole);
    const std::string before = BigInt(boost::multiprecision::abs(whole)).str();
    std::string after = BigInt(boost::multiprecision::abs(fraction)).str();
    // The fraction lost its leading zeros as an integer: 0.05 has 50000, which must become
    // "050000".
    after.insert(0, static_cast<std::size_t>(decimals) - after.size(), '0');
    // Three digits in all: "12.3" or "0.25". The sign comes from bigInteger, since a whole part of
    // 0 has none.
    return (bigInteger < 0 ? "-" : "") + before + "." + after.substr(0, 3 - before.size());
}

std::string BigIntHelper::toDisplayString(const BigInt& amount) {
    // Exponent 2039 is group 679 and "zy", so two letters are enough for all below.
    constexpr int firstWithoutSuffix = 2040;
    std::string text = amount.str();
    const std::size_t sign = amount < 0;
    const int exponent = static_cast<int>(text.size() - sign) - 1;
    if (exponent < 3) return text;
    const bool scientific = exponent >= firstWithoutSuffix || OptionsController::instance()->getPreferenceBool(
                                                                  OptionsController::OPTION_SCIENTIFIC_NUMBER);
    // The rest is cut off and not rounded: 12999 shows as "12.9k".
    text.resize(sign + 3);  // three digits always show
    // 12345 has exponent 4, so 4 % 3 + 1 = 2 digits stand before the point; scientific, it is one,
    // for "1.23e4".
    const int before = scientific ? 1 : exponent % 3 + 1;
    if (before < 3) text.insert(sign + static_cast<std::size_t>(before), 1, '.');
    return text + (scientific ? "e" + std::to_string(exponent) : suffix(exponent / 3));
}

std::string FloatHelper::toDisplayString(float value, int maxDecimalPlace) {
    // A fraction can't be shown without decimals, so it is logged and written in full.
    if (maxDecimalPlace < 1 && value != std::trunc(value)) {
        engine::Log::warning("Max decimal place must be greater than 0.");
        return toText(value);
    }
    // A "#" shows a digit only where there is one, so 1.5 stays "1.5" with two allowed. A negative
    // count would become a huge size.
    return formatNumber(value, "0." + std::string(static_cast<std::size_t>(std::max(maxDecimalPlace, 0)), '#'));
}

}  // namespace Kelmar::inline Hoardkeep
