/*
 * Does the rounding, division, roots and trigonometry of fixed-point numbers on their encoded
 * 64-bit integers. Sine folds an angle into the first quarter turn and reads a table, and cosine
 * is a shifted sine. Arc sine joins a polynomial to a square root, and atan2 reaches it through
 * atan. Since division by zero gives zero, atan2 has to test x before it divides.
 */
#include "core/toolbox/fixed_point.h"

#include <cmath>
#include <limits>

namespace TorqEngine {
inline namespace primitives {
namespace {

// Radians times 4096, rounded: π × 4096 is about 12867.96, hence 12868 for half a turn.
constexpr std::int64_t quarterTurn = 6434, halfTurn = 12868, wholeTurn = 25736;

// The sines of whole degrees.
constexpr std::array<std::int32_t, 91> sines = {0,    71,   142,  214,  285,  357,  428,  499,  570,  641,   //
                                                711,  781,  851,  921,  990,  1060, 1128, 1197, 1265, 1333,  //
                                                1400, 1468, 1534, 1600, 1665, 1730, 1795, 1859, 1922, 1985,  //
                                                2048, 2109, 2170, 2230, 2290, 2349, 2407, 2464, 2521, 2577,  //
                                                2632, 2686, 2740, 2793, 2845, 2896, 2946, 2995, 3043, 3091,  //
                                                3137, 3183, 3227, 3271, 3313, 3355, 3395, 3434, 3473, 3510,  //
                                                3547, 3582, 3616, 3649, 3681, 3712, 3741, 3770, 3797, 3823,  //
                                                3849, 3872, 3895, 3917, 3937, 3956, 3974, 3991, 4006, 4020,  //
                                                4033, 4045, 4056, 4065, 4073, 4080, 4086, 4090, 4093, 4095,  //
                                                4096};

// Between two degrees only for the first step of the table.
std::int64_t sineOf(std::int64_t degrees, std::int64_t tenths) {
    // The degrees index the table directly, so callers must keep them within 0 to 90.
    const auto at = static_cast<std::size_t>(degrees);
    if (tenths <= 0 || tenths > 9 || degrees > 89) return sines[at];
    // For 0 degrees and 5 tenths: 71 × 4096 / 10 = 29081, times 5 and shifted back gives 35.
    const std::int64_t tenth = (std::int64_t{sines[at + 1] - sines[at]} << FixedPoint::SHIFT_AMOUNT) / 10;
    return sines[at] + (tenth * tenths >> FixedPoint::SHIFT_AMOUNT);
}

FixedPoint encoded(std::int64_t value) { return FixedPoint::createFromEncodedLong(value); }

}  // namespace

FixedPoint::FixedPoint(double number) {
    const double scaled = std::nearbyint(number * EncodedOne);
    // Casting a double outside the 64-bit range is undefined, so such values become the smallest
    // integer. NaN fails the comparison and ends there too.
    encodedValue_ =
        std::abs(scaled) < 0x1p63 ? static_cast<std::int64_t>(scaled) : std::numeric_limits<std::int64_t>::min();
}

FixedPoint operator/(FixedPoint a, FixedPoint b) {
    if (b.encodedValue_ == 0) return {};
    // Shifting first keeps 12 binary places in the quotient: 1 / 3 is 16777216 / 12288 = 1365. The
    // dividend must stay below 2^39 in size, or its top bits are lost.
    const FixedPoint wide = a << FixedPoint::SHIFT_AMOUNT;
    // The smallest integer divided by -1 has no 64-bit quotient, so this divisor negates instead.
    return b.encodedValue_ == -1 ? wide.inverse() : encoded(wide.encodedValue_ / b.encodedValue_);
}

FixedPoint operator%(FixedPoint a, FixedPoint b) {
    if (b.encodedValue_ == 0) return a;
    return b.encodedValue_ == -1 ? FixedPoint() : encoded(a.encodedValue_ % b.encodedValue_);
}

FixedPoint FixedPoint::sqrt(FixedPoint f) { return sqrt(f, f <= 100 ? 8 : f <= 1000 ? 12 : 16); }

FixedPoint FixedPoint::sqrt(FixedPoint f, int numberOfIterations) {
    if (f < Zero) throw ArithmeticError("Input Error");
    // Without this, eight rounds would only halve the first guess from 2048 down to 8, never
    // reaching zero.
    if (f == Zero) return Zero;
    // Newton's method, starting at or above the root. For 4 the encoded guesses run 10240, 8396,
    // 8194, 8192, which is 2. Large inputs start further off, hence their extra rounds.
    FixedPoint root = (One + f) >> 1;
    for (int i = 0; i < numberOfIterations; ++i) root = (f / root + root) >> 1;
    if (root < Zero) throw ArithmeticError("Overflow");
    return root;
}

FixedPoint FixedPoint::sin(FixedPoint angle) {
    std::int64_t i = angle.encodedValue_;
    // A C++ remainder keeps the sign of its dividend, so a turn is added: -6434 becomes 19302.
    if (i < 0) i = (i % wholeTurn + wholeTurn) % wholeTurn;
    if (i > wholeTurn) i %= wholeTurn;
    constexpr std::int64_t places = EncodedOne - 1, degree = 714;  // ten times a degree
    const std::int64_t degrees = (i * 10 & ~places) / degree;
    const std::int64_t tenths = i % quarterTurn == 0 ? 0 : (i * 100 & ~places) / degree;
    if (degrees <= 90) return encoded(sineOf(degrees, tenths));
    if (degrees <= 180) return encoded(sineOf(180 - degrees, tenths));
    if (degrees <= 270) return encoded(-sineOf(degrees - 180, tenths));
    return encoded(-sineOf(360 - degrees, tenths));
}

FixedPoint FixedPoint::cos(FixedPoint angle) { return sin(angle + encoded(quarterTurn + 1)); }

FixedPoint FixedPoint::asin(FixedPoint f) {
    const FixedPoint size = f.abs();
    if (size > One) throw ArithmeticError("Bad Asin Input:" + toText(size.toDouble()));
    // Coefficients run from the highest power down. At size 1 the square root is zero, leaving
    // exactly quarterTurn; the sign of f is put back at the end.
    FixedPoint curve = encoded(35);
    for (const int next : {-146, 346, -877, 6433}) curve = curve * size + encoded(next);
    const FixedPoint angle = encoded(quarterTurn) - sqrt(One - size) * curve;
    return f < Zero ? angle.inverse() : angle;
}

FixedPoint FixedPoint::atan2(FixedPoint y, FixedPoint x) {
    if (x == Zero) return y == Zero ? Zero : encoded(y > Zero ? quarterTurn : -quarterTurn);
    if (x > Zero) return atan(y / x);
    // Opposite points share the same y / x, so the left half is measured back from half a turn.
    // The sign of y then picks the side.
    const FixedPoint angle = encoded(halfTurn) - atan((y / x).abs());
    return y >= Zero ? angle : angle.inverse();
}

}  // namespace primitives
}  // namespace TorqEngine
