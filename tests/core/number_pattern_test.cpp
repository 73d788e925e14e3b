/*
 * Runs formatNumber over tables that pair a number and a pattern with the text expected of them,
 * first for doubles, then for floats and last for BigInt. A pattern is a letter with an optional
 * digit count, such as D3, or a picture made of 0, # and commas. One check serves a whole table,
 * so its message names the number and the pattern.
 */
#include "core/number_pattern.h"

#include <gtest/gtest.h>

#include <cmath>

namespace TorqEngine {
namespace {

// Halves go away from zero, so 0.125 under F2 gives 0.13. A number that rounds to zero loses its
// minus sign: -0.001 gives 0.00.
TEST(FormatNumber, FollowsThePattern) {
    struct Case {
        double number;
        const char* pattern;
        const char* text;
    };
    for (const auto& [number, pattern, text] : {
             Case{5, "D3", "005"},
             {-5, "D3", "-005"},
             {1234, "D2", "1234"},
             {1.005, "F2", "1.01"},
             {0.125, "F2", "0.13"},
             {-0.001, "F2", "0.00"},
             {2, "F", "2.00"},
             {1e21, "F0", "1000000000000000000000"},
             {1234567.5, "N0", "1,234,568"},
             {999.5, "N0", "1,000"},
             {-1234.5, "N1", "-1,234.5"},
             {1.25, "0.#", "1.3"},
             {1, "0.#", "1"},
             {1.5, "0.00", "1.50"},
             {0, "#,##0", "0"},
             {1234567, "#,##0", "1,234,567"},
             {0, "#", ""},
             {0.256, "0%", "26%"},
             {0.5, "0.0 %", "50.0 %"},
             {7, "x0", "x7"},
             {5, "000", "005"},
             {1.5, "", "1.5"},
             {1.5, "days", "1.5"},
             {NAN, "F2", "NaN"},
         })
        EXPECT_EQ(formatNumber(number, pattern), text) << number << " as " << pattern;
}

// The nearest float to 0.35 lies slightly below it, yet F1 must give 0.4: the half is looked for
// in the shortest text, not in the stored bits.
TEST(FormatNumber, RoundsWhatTheShortestTextSays) {
    struct Case {
        float number;
        const char* pattern;
        const char* text;
    };
    for (const auto& [number, pattern, text] : {
             Case{0.285f, "P0", "29%"},
             {1.005f, "F2", "1.01"},
             {2.675f, "0.##", "2.68"},
             {0.35f, "F1", "0.4"},
             {16777216.0f, "N0", "16,777,216"},
             {-1.15f, "F1", "-1.2"},
         })
        EXPECT_EQ(formatNumber(number, pattern), text) << number << " as " << pattern;
}

// Thirty digits are more than a double can hold, so a detour through one would change the tail.
TEST(FormatNumber, KeepsEveryDigitOfBigNumbers) {
    const BigInt money("-123456789012345678901234567890");
    EXPECT_EQ(formatNumber(money, "N0"), "-123,456,789,012,345,678,901,234,567,890");
    EXPECT_EQ(formatNumber(money, "F2"), "-123456789012345678901234567890.00");
    EXPECT_EQ(formatNumber(BigInt(3), "0%"), "300%");
    EXPECT_EQ(formatNumber(BigInt(3), "0.##"), "3");
}

}  // namespace
}  // namespace TorqEngine
