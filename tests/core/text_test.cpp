/*
 * Checks the conversion between UTF-8 strings and 16-bit units, the repair of invalid bytes, and
 * numbers going to text and back. Lengths and hashes are counted in 16-bit units although strings
 * are held as bytes. The parsing tests look as much at what is refused as at what is taken.
 */
#include "core/text.h"

#include <gtest/gtest.h>

#include <cmath>

#include "core/parse.h"

namespace TorqEngine {
namespace {

const std::string dragon = "龍🐉é!";  // three bytes, four, two and one

TEST(Text, CountsAndHashes16BitUnits) {
    // The ten bytes make five units, as the second character needs a pair of them.
    EXPECT_EQ(textLength(dragon), 5u);
    EXPECT_EQ(toUnits(dragon), u"龍🐉é!");
    EXPECT_EQ(fromUnits(u"龍🐉é!"), dragon);
    // Each step multiplies by 31 and adds the next unit: for "abc", 97 * 31 + 98 = 3105, then 3105
    // * 31 + 99 = 96354. The seven z's overflow and wrap at 32 bits.
    const std::pair<std::string, std::int32_t> hashes[] = {
        {"", 0}, {"abc", 96354}, {"é", 0xE9}, {"🐉", 0xD83D * 31 + 0xDC09}, {"zzzzzzz", 215481018}};
    for (const auto& [text, hash] : hashes) EXPECT_EQ(textHash(text), hash) << text;
}

TEST(Text, WhatIsNoTextIsReplacedByteByByte) {
    const std::string mark = "\uFFFD";
    const std::pair<std::string, std::string> cases[] = {
        {dragon, dragon},
        {"a\xFFz", "a" + mark + "z"},
        {"\xC0\x80", mark + mark},                        // a longer form than needed
        {"\xED\xA0\x80", mark + mark + mark},             // half of a pair
        {"\xF4\x90\x80\x80", mark + mark + mark + mark},  // beyond the last character
        {"\xE9\xBE", mark + mark},                        // cut off
    };
    for (const auto& [bytes, valid] : cases) EXPECT_EQ(validText(bytes), valid);
    // The x keeps the two halves from forming a pair, so each becomes a mark of its own.
    EXPECT_EQ(fromUnits(std::u16string{0xD83D, u'x', 0xDC09}), mark + "x" + mark);
}

// Whole numbers stay plain at 15 digits and turn to an exponent at 1e15; an exponent has at least
// two digits.
TEST(Text, NumbersLookAsAPersonWouldWriteThem) {
    const std::pair<double, const char*> cases[] = {{0, "0"},
                                                    {-2.5, "-2.5"},
                                                    {0.1, "0.1"},
                                                    {100000, "100000"},
                                                    {123456789012345, "123456789012345"},
                                                    {1e15, "1e+15"},
                                                    {0.00001, "0.00001"},
                                                    {1e-7, "1e-07"},
                                                    {NAN, "NaN"},
                                                    {-INFINITY, "-Infinity"}};
    for (const auto& [number, text] : cases) EXPECT_EQ(numberText(number), text);
    // Widened to a double first, this would show the float's error in further digits.
    EXPECT_EQ(numberText(0.1f), "0.1");
}

TEST(Parse, TakesNumbersAndNothingElse) {
    EXPECT_EQ(parseInt(" +12 "), 12);
    // Written as a difference because 2147483648 does not fit in an int, even with a minus before
    // it.
    EXPECT_EQ(parseInt("-2147483648"), -2147483647 - 1);
    for (const char* text : {"", " ", "1.0", "0x1", "2147483648", "+-1", "1 2", "1,000"})
        EXPECT_FALSE(parseInt(text)) << text;
    EXPECT_EQ(parseFloat("1,234.5e1"), 12345.0f);
    EXPECT_EQ(parseFloat(" -.5"), -0.5f);
    // 1e99 is refused because it exceeds a float, and "1.2,3" because a comma may not follow the
    // point.
    for (const char* text : {"", "nan", "inf", "1.2.3", "1e99", "0x10", "1.2,3", "-"})
        EXPECT_FALSE(parseFloat(text)) << text;
}

}  // namespace
}  // namespace TorqEngine
