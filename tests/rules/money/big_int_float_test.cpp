/*
 * Pins down the arithmetic and the display of money, digit for digit. Amounts are a big integer
 * together with a number of decimals, and results are cut to six decimals at set points, so equal
 * values may be stored in different ways. The tests therefore check the stored digits as well as
 * comparisons, conversions and the text the player sees. Display also depends on a shared option
 * for scientific notation, which has to be set before an amount is formatted.
 */
#include "rules/money/big_int_float.h"

#include "core/errors.h"
#include "rules/texts/options_controller.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

using Amounts = RunningEngine;

// Calculated in big integers, so that even 10 to the power of 2040 is exact, far beyond what a
// double holds.
BigInt power(int exponent) { return boost::multiprecision::pow(BigInt(10), static_cast<unsigned>(exponent)); }

// The mantissa and the number of decimals, which are part of the rules.
std::string digits(const BigIntFloat& number) {
    // For example, "5000000/6" and "5/0" are both five, yet only one of them is the expected form.
    return number.bigInteger.str() + "/" + std::to_string(number.accuracy);
}

}  // namespace

TEST_F(Amounts, ShowTheirFirstThreeDigits) {
    // Digits are cut, never rounded: 9999 is 9.99k. After t the units are pairs of letters, one
    // for every three powers of ten from 15 on. The pair az is the 26th and starts at 90, so 10^92
    // is 100az and 10^93 opens ba. The pair zy starts at 15 + 3 * 674 = 2037; from 2040 on
    // exponents are used in either style.
    const std::tuple<BigInt, const char*, const char*> cases[] = {
        {0, "0", "0"},
        {7, "7", "7"},
        {-999, "-999", "-999"},
        {1000, "1.00k", "1.00e3"},
        {1009, "1.00k", "1.00e3"},
        {9999, "9.99k", "9.99e3"},
        {12345, "12.3k", "1.23e4"},
        {999999, "999k", "9.99e5"},
        {1234567, "1.23m", "1.23e6"},
        {-1234, "-1.23k", "-1.23e3"},
        {power(9), "1.00b", "1.00e9"},
        {power(12), "1.00t", "1.00e12"},
        {15 * power(14), "1.50aa", "1.50e15"},
        {power(92), "100az", "1.00e92"},
        {power(93), "1.00ba", "1.00e93"},
        {power(2039), "100zy", "1.00e2039"},
        {power(2040), "1.00e2040", "1.00e2040"},
    };
    for (const bool scientific : {false, true}) {
        OptionsController::instance()->setPreference(OptionsController::OPTION_SCIENTIFIC_NUMBER, scientific);
        for (const auto& [amount, text, scientificText] : cases)
            EXPECT_EQ(BigIntHelper::toDisplayString(amount), scientific ? scientificText : text);
    }
}

TEST_F(Amounts, ShowDecimalsOnlyWhileTheyAreSmall) {
    // Below 100 a broken number has three digits but at most two decimals, and a whole one has
    // none, even when it is stored with decimals, as 5000000/6 is. From 100 on the decimals are
    // cut off.
    const std::pair<BigIntFloat, const char*> cases[] = {
        {1.5, "1.50"},
        {12.345, "12.3"},
        {99.999, "99.9"},
        {0.25, "0.25"},
        {0.001234, "0.00"},
        {-0.5, "-0.50"},
        {100.5, "100"},
        {99.5, "99.5"},
        {1234.56, "1.23k"},
        {5, "5"},
        {{5000000, 6}, "5"},
        {{15, 1}, "1.50"},
        {BigIntFloat(1.5) * 1, "1.50"},
    };
    for (const auto& [number, text] : cases) EXPECT_EQ(number.toString(), text);
}

TEST(BigIntFloat, CalculatesDigitForDigit) {
    const BigIntFloat zero = 0, five = 5, third(0.333333);
    // Zero leaves the other operand as it is stored, while other sums here are carried to six
    // decimals. Factors are cut to six decimals before they are multiplied: 0.111110888889 becomes
    // 0.111110, and times 5.000000 that gives 555550000000/12. Operands that are equal after the
    // cut divide to a plain 1/0.
    const std::pair<BigIntFloat, const char*> cases[] = {
        {0.7f, "699999/6"},  // a float lies a hair below
        {0.1f, "100000/6"},
        {-0.9f, "-899999/6"},
        {five + zero, "5/0"},
        {zero + five, "5/0"},
        {five + 1, "6000000/6"},
        {zero - BigIntFloat(7, 2), "-7/2"},
        {five - third, "4666667/6"},
        {third * third, "111110888889/12"},
        {third * third * five, "555550000000/12"},  // what lies beyond six decimals was cut off first
        {BigIntFloat(1) / 3, "333333/6"},
        {BigIntFloat(-2) / 3, "-666666/6"},
        {five / BigIntFloat(5000000, 6), "1/0"},
        {BigIntFloat(10000009, 7) / BigIntFloat(10000004, 7), "1/0"},
        {zero / zero, "0/0"},
        {BigIntFloat(-1234567, 6).withAccuracy(2), "-123/2"},
    };
    for (const auto& [number, expected] : cases) EXPECT_EQ(digits(number), expected);
    EXPECT_EQ(BigIntFloat(1e303).accuracy, 0);  // more decimals than a double can hold
    // Zero divided by zero is 0 in the table above, but any other number divided by zero has to
    // fail.
    EXPECT_THROW(five / zero, Error);
    EXPECT_THROW(BigIntFloat(std::nan("")), Error);
    EXPECT_THROW(BigIntFloat(-1e305), Error);
}

TEST(BigIntFloat, ComparesSixDecimals) {
    // These are 1.0000004 and 1.0000009, which differ only in the seventh decimal and so count as
    // equal.
    EXPECT_EQ(BigIntFloat(10000004, 7), BigIntFloat(10000009, 7));
    EXPECT_EQ(BigIntFloat(5), BigIntFloat(5000000, 6));
    // Equal values need equal hashes, however they are stored, or a hashed lookup would miss them.
    EXPECT_EQ(BigIntFloat(5).hash(), BigIntFloat(5000000, 6).hash());
    EXPECT_LT(BigIntFloat(1.000001), BigIntFloat(1.000002));
    EXPECT_LT(BigIntFloat(-3), BigIntFloat(0.5));
    EXPECT_GT(BigIntFloat(power(40)), BigIntFloat(1e39));
}

TEST(BigIntFloat, BecomesWholeNumbersFloatsAndShares) {
    // The fraction is cut towards zero, so -2.9 becomes -2 and not -3.
    EXPECT_EQ(static_cast<BigInt>(BigIntFloat(-2.9)), -2);
    EXPECT_FLOAT_EQ(static_cast<float>(BigIntFloat(12.25)), 12.25f);
    // The largest float is about 3.4e38, so 4e38 is held at that limit instead of becoming
    // infinite.
    EXPECT_EQ(static_cast<float>(BigIntFloat(4 * power(38))), std::numeric_limits<float>::max());
    EXPECT_EQ(static_cast<float>(BigIntFloat(-power(50))), std::numeric_limits<float>::lowest());
    // Shares are held between 0 and 1, and two negative numbers give a positive share. Nothing out
    // of nothing is 0, whereas one out of nothing throws below.
    const std::tuple<int, int, float> shares[] = {{-1, 2, 0.f}, {3, 2, 1.f}, {1, 4, 0.25f},
                                                  {2, 2, 1.f},  {0, 0, 0.f}, {-1, -4, 0.25f}};
    for (const auto& [a, b, share] : shares) EXPECT_EQ(BigIntFloat::divideToFloat01(a, b), share);
    EXPECT_EQ(BigIntFloat::divideToFloat01(1, {1, 12}), 1.f);  // next to nothing is still something
    EXPECT_THROW(BigIntFloat::divideToFloat01(1, 0), Error);
}

TEST_F(Amounts, SmallFiguresHaveNoIdleDecimals) {
    // Here figures are rounded, and zeros at the end are dropped. The float 0.285f lies just below
    // 0.285 and still gives 0.29. A value that rounds to nothing loses its minus sign, and 1.5
    // keeps its decimal even when none are asked for.
    const std::tuple<float, int, const char*> cases[] = {
        {0, 0, "0"},        {3, 2, "3"},       {-40, 0, "-40"},     {1.5f, 2, "1.5"},      {2.001f, 2, "2"},
        {3.25f, 2, "3.25"}, {-0.001f, 2, "0"}, {0.285f, 2, "0.29"}, {1e7f, 6, "10000000"}, {0.3f - 0.2f, 6, "0.1"},
        {1.5f, 0, "1.5"},
    };
    for (const auto& [value, decimals, text] : cases) EXPECT_EQ(FloatHelper::toDisplayString(value, decimals), text);
}
