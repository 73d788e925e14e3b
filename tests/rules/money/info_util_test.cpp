/*
 * Checks the readers of table texts: one splits a command into its name and arguments, another
 * turns a number into a whole amount. Each runs through a list of texts with the expected result.
 */
#include "rules/money/info_util.h"

#include <gtest/gtest.h>

using namespace Kelmar;

TEST(Commands, SplitIntoTheirNameAndArguments) {
    // Only commas outside inner brackets separate, so B(1,2) stays in one piece. Spaces vanish
    // even inside a number. Empty brackets hold one empty argument, unclosed ones give none, and
    // what follows the first closed pair is ignored.
    const std::tuple<const char*, const char*, std::vector<std::string>> cases[] = {
        {"A(B(1,2),3)", "A", {"B(1,2)", "3"}},
        {"Currency( Soft0 , 1 000 )", "Currency", {"Soft0", "1000"}},
        {"A()", "A", {""}},
        {"A(x,,y)", "A", {"x", "", "y"}},
        {"A(x", "A", {}},
        {"A(1)B(2)", "A", {"1"}},
        {"nothing", "", {}},
    };
    for (const auto& [text, name, arguments] : cases) {
        const auto command = InfoUtil::parseCommand(text);
        EXPECT_EQ(command.name, name);
        EXPECT_EQ(command.arguments, arguments) << text;
    }
    EXPECT_EQ(InfoUtil::extractKey(InfoUtil::genKey("DamageMultiplier", 3)),
              (std::vector<std::string>{"DamageMultiplier", "3"}));
}

TEST(Commands, TakeOnlyWholeAmounts) {
    const std::pair<const char*, const char*> cases[] = {{"2500", "2500"},
                                                         {"007", "7"},
                                                         {"0", "0"},
                                                         {"2.5e9", "2500000000"},
                                                         {"1e15", "1000000000000000"},
                                                         {"2.50E1", "25"},
                                                         {"30e-1", "3"},
                                                         {"4.00", "4"},
                                                         {"0.0", "0"}};
    for (const auto& [text, amount] : cases) EXPECT_EQ(InfoUtil::parseAmount(text).str(), amount) << text;
    // The value decides, not the notation: 30e-1 is 3 and accepted above, 1.25e1 is 12.5 and
    // refused. 1e999999 is whole and refused all the same.
    for (const char* text : {"", "2.5", "1.25e1", "-3", "+3", "1,000", "e5", "5e", "0x10", "1e999999", "."})
        EXPECT_THROW(InfoUtil::parseAmount(text), FormatError) << text;
}
