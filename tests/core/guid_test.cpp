/*
 * Checks that a Guid can be read from its usual spellings, is written in a single one, and differs
 * when made at random.
 */
#include "core/guid.h"

#include <gtest/gtest.h>

namespace TorqEngine {
namespace {

TEST(Guid, ReadsEveryUsualFormAndWritesOne) {
    const std::string text = "0f8fad5b-d9cb-469f-a165-70867728950e";
    const Guid guid{0x0f8fad5bd9cb469f, 0xa16570867728950e};
    for (const std::string& form :
         {text, "{" + text + "}", "(" + text + ")", std::string("0F8FAD5BD9CB469FA16570867728950E")}) {
        ASSERT_TRUE(Guid::parse(form)) << form;
        EXPECT_EQ(*Guid::parse(form), guid) << form;
    }
    EXPECT_EQ(guid.toString(), text);
    EXPECT_EQ(Guid{}.toString(), "00000000-0000-0000-0000-000000000000");
    // A dash in the wrong place, braces without dashes and a foreign letter are refused, and so is
    // a leading plus, which common number parsers would accept.
    for (const char* wrong :
         {"", "0f8fad5b", "0f8fad5bd-9cb-469f-a165-70867728950e", "{0F8FAD5BD9CB469FA16570867728950E}",
          "0f8fad5b-d9cb-469f-a165-70867728950g", "+f8fad5b-d9cb-469f-a165-70867728950e"})
        EXPECT_FALSE(Guid::parse(wrong)) << wrong;
}

TEST(Guid, RandomOnesDiffer) {
    const Guid made = Guid::make();
    EXPECT_NE(made, Guid::make());
    // Index 14 opens the third group, where a random UUID carries its version number, 4.
    EXPECT_EQ(made.toString()[14], '4');
}

}  // namespace
}  // namespace TorqEngine
