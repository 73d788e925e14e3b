#pragma once

#include <compare>
#include <string>

#include "core/big_int.h"
#include "core/compare.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A decimal number of any size, for rates and factors beside amounts of money: `bigInteger` / 10^`accuracy`. Digits
// beyond what an operation keeps are cut off, never rounded, so results are the same on every machine.
class BigIntFloat {
public:
    // Decimals that sums, quotients and comparisons keep. Products keep twice as many.
    static constexpr int STANDARD_ACCURACY = 6;

    BigIntFloat() = default;
    BigIntFloat(BigInt bigInteger, int accuracy) : bigInteger(std::move(bigInteger)), accuracy(accuracy) {}
    BigIntFloat(BigInt whole) : bigInteger(std::move(whole)) {}
    BigIntFloat(int whole) : bigInteger(whole) {}
    BigIntFloat(double number);  // fails for NaN and infinity

    explicit operator BigInt() const;  // without the decimals
    explicit operator float() const;   // the largest float for what is larger

    // Adding or subtracting nothing keeps the other number as it is.
    friend BigIntFloat operator+(const BigIntFloat& a, const BigIntFloat& b);
    friend BigIntFloat operator-(const BigIntFloat& a, const BigIntFloat& b);
    friend BigIntFloat operator*(const BigIntFloat& a, const BigIntFloat& b);
    // 0 / 0 is 0; anything else over 0 fails.
    friend BigIntFloat operator/(const BigIntFloat& a, const BigIntFloat& b);
    BigIntFloat operator-() const { return {-bigInteger, accuracy}; }
    BigIntFloat& operator+=(const BigIntFloat& other) { return *this = *this + other; }
    BigIntFloat& operator-=(const BigIntFloat& other) { return *this = *this - other; }
    BigIntFloat& operator*=(const BigIntFloat& other) { return *this = *this * other; }
    BigIntFloat& operator/=(const BigIntFloat& other) { return *this = *this / other; }
    BigIntFloat& operator++() { return *this += 1; }
    BigIntFloat& operator--() { return *this -= 1; }
    BigIntFloat abs() const { return bigInteger < 0 ? -*this : *this; }

    friend bool operator==(const BigIntFloat& a, const BigIntFloat& b) { return (a <=> b) == 0; }
    friend std::strong_ordering operator<=>(const BigIntFloat& a, const BigIntFloat& b);
    std::int32_t hash() const { return hashOf(withAccuracy(STANDARD_ACCURACY).bigInteger); }
    bool isZero() const { return bigInteger.is_zero(); }

    // The share a / b, kept between 0 and 1. Fails where b alone is 0.
    static float divideToFloat01(const BigIntFloat& a, const BigIntFloat& b);

    // The same number with other decimals.
    BigIntFloat withAccuracy(int newAccuracy) const;
    // The short text that labels show, such as "12.3", "0.25" or "1.50aa".
    std::string toString() const;

    BigInt bigInteger;
    int accuracy = 0;
};

struct BigIntHelper {
    // The short text of an amount: 999, 12.3k, 1.50aa, or 1.23e4 where the player prefers that.
    static std::string toDisplayString(const BigInt& amount);
};

struct FloatHelper {
    // The short text of a small figure, such as a speed: no more decimals than it has.
    static std::string toDisplayString(float value, int maxDecimalPlace);
};

}  // namespace Kelmar::inline Hoardkeep
