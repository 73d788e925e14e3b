/*
 * Checks random draws by shares by drawing many times and comparing the counts with what the
 * shares promise. The bounds of 250 in 10,000 draws are at least five standard deviations wide, so
 * chance alone hardly ever breaks them.
 */
#include "rules/items/random_draw.h"

#include <gtest/gtest.h>

using namespace Kelmar;

namespace {

struct Offer {
    std::string name;
    double share;
};

// The try block is inside the loop, so a draw that finds nothing counts as "none" and the
// remaining draws still take place.
std::map<std::string, int> drawn(const std::vector<Offer>& pool, int times) {
    std::map<std::string, int> counts;
    for (int i = 0; i < times; ++i) try {
            ++counts[RandomPoolDrawer::drawRandom(pool, &Offer::share).name];
        } catch (const ArgumentError&) {
            ++counts["none"];
        }
    return counts;
}

}  // namespace

TEST(RandomDraws, FollowTheShares) {
    auto counts = drawn({{"common", 0.7}, {"rare", 0.3}, {"never", 0}}, 10'000);
    EXPECT_NEAR(counts["common"], 7'000, 250);
    EXPECT_NEAR(counts["rare"], 3'000, 250);
    EXPECT_EQ(counts["never"] + counts["none"], 0);
    // Ten tenths are a little less than 1 for a computer.
    EXPECT_EQ(drawn(std::vector<Offer>(10, {"egg", 0.1f - 1e-9f}), 10'000)["none"], 0);
}

TEST(RandomDraws, FavourNobodyByItsPlaceAndFailWhenSharesAreMissing) {
    // The shares add up to 2, so a walk that always began at the first offer would never reach the
    // second.
    auto full = drawn({{"first", 1}, {"second", 1}}, 10'000);
    EXPECT_NEAR(full["first"], 5'000, 250);
    auto half = drawn({{"a", 0.2}, {"b", 0.3}}, 10'000);
    EXPECT_NEAR(half["none"], 5'000, 250);
    EXPECT_EQ(drawn({}, 3)["none"], 3);
    EXPECT_EQ(RandomPoolDrawer::drawRandomMultiple(std::vector<Offer>{{"egg", 1}}, &Offer::share, 3).size(), 3u);
    // An entry with share 0 is never drawn, and the same entry may be drawn repeatedly. The
    // expected vector is three ones, not the pair 3 and 1.
    EXPECT_EQ(RandomPoolDrawer::drawIndexMultiple({0, 1}, 3), std::vector<std::size_t>(3, 1));
    EXPECT_THROW(RandomPoolDrawer::drawIndexMultiple({}, 1), ArgumentError);
    EXPECT_THROW(RandomPoolDrawer::drawRandomMultiple(std::vector<Offer>(), &Offer::share, 1), ArgumentError);
}
