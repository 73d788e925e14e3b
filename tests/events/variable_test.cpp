/*
 * Checks values that tell their handlers about assignments, and the arithmetic of the numeric
 * kinds. Handlers are either kept by the variable itself or tied to a handle the caller holds, and
 * the two are removed in different ways. Assignments made from within a handler keep the order
 * that the event tests describe.
 */
#include "events/variable.h"

#include <gmock/gmock.h>

#include "tests/core/log_capture.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Variable, TellsEveryAssignment) {
    const auto level = make<Variable<int>>(5);
    std::vector<int> heard, elsewhere;
    level->handle([&](int value) { heard.push_back(value); });
    const auto handle = level->explicitHandle([&](int value) { elsewhere.push_back(value); });
    EXPECT_EQ(level->getValue(), 5);
    EXPECT_THAT(heard, IsEmpty());
    // Assigning the value it already has is still told, so 5 is heard. The silent change to 6 is
    // not, but the assignment of 6 after it is.
    level->setValue(5);
    level->setValueNoTrigger(6);
    EXPECT_EQ(level->getValue(), 6);
    level->setValue(6);
    EXPECT_THAT(heard, ElementsAre(5, 6));

    // Ends the handlers the variable keeps itself. The one with its own handle goes on until
    // `clear`.
    level->unhandle();
    level->setValue(7);
    EXPECT_THAT(heard, ElementsAre(5, 6));
    EXPECT_THAT(elsewhere, ElementsAre(5, 6, 7));
    level->clear();
    level->setValue(8);
    EXPECT_THAT(elsewhere, ElementsAre(5, 6, 7));
}

TEST(Variable, EveryHandlerHearsEveryValueInOrder) {
    const LogCapture log;
    Variable<std::string> name;
    std::string heard;
    name.handle([&](const std::string& value) {
        // The second handler hears "egg" before "dragon" is told, so nobody gets the newer value
        // first.
        if (value == "egg") name.setValue("dragon");
    });
    name.handle([&](const std::string& value) { heard += value + ";"; });
    name.setValue("egg");
    EXPECT_EQ(heard, "egg;dragon;");
    EXPECT_EQ(name.getValue(), "dragon");
}

TEST(Variable, AHandlerMayDropTheVariable) {
    Ref<Variable<int>> last = make<Variable<int>>(0);
    last->handle([&](int) { last = nullptr; });
    last->setValue(1);
    EXPECT_EQ(last, nullptr);
}

TEST(NumberVariable, AddingTwoChangesTheFirst) {
    VariableInt a(1), b(2);
    std::vector<int> heard;
    a.handle([&](int value) { heard.push_back(value); });
    // With another variable on the right the left one is changed and returned, here to 3, and its
    // handlers hear it. With a plain number the result is a plain number and the variable stays at
    // 3.
    EXPECT_EQ(&(a + b), &a);
    EXPECT_EQ(a - 2, 1);
    EXPECT_EQ(a + 2.5, 5.5);
    EXPECT_THAT(heard, ElementsAre(3));
    EXPECT_EQ(&(a - b), &a);
    EXPECT_EQ(a.getValue(), 1);
    EXPECT_EQ(b.getValue(), 2);
}

TEST(NumberVariable, LongValuesReadAsDoubles) {
    // One more than 2^53, the first whole number a double cannot hold. Adding an integer stays
    // exact, while subtracting goes through the double and starts from 2^53.
    constexpr std::int64_t big = (std::int64_t{1} << 53) + 1;
    const VariableLong a(big);
    EXPECT_EQ(static_cast<double>(a), 0x1p53);
    EXPECT_EQ(a + 1, big + 1);
    EXPECT_EQ(a - 1, 0x1p53 - 1);
}

}  // namespace
}  // namespace TorqEngine
