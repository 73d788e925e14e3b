/*
 * Checks that boosts and instant cash are described by their IDs alone, and that a boost's active
 * time includes its start and excludes its end.
 */
#include "rules/money/boost.h"

#include "rules/money/instant_cash.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

using BoostIds = SmallTables;

TEST_F(BoostIds, AreRead) {
    const auto boost = BoostInfoManager::get("boost2x30m");
    // The number before the x is the multiplier, and the rest is a duration converted to minutes,
    // so 1d gives 1440.
    EXPECT_EQ(boost->boostMultiplier, 2);
    EXPECT_EQ(boost->boostDurationMinutes, 30);
    EXPECT_EQ(BoostInfoManager::get("boost10x1d")->boostDurationMinutes, 1440);
    EXPECT_EQ(InstantCashInfoManager::get("InstantCash2h")->instantCashDurationMinutes, 120);
    // A wrong prefix, seconds as the unit, or a missing part yields no boost and no exception; the
    // log tells the first two apart.
    for (const char* id : {"gem2x30m", "boost3x45s", "boost", "boost2"}) EXPECT_FALSE(BoostInfoManager::get(id)) << id;
    EXPECT_TRUE(engine::Log::contains("ID: gem2x30m is not a boost item!"));
    EXPECT_TRUE(engine::Log::contains("Boost ID: boost3x45s parsing fail!"));
    EXPECT_FALSE(InstantCashInfoManager::get("InstantCash"));
}

TEST_F(BoostIds, RunFromTheirFirstMomentUntilTheirLast) {
    const BoostMultiplierRecord boost(2, 60, BoostType::Normal);
    const DateTime now = WallClock::now();
    EXPECT_TRUE(boost.isBoostActive(now));
    EXPECT_FALSE(boost.isBoostActive(now + TimeSpan::fromSeconds(60)));
}
