/*
 * Checks the named random sequences: that a seed repeats them, that one name does not disturb
 * another, and that numbers keep to their limits. Fixed seeds make even the statistical checks
 * come out the same on each run.
 */
#include "core/random.h"

#include <gmock/gmock.h>

#include <set>

namespace TorqEngine {
namespace {

// Makes a new Random on each call, so a sequence that goes on from one call to the next must be
// kept by name outside the object.
std::vector<std::int64_t> draw(std::string_view name, int count) {
    std::vector<std::int64_t> numbers;
    for (Random random(name); count > 0; --count) numbers.push_back(random.below(1'000'000));
    return numbers;
}

TEST(Random, ARunCanBeRepeatedAndNoFeatureMovesAnother) {
    Random::seed(7);
    const auto eggs = draw("eggs", 5);
    Random::seed(7);
    draw("dragons", 3);
    EXPECT_EQ(draw("eggs", 5), eggs);
    EXPECT_NE(draw("eggs", 5), eggs);  // the sequence goes on
    Random::seed(8);
    EXPECT_NE(draw("eggs", 5), eggs);
    Random::seed(7);
    EXPECT_EQ(draw("eggs", 5), eggs);
}

TEST(Random, KeepsWithinItsLimitsAndReachesThem) {
    Random::seed(3);
    Random random("limits");
    std::set<std::int64_t> seen;
    for (int i = 0; i < 500; ++i) seen.insert(random.between(-2, 3));
    EXPECT_THAT(seen, testing::ElementsAre(-2, -1, 0, 1, 2, 3));
    for (int i = 0; i < 1000; ++i) {
        const double unit = random.unit();
        ASSERT_TRUE(unit >= 0 && unit < 1);
        const float between = random.between(2.0f, 3.0f);
        ASSERT_TRUE(between >= 2 && between <= 3);
    }
    EXPECT_EQ(random.below(0) + random.below(1) + random.below(-5), 0);
    EXPECT_EQ(random.between(4, 4), 4);
    // The span of 2^64 values does not fit in 64 bits; the call has only to return.
    random.between(INT64_MIN, INT64_MAX);
}

TEST(Random, EveryOrderIsAsLikely) {
    Random::seed(11);
    Random random("shuffle");
    std::map<std::vector<int>, int> orders;
    for (int i = 0; i < 6000; ++i) {
        std::vector<int> list = {1, 2, 3};
        random.shuffle(list);
        ++orders[list];
    }
    EXPECT_EQ(orders.size(), 6u);
    // Six orders in 6000 shuffles make 1000 each, with a standard deviation near 29, so 150 leaves
    // ample room.
    for (const auto& [order, times] : orders) EXPECT_NEAR(times, 1000, 150);
}

}  // namespace
}  // namespace TorqEngine
