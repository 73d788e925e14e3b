// The invasion isn't open to players yet. Here it is, against a backend of its own.

#include "rules/campaigns/invasion_controller.h"

#include "engine/web.h"
#include "tests/rules/campaigns/open_invasion.h"

using namespace Kelmar;

namespace {

using Invasion = OpenInvasion;

}  // namespace

TEST_F(Invasion, IsClosedToPlayers) {
    InvasionController::isOpen = false;
    // The fixture has already made an instance while the invasion was open. It must go, or
    // instance() would have no reason to throw.
    resetProcess();
    // The second call shows that a failed first one leaves no instance behind.
    for (int i = 0; i < 2; ++i) EXPECT_THROW(InvasionController::instance(), NotImplementedError);
}

TEST_F(Invasion, DragonsBreakItsEggsWhetherOneLooksOrNot) {
    // Eleven regions, numbers 5 to 15, in an event that begins in an hour.
    announceEvent(1, 11, 1);
    EXPECT_TRUE(refresh());
    EXPECT_EQ(invasion->regionRecordMap->count(), 11);
    EXPECT_EQ(region(5).eggCount, 20);
    EXPECT_EQ(region(8).eggCount, 10);
    EXPECT_EQ(region(8).toString(), "regionIndex: 8, State: SmallInvasion, monsterCount: 10, monsterHp: 100");
    send(8);  // an hour early: he waits
    const auto event = invasion->invasionRecordSeq->content();
    // Moves the clock to a moment counted from the start of the event, lets the damage up to then
    // be dealt, and returns the hit points left. The moments are absolute, so earlier calls don't
    // add up.
    const auto left = [&](int index, double secondsOfEvent) {
        WallClock::advance(SynchronizedTime::timeUntil(event->startTime()) + TimeSpan::fromSeconds(secondsOfEvent));
        invasion->dealEggDamage(index);
        return region(index).currentTotalEggHp;
    };
    EXPECT_EQ(left(8, -1), 1000);
    // At 2.5 damage a second, 100 seconds take 250 of the 1000 hit points. The other 750 need 300
    // seconds, and 2.5 * 3600 / 100 gives 90 eggs an hour. The hour of waiting before the start
    // did no damage.
    EXPECT_EQ(left(8, 100), 750);
    EXPECT_EQ(region(8).timeUntilWin(), TimeSpan::fromSeconds(300));
    EXPECT_EQ(region(8).eggHatchPerHour().toString(), "90");
    EXPECT_EQ(left(8, 396), 10);
    EXPECT_EQ(tokens(), 0);
    // The eggs are gone after exactly 400 seconds. Looking again at 500 doesn't push the hit
    // points below zero or pay the tokens twice.
    for (const double later : {400, 500}) EXPECT_EQ(left(8, later), 0);
    EXPECT_EQ(tokens(), 5);
    EXPECT_TRUE(region(8).cleared);

    // The dragon is free for another region, and the end of the event is the end of the damage.
    const auto fighter = inventory->dragonMap->at(region(8).dragonList.at(0));
    EXPECT_FALSE(inventory->availableDragonMap->containsKey(fighter->itemID));
    // An empty list calls the dragon back, which is needed even though the region is cleared.
    invasion->regionSelectTower(8, {});
    EXPECT_TRUE(inventory->availableDragonMap->containsKey(fighter->itemID));
    const double end = (event->expiryTime() - event->startTime()).totalSeconds();
    EXPECT_EQ(left(9, end - 40), 1000);
    // Sent 40 seconds before the end, he does 40 * 2.5 = 100 damage. An hour after the end it is
    // still no more.
    invasion->regionSelectTower(9, {fighter});
    for (const double later : {end + 60, end + 3600}) EXPECT_EQ(left(9, later), 900);

    // Its first moment belongs to the event, its last one doesn't.
    WallClock::advance(SynchronizedTime::timeUntil(event->startTime()));
    EXPECT_TRUE(invasion->activeInvasion());
    WallClock::advance(SynchronizedTime::timeUntil(event->expiryTime()));
    EXPECT_FALSE(invasion->activeInvasion());
}

TEST_F(Invasion, WhoeverClearsAllRegionsRisesOnTheLeaderboard) {
    finished(PlayFabController::instance()->updatePlayerDisplayName("Ember"));
    for (int event = 1; event <= 2; ++event) {
        announceEvent(event, 11);
        EXPECT_TRUE(refresh());
        EXPECT_FALSE(refresh());  // it still runs
        EXPECT_EQ(wave(), event);
        // From here the damage is dealt by the schedule while the engine runs; the test doesn't
        // ask for it itself.
        invasion->restartDamageSchedule();
        for (int index = 5; index < 16; ++index) send(index);
        WallClock::advance(TimeSpan::fromHours(1));
        // Waits until the rank has come back from the backend: first place, with the wave as the
        // score.
        EXPECT_TRUE(engine::Engine::runUntil([&] { return invasion->userRank->content() == Pair{1, event}; }));
        EXPECT_EQ(invasion->leaderboardSeq->at(0), (Pair<std::string, int>{"Ember", event}));
        // Three of the eleven regions are heavy: 3 * 20 + 8 * 5 = 100 tokens for each event.
        EXPECT_EQ(tokens(), event * 100);
        WallClock::advance(TimeSpan::fromHours(11));
    }
}

TEST_F(Invasion, TheWaveFollowsWhatWasCleared) {
    int event = 4;  // no wave is higher than the number of the event
    const auto next = [&](int regions) {
        announceEvent(event++, regions);
        EXPECT_TRUE(refresh());
        return wave();
    };
    next(11);
    struct Case {
        int cleared, wave, nextRegions;
    };
    // Clearing 11 raises the wave until it stays at 4, clearing 10 keeps it, and fewer lower it.
    // The number cleared decides, not the share: in the last case 5 of 5 still lowers it from 4 to
    // 3. The third value is the size of the event that follows.
    for (const auto& [cleared, wave, nextRegions] : std::initializer_list<Case>{
             {11, 2, 11}, {11, 3, 11}, {10, 3, 11}, {9, 2, 11}, {11, 3, 11}, {11, 4, 11}, {11, 4, 5}, {5, 3, 11}}) {
        for (int i = 0; i < cleared; ++i) send(5 + i);
        // An hour longer than the event lasts, so the next refresh can begin a new one.
        WallClock::advance(TimeSpan::fromHours(11));
        EXPECT_EQ(next(nextRegions), wave) << "after " << cleared;
    }
}

TEST_F(Invasion, AScoreThatDidNotArriveIsSentAgain) {
    announceEvent(1, 3);
    refresh();
    for (int index = 5; index < 8; ++index) send(index);
    WallClock::advance(TimeSpan::fromHours(1));
    engine::Web::setReachable(false);
    EXPECT_ANY_THROW(finished(invasion->allRegionDealMonsterDamage()));
    // The failed attempt leaves the record unsubmitted, and that makes the next call send the
    // score again. The tokens of the three heavy regions, 3 * 20, are still paid once.
    EXPECT_FALSE(invasion->invasionRecordSeq->content()->submitted);
    engine::Web::setReachable(true);
    EXPECT_EQ(finished(invasion->allRegionDealMonsterDamage()), std::vector{true});
    EXPECT_EQ(tokens(), 60);
}

TEST_F(Invasion, ItsMakersNeedNoEventOfTheBackend) {
    announceEvent(1, 11);
    refresh();
    send(8);
    EXPECT_EQ(inventory->availableDragonMap->count(), 0);
    // Began a minute ago and lasts 30, so it is already running and has ended after another 31
    // minutes. Making it calls back the dragon sent to the earlier event. The 2 given here is
    // shown as wave 3.
    invasion->DEBUG_ManualGenNewInvasion(2, WallClock::now() - TimeSpan::fromMinutes(1), 30);
    EXPECT_EQ(inventory->availableDragonMap->count(), 1);
    EXPECT_EQ(wave(), 3);
    EXPECT_TRUE(invasion->activeInvasion());
    EXPECT_EQ(invasion->regionRecordMap->count(), 11);
    WallClock::advance(TimeSpan::fromMinutes(31));
    EXPECT_TRUE(invasion->invasionEnded());
    invasion->DEBUG_NextInvasion(WallClock::now() + TimeSpan::fromMinutes(5), 30);
    EXPECT_TRUE(invasion->isPreparation());
    EXPECT_EQ(wave(), 3);
    EXPECT_EQ(invasion->regionRecordMap->count(), 11);
}

TEST_F(Invasion, TheCountdownLeadsToTheNextEvent) {
    announceEvent(1, 3, 2);
    refresh();
    // The hours add up from call to call: the clock stands at 1, 3 and 13 hours.
    const auto hours = [this](double passed) {
        WallClock::advance(TimeSpan::fromHours(passed));
        return invasion->getCountDownDate().totalHours();
    };
    // The event runs from hour 2 to hour 12. The countdown leads first to its start, then to its
    // end (12 - 3 = 9), and after that to hour 24 (24 - 13 = 11).
    EXPECT_NEAR(hours(1), 1, 0.01);
    EXPECT_NEAR(hours(2), 9, 0.01);
    EXPECT_NEAR(hours(10), 11, 0.01);
}
