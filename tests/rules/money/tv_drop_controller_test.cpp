/*
 * Checks the television that gives a boost for a watched ad. It comes after enough seconds of
 * play, or at once with dropTV(), and has an entry for each world in tvMap. Watching takes it from
 * one world, while reset() takes it from both.
 */
#include "rules/money/tv_drop_controller.h"

#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

class Television : public OwnedThings {
protected:
    Television() { drops->initAfterLoad(); }
    bool there(const std::string& mapID = "1") const { return drops->tvMap->at(mapID).hasTV; }
    static void play(int seconds) { steps(seconds, 1); }

    const Ref<TVDropController> drops = TVDropController::instance();
};

}  // namespace

TEST_F(Television, ComesEveryTenMinutesOfPlayToAllWorlds) {
    // 598 seconds are just short of the 600, and 3 more are just past them. After reset() the
    // count has to begin at zero again.
    play(598);
    EXPECT_FALSE(there());
    play(3);
    EXPECT_TRUE(there() && there("2"));
    drops->reset();  // its time is over
    EXPECT_FALSE(there() || there("2"));
    play(598);
    EXPECT_FALSE(there());
    play(3);
    EXPECT_TRUE(there());
}

TEST_F(Television, StaysForAShortAbsenceOnly) {
    drops->dropTV();
    drops->checkNewSession(TimeSpan::fromSeconds(89));
    EXPECT_TRUE(there());
    drops->checkNewSession(TimeSpan::fromSeconds(90));
    EXPECT_FALSE(there());
}

TEST_F(Television, GivesTheBoostThatItShowsButForTheFirstOne) {
    const auto boosts = [this](int multiplier, int seconds) {
        const auto* item = inventory->boostItemMap->tryGetValue({multiplier, seconds});
        return item ? (*item)->quantity : 0;
    };
    drops->dropTV();
    // The first reward is ten times for 60 seconds. Only world 1 loses its television by it.
    drops->watchedAdAndGiveBoost("1");
    EXPECT_EQ(boosts(10, 60), 1);
    EXPECT_FALSE(there());
    EXPECT_TRUE(there("2"));
    std::set<std::pair<int, int>> kinds;
    // The kind changes from drop to drop; 200 rounds are enough for all four to turn up if they
    // are about equally likely.
    for (int i = 0; i < 200; ++i) {
        drops->dropTV();
        // This has to be a copy, since watching changes the entry in the map.
        const TVRecord tv = drops->tvMap->at("1");
        const int before = boosts(tv.boostMultiplier, tv.boostDuration);
        drops->watchedAdAndGiveBoost("1");
        EXPECT_EQ(boosts(tv.boostMultiplier, tv.boostDuration), before + 1);
        kinds.emplace(tv.boostMultiplier, tv.boostDuration);
    }
    for (const auto& kind : {std::pair{5, 60}, std::pair{5, 600}, std::pair{10, 60}, std::pair{10, 600}})
        EXPECT_TRUE(kinds.contains(kind)) << kind.first << " " << kind.second;
}
