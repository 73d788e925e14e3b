/*
 * Checks Base64 in both directions on known pairs, and that malformed text raises FormatError.
 */
#include "core/base64.h"

#include <gtest/gtest.h>

#include "core/errors.h"

namespace TorqEngine {

TEST(Base64, CarriesAllBytesAndRefusesEverythingElse) {
    using namespace std::string_literals;
    // The lengths cover both paddings and none. The last entry needs the s suffix, or its zero
    // byte would be lost.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF\0"s, "+/8A"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(toBase64(bytes), text);
        EXPECT_EQ(fromBase64(text), bytes);
    }
    for (const char* text : {"Z", "Zm9v\n", "Zg=a", "Z===", "Zm8-", "===="})
        EXPECT_THROW(fromBase64(text), FormatError);
}

}  // namespace TorqEngine
