/*
 * Provides numbers stored as 64-bit integers scaled by 4096, and vectors of two or three of them.
 * Plain integers and doubles convert implicitly, so they mix with these numbers in arithmetic and
 * comparisons. Vector operations build a new vector part by part through one private helper, and
 * the length is worked out on first request and then cached. Results leave fixed point at the
 * edges only, as floats for scene vectors or as text.
 */
#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "core/compare.h"
#include "core/vectors.h"

namespace TorqEngine {
inline namespace primitives {

// Thrown for the square root of a negative number, a root that comes out negative, and an arc sine
// beyond -1 to 1.
struct ArithmeticError : Error {
    using Error::Error;
};

// A number with 12 binary places, reckoned with integers only: every machine gets the same bits. Overflow wraps, and
// what is divided by zero is zero. Angles are in radians and only as exact as a table of whole degrees.
class FixedPoint {
public:
    static constexpr int SHIFT_AMOUNT = 12;
    static constexpr std::int64_t EncodedOne = 1 << SHIFT_AMOUNT;
    // Defined below the class, because a constexpr object of this type needs the complete class.
    static const FixedPoint One, Zero, PI, TwoPIF, PIOver180F;

    constexpr FixedPoint() = default;
    // Implicit, so that `angle < 0` or `angle % 360` compile without a cast. 3 is stored as 12288;
    // numbers of 2^51 and more lose their top bits in the shift.
    constexpr FixedPoint(std::integral auto number) : encodedValue_(static_cast<std::int64_t>(number) << SHIFT_AMOUNT) {}
    FixedPoint(double number);  // to the nearest, halves to the even one
    // Takes the scaled integer as it is: 4096 here means 1, while createFromLong(4096) means 4096.
    static constexpr FixedPoint createFromEncodedLong(std::int64_t encodedValue) {
        FixedPoint number;
        number.encodedValue_ = encodedValue;
        return number;
    }

    static constexpr FixedPoint createFromLong(std::int64_t value) { return value; }
    static FixedPoint createFromDouble(double value) { return value; }

    constexpr std::int64_t encodedValue() const { return encodedValue_; }
    // The shift rounds towards minus infinity, so -0.5, stored as -2048, gives -1 and not 0. The
    // cast then keeps the low 32 bits.
    std::int32_t toInt() const { return static_cast<std::int32_t>(encodedValue_ >> SHIFT_AMOUNT); }  // downwards
    double toDouble() const { return static_cast<double>(encodedValue_) / EncodedOne; }
    float toFloat() const { return static_cast<float>(toDouble()); }
    // Goes through float, so two large numbers that differ only in their last places can have the
    // same text.
    std::string toString() const { return toText(toFloat()); }
    std::int32_t hash() const { return hashOf(encodedValue_); }

    FixedPoint inverse() const { return createFromEncodedLong(-encodedValue_); }  // the negative
    FixedPoint abs() const { return encodedValue_ < 0 ? inverse() : *this; }

    friend FixedPoint operator+(FixedPoint a, FixedPoint b) {
        return createFromEncodedLong(a.encodedValue_ + b.encodedValue_);
    }
    friend FixedPoint operator-(FixedPoint a, FixedPoint b) {
        return createFromEncodedLong(a.encodedValue_ - b.encodedValue_);
    }
    friend FixedPoint operator*(FixedPoint a, FixedPoint b) {
        // The raw product has 24 binary places and the shift drops 12: 1.5 × 1.5 is 6144 × 6144 >>
        // 12 = 9216, or 2.25. It rounds downwards, unlike division, which truncates towards zero.
        // The product has to fit 64 bits before the shift, so the result must stay below 2^39 in
        // size.
        return createFromEncodedLong(a.encodedValue_ * b.encodedValue_ >> SHIFT_AMOUNT);
    }
    friend FixedPoint operator/(FixedPoint a, FixedPoint b);
    friend FixedPoint operator%(FixedPoint a, FixedPoint b);  // by zero: a
    friend FixedPoint operator<<(FixedPoint a, int places) {
        // C++ leaves shifts by 64 or more undefined, so the count is taken modulo 64: 64 places
        // change nothing.
        return createFromEncodedLong(a.encodedValue_ << (places & 63));
    }
    friend FixedPoint operator>>(FixedPoint a, int places) {
        return createFromEncodedLong(a.encodedValue_ >> (places & 63));
    }
    // All numbers share one scale, so comparing the encoded integers orders the numbers
    // themselves.
    friend auto operator<=>(const FixedPoint&, const FixedPoint&) = default;

    static FixedPoint sqrt(FixedPoint f);
    static FixedPoint sqrt(FixedPoint f, int numberOfIterations);
    static FixedPoint sin(FixedPoint angle);
    static FixedPoint cos(FixedPoint angle);
    static FixedPoint tan(FixedPoint angle) { return sin(angle) / cos(angle); }
    static FixedPoint asin(FixedPoint f);
    // In a right triangle with legs 1 and f, the sine of the angle is f over the hypotenuse, which
    // turns the arc tangent into an arc sine.
    static FixedPoint atan(FixedPoint f) { return asin(f / sqrt(One + f * f)); }
    static FixedPoint atan2(FixedPoint y, FixedPoint x);

private:
    std::int64_t encodedValue_ = 0;
};

inline constexpr FixedPoint FixedPoint::One = 1;
inline constexpr FixedPoint FixedPoint::Zero = 0;
inline constexpr FixedPoint FixedPoint::PI = createFromEncodedLong(12868);
inline constexpr FixedPoint FixedPoint::TwoPIF = createFromEncodedLong(25736);
// One degree is about 71.49 encoded units, cut to 71, so 90 degrees times this gives 6390 and not
// 6434.
inline constexpr FixedPoint FixedPoint::PIOver180F = createFromEncodedLong(71);

// Two or three of these numbers. They never change, so their length is reckoned once.
template <std::size_t N>
class VectorFixed {
public:
    VectorFixed() = default;
    template <std::convertible_to<FixedPoint>... Parts>
        requires(sizeof...(Parts) == N)
    VectorFixed(Parts... parts) : parts_{FixedPoint(parts)...} {}
    template <std::convertible_to<FixedPoint>... Parts>
    static VectorFixed create(Parts... parts) {
        return VectorFixed(parts...);
    }
    static VectorFixed one() {
        return VectorFixed().each([](FixedPoint) { return FixedPoint::One; });
    }
    static VectorFixed zero() { return {}; }
    static VectorFixed forward() requires(N == 2) { return {0, 1}; }
    static VectorFixed right() requires(N == 2) { return {1, 0}; }
    // Of length 1, so many degrees from `forward` towards `right`.
    static VectorFixed createFromUnitAngle(double degrees) requires(N == 2) {
        // The remainder takes the sign of the dividend: -30 stays -30 and becomes 330 in the next
        // line. After that the angle is at least 0 and below 360.
        FixedPoint angle = FixedPoint(degrees) % 360;
        if (angle < 0) angle = angle + 360;
        // Only the part within a quarter turn goes through the sine table. 120 degrees leave a
        // rest of 30 and one whole quarter.
        const FixedPoint rest = angle % 90 * FixedPoint::PIOver180F;
        VectorFixed direction(FixedPoint::sin(rest), FixedPoint::cos(rest));
        // Each pass turns by 90 degrees towards `right`, from (x, y) to (y, -x). This is a swap
        // and a negation, so it adds no rounding error.
        for (int quarter = (angle / 90).toInt(); quarter > 0; --quarter)
            direction = {direction.y(), direction.x().inverse()};
        return direction;
    }

    FixedPoint x() const { return parts_[0]; }
    FixedPoint y() const { return parts_[1]; }
    FixedPoint z() const requires(N == 3) { return parts_[2]; }
    FixedPoint magnitude() const {
        // The first call writes to a mutable member without a lock, so threads that share a vector
        // must not make that call at the same time.
        if (!magnitude_) {
            FixedPoint squares;
            for (const FixedPoint part : parts_) squares = squares + part * part;
            magnitude_ = FixedPoint::sqrt(squares);
        }
        return *magnitude_;
    }

    VectorFixed add(const VectorFixed& other) const { return *this + other; }
    VectorFixed multiply(FixedPoint mult) const { return *this * mult; }
    friend VectorFixed operator+(const VectorFixed& a, const VectorFixed& b) {
        // The captured iterator walks b in step with a. It relies on `each` calling one and the
        // same function object once per part, in index order.
        return a.each([at = b.parts_.begin()](FixedPoint part) mutable { return part + *at++; });
    }
    friend VectorFixed operator-(const VectorFixed& a, const VectorFixed& b) {
        return a.each([at = b.parts_.begin()](FixedPoint part) mutable { return part - *at++; });
    }
    friend VectorFixed operator*(const VectorFixed& a, FixedPoint f) {
        return a.each([f](FixedPoint part) { return f * part; });
    }
    friend VectorFixed operator/(const VectorFixed& a, FixedPoint f) {
        return a.each([f](FixedPoint part) { return part / f; });
    }
    // The cached length is left out, since equal vectors may differ in whether it was asked for
    // yet.
    friend bool operator==(const VectorFixed& a, const VectorFixed& b) { return a.parts_ == b.parts_; }
    std::int32_t hash() const {
        std::int32_t hash = 0;
        for (const FixedPoint part : parts_) hash = hash * 31 + part.hash();
        return hash;
    }

private:
    template <class F>
    VectorFixed each(F change) const {
        // Starts with an empty length cache, so the result never inherits the length of the vector
        // it came from.
        VectorFixed changed;
        for (std::size_t i = 0; i < N; ++i) changed.parts_[i] = change(parts_[i]);
        return changed;
    }

    std::array<FixedPoint, N> parts_;
    // Empty until magnitude() is first called; copies and assignments carry it along with the
    // parts it belongs to.
    mutable std::optional<FixedPoint> magnitude_;
};

using Vector2Fixed = VectorFixed<2>;
using Vector3Fixed = VectorFixed<3>;

// The way to the vectors of the scene, whose ground is x and z.
class FixedPointExtension {
public:
    static Vector2 toVector2(const Vector2Fixed& v) { return {v.x().toFloat(), v.y().toFloat()}; }
    // The second part becomes z, and the height y is 0.
    static Vector3 toVector3XZ(const Vector2Fixed& v) { return {v.x().toFloat(), 0, v.y().toFloat()}; }
    static Vector3 toVector3(const Vector3Fixed& v) { return {v.x().toFloat(), v.y().toFloat(), v.z().toFloat()}; }
    static Vector3Fixed toVector3FixedXZ(const Vector2Fixed& v) { return {v.x(), FixedPoint::Zero, v.y()}; }
    // Drops the height, so toVector3FixedXZ gives the same vector back only if y was zero.
    static Vector2Fixed toVector2FixedXZ(const Vector3Fixed& v) { return {v.x(), v.z()}; }
};

}  // namespace primitives
}  // namespace TorqEngine
