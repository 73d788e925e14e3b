/*
 * Pins the fixed-point arithmetic to exact encoded bits, where 4096 stands for 1, and then checks
 * the vectors built on it. The first table fixes rounding, division by zero, overflow and the
 * angle functions, whose results are approximations and are expected bit for bit. The vector tests
 * allow for that by comparing signs or a small tolerance.
 */
#include "core/toolbox/fixed_point.h"

#include <gtest/gtest.h>

namespace TorqEngine {
namespace {

// Takes raw bits, not a number: encoded(8192) is 2.
FixedPoint encoded(std::int64_t value) { return FixedPoint::createFromEncodedLong(value); }

// Halves go to the even neighbour, so 2.5 steps become 2 and 3.5 become 4. Division by zero gives
// 0, and a remainder by zero gives the left side back. The least value divided by the encoded -1
// would overflow 64 bits, and 0 is expected. Roots are cut off: the root of 2 is 5792.6 steps and
// gives 5792. The tangent is sine over cosine: at 6434, a quarter turn, 4086 * 4096 / 214 gives
// 78206.
TEST(FixedPoint, GivesTheSameBitsEverywhere) {
    using F = FixedPoint;
    const auto least = encoded(std::numeric_limits<std::int64_t>::min());
    const struct {
        int line;
        FixedPoint result;
        std::int64_t bits;
    } cases[] = {
        {__LINE__, F(2.5 / 4096), 2},
        {__LINE__, F(3.5 / 4096), 4},
        {__LINE__, F(-2.5 / 4096), -2},
        {__LINE__, F::One / F::Zero, 0},
        {__LINE__, encoded(5) % F::Zero, 5},
        {__LINE__, F::One * 3, 12288},
        {__LINE__, 3 / F::One, 12288},
        {__LINE__, 7 % encoded(8192), 4096},
        {__LINE__, least / encoded(-1), 0},
        {__LINE__, least % encoded(-1), 0},
        {__LINE__, F::sqrt(0), 0},
        {__LINE__, F::sqrt(4), 8192},
        {__LINE__, F::sqrt(2), 5792},
        {__LINE__, F::sqrt(100), 40960},
        {__LINE__, F::sqrt(1000), 129526},
        {__LINE__, F::sin(0), 0},
        {__LINE__, F::sin(encoded(41)), 35},
        {__LINE__, F::sin(encoded(81)), 35},
        {__LINE__, F::sin(encoded(2048)), 1922},
        {__LINE__, F::sin(1), 3434},
        {__LINE__, F::sin(encoded(6434)), 4086},
        {__LINE__, F::sin(F::PI), 214},
        {__LINE__, F::sin(encoded(19302)), -4095},
        {__LINE__, F::sin(F::TwoPIF), -357},
        {__LINE__, F::sin(-1), -3616},
        {__LINE__, F::cos(0), 4086},
        {__LINE__, F::cos(encoded(6434)), 214},
        {__LINE__, F::tan(0), 0},
        {__LINE__, F::tan(encoded(6434)), 78206},
        {__LINE__, F::asin(0), 1},
        {__LINE__, F::asin(0.5), 2147},
        {__LINE__, F::asin(1), 6434},
        {__LINE__, F::asin(-1), -6434},
        {__LINE__, F::atan(1), 3218},
        {__LINE__, F::atan(10), 6020},
        {__LINE__, F::atan(0), 1},
        {__LINE__, F::atan2(1, 0), 6434},
        {__LINE__, F::atan2(-1, 0), -6434},
        {__LINE__, F::atan2(0, -1), 12867},
        {__LINE__, F::atan2(1, -1), 9650},
        {__LINE__, F::atan2(-1, -1), -9650},
        {__LINE__, F::atan2(0, 0), 0},
    };
    // The cases share this one check, so each carries the place where it was written for the
    // message.
    for (const auto& [line, result, bits] : cases) EXPECT_EQ(result.encodedValue(), bits) << "line " << line;
    // The fraction is dropped downwards and not towards zero.
    EXPECT_EQ(F(-1.5).toInt(), -2);
    EXPECT_EQ(F(1.5).toInt(), 1);
    EXPECT_THROW(F::sqrt(encoded(-1)), ArithmeticError);
    // One step above 1, where the arcsine has no value.
    EXPECT_THROW(F::asin(encoded(4097)), ArithmeticError);
}

// Angles run clockwise from the y axis: 0 degrees points to (0, 1) and 90 to (1, 0). Whole turns
// added or taken away must not change the direction.
TEST(FixedPoint, VectorsTurnByAnyAngle) {
    const Vector2Fixed diagonal = Vector2Fixed::createFromUnitAngle(45);
    EXPECT_GT(diagonal.x(), 0);
    EXPECT_GT(diagonal.y(), 0);
    const struct {
        double degrees;
        int x, y;
    } cases[] = {{0, 0, 1}, {60, 1, 1}, {90, 1, 0}, {150, 1, -1}, {180, 0, -1}, {270, -1, 0}, {300, -1, 1}};
    // Small leftovers count as zero: the sine of PI in the table above is 214 steps, about 0.05.
    // The slanted angles have parts of about 0.5 or more, well clear of 0.2.
    const auto sign = [](FixedPoint f) { return f > 0.2 ? 1 : f < -0.2 ? -1 : 0; };
    for (const auto& [degrees, x, y] : cases)
        for (const double turns : {-720, -360, 0, 360}) {
            const auto direction = Vector2Fixed::createFromUnitAngle(degrees + turns);
            EXPECT_EQ(sign(direction.x()), x) << degrees + turns;
            EXPECT_EQ(sign(direction.y()), y) << degrees + turns;
        }
}

TEST(FixedPoint, VectorsCompareByTheirPartsAlone) {
    const Vector3Fixed a(2, 3, 6), b = Vector3Fixed(1, 1, 3) * 2 + Vector3Fixed(0, 1, 0);
    // The squares 4 + 9 + 36 make 49. Only a is asked for its magnitude before the comparison, so
    // nothing the question may leave behind can count in equality or hash.
    EXPECT_NEAR(a.magnitude().toFloat(), 7, 0.001);
    EXPECT_EQ(a, b);
    EXPECT_EQ(hashOf(a), hashOf(b));
    EXPECT_NE(a, a - Vector3Fixed(0, 0, 1));
    EXPECT_EQ(Vector2Fixed::forward() + Vector2Fixed::right(), Vector2Fixed::one() - Vector2Fixed::zero());
    // Half of a is (1, 1.5, 3); the way through two dimensions drops the middle part, which comes
    // back as 0.
    EXPECT_EQ(FixedPointExtension::toVector3XZ(FixedPointExtension::toVector2FixedXZ(a / 2)), Vector3(1, 0, 3));
}

}  // namespace
}  // namespace TorqEngine
