#include "core/vectors.h"

#include <gtest/gtest.h>

namespace TorqEngine {
namespace {

void expectNear(Vector3 a, Vector3 b) {
    EXPECT_NEAR((a - b).length(), 0, 1e-3f) << a.toString() << " and " << b.toString();
}

TEST(Quaternion, TurnsCounterClockwise) {
    expectNear(Quaternion::fromAngles({0, 0, 90}) * Vector3(1, 0), {0, 1});
    expectNear(Quaternion::fromAngles({90, 0, 0}) * Vector3(0, 1), {0, 0, 1});
    expectNear(Quaternion::fromAngles({0, 90, 0}) * Vector3(0, 0, 1), {1, 0, 0});
    const Quaternion turn = Quaternion::fromAngles({10, 20, 30});
    expectNear(turn.inverse() * (turn * Vector3(1, 2, 3)), {1, 2, 3});
}

TEST(Quaternion, ItsAnglesMakeTheSameTurnAgain) {
    for (const Vector3 angles :
         {Vector3(0, 0, 0), Vector3(10, 20, 30), Vector3(-80, 170, -120), Vector3(90, 40, 0), Vector3(-90, 40, 25)}) {
        const Quaternion turn = Quaternion::fromAngles(angles);
        const Quaternion again = Quaternion::fromAngles(turn.angles());
        for (const Vector3 axis : {Vector3(1, 0), Vector3(0, 1), Vector3(0, 0, 1)})
            expectNear(turn * axis, again * axis);
    }
}

TEST(Colour, ReadsWhatItWrites) {
    for (const char* text : {"#FF8000", "#01020304", "#FFFFFF"})
        EXPECT_EQ(Colour::parse(text).value().toString(), text);
    EXPECT_EQ(Colour::parse("#ff8000ff"), Colour::parse("#FF8000"));
    for (const char* text : {"", "FF8000", "#FF80", "#GG0000", "#-10000", "#+10000"})
        EXPECT_FALSE(Colour::parse(text)) << text;
}

}  // namespace
}  // namespace TorqEngine
