/*
 * Checks that item ids are read into a multiplier and a duration in minutes, whatever unit the id
 * uses: 1d gives 1440, 2h gives 120.
 */
#include "rules/money/item_id.h"

#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

using ItemIds = SmallTables;

TEST_F(ItemIds, AreRead) {
    const auto boost = BoostInfoManager::get("boost2x30m");
    EXPECT_EQ(boost->boostMultiplier, 2);
    EXPECT_EQ(boost->boostDurationMinutes, 30);
    EXPECT_EQ(BoostInfoManager::get("boost10x1d")->boostDurationMinutes, 1440);
    EXPECT_EQ(InstantCashInfoManager::get("InstantCash2h")->instantCashDurationMinutes, 120);
    // An id that can't be read gives an empty result instead of an exception, and the log tells
    // why.
    for (const char* id : {"gem2x30m", "boost3x45s", "boost", "boost2"}) EXPECT_FALSE(BoostInfoManager::get(id)) << id;
    EXPECT_TRUE(engine::Log::contains("ID: gem2x30m is not a boost item!"));
    EXPECT_TRUE(engine::Log::contains("Boost ID: boost3x45s parsing fail!"));
    EXPECT_FALSE(InstantCashInfoManager::get("InstantCash"));
}
