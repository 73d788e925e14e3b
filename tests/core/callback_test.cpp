/*
 * Checks that a running callable may overwrite or clear the variable that holds it and still use
 * its captures.
 */
#include "core/callback.h"

#include <gtest/gtest.h>

namespace TorqEngine {
namespace {

TEST(Callback, MayEmptyOrReplaceTheVariableItWasCalledFrom) {
    const auto data = std::make_shared<std::string>("still here");
    std::string heard;
    Procedure<> act = [&, data] {
        // Replaces the running callable; the next line still reads its captured data.
        act = [&] { heard += ", next"; };
        heard += *data;
    };
    act();
    act();
    EXPECT_EQ(heard, "still here, next");

    Function<int, std::string> name = [&, data](int) {
        name = nullptr;
        return *data;
    };
    EXPECT_EQ(name(1), "still here");
    EXPECT_FALSE(name);
    // Both callables have released their copies of the pointer.
    EXPECT_EQ(data.use_count(), 1);
}

}  // namespace
}  // namespace TorqEngine
