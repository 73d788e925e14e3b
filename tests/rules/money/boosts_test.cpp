/*
 * Runs boosts against a moving clock and checks both the current multiplier and the idle cash it
 * brings. A boost that has ended no longer multiplies but may stay in the list, because worlds
 * that earn in the background are paid later and need to know how long it ran. The tests follow
 * that list through extension, saving, idle payment and absence, and compare earnings with a rate
 * taken before any boost.
 */
#include "rules/money/boosts.h"

#include "rules/flow/game_run.h"
#include "rules/money/idle_cash_controller.h"
#include "tests/rules/goals/goals.h"

using namespace Kelmar;

namespace {

class RunningBoosts : public Goals {
protected:
    static void pass(double seconds) {
        WallClock::advance(TimeSpan::fromSeconds(seconds));
        steps(2);
    }
    // Two worlds with a dragon each that earns one coin a second by itself.
    void earnInTwoWorlds() {
        purse->addMoney(CurrencyType::Soft0, 5000);
        purse->unlockWorld("2");
        for (const char* world : {"1", "2"}) {
            purse->unlockFloorWithSoftCurrency(world, 1);
            purse->setDragon(world, 1, dragon("ember"));
        }
        IdleCashController::instance()->initialize();
        // With the player in world 1, world 2 earns as an idle world.
        purse->setMapID("1");
    }
    BigInt earned(const std::string& world) const {
        // The saved sum is brought up to the present first, since the record alone shows only what
        // was credited at the last update.
        IdleCashController::instance()->updateSavedIdleCash(world);
        return purse->worldRecordMap->at(world)->savedIdleCash;
    }
};

}  // namespace

TEST_F(RunningBoosts, RunFromTheirFirstMomentUntilTheirLast) {
    const BoostMultiplierRecord boost(2, 60, BoostType::Normal);
    const DateTime now = WallClock::now();
    EXPECT_TRUE(boost.isBoostActive(now));
    EXPECT_FALSE(boost.isBoostActive(now + TimeSpan::fromSeconds(60)));
}

TEST_F(RunningBoosts, AddUpAndLast) {
    EXPECT_EQ(boosts->getCurrentMultiplier(), 1);
    boosts->activateBoost(2, 1800, BoostType::AdBoost);
    pass(600);
    boosts->activateBoost(2, 1800, BoostType::AdBoost);
    EXPECT_EQ(boosts->boostMultiplierSeq->count(), 1);
    // A second ad boost of the same strength lengthens the first, 1800 + 1800 seconds, and the
    // multiplier remains 2.
    EXPECT_EQ(boosts->boostMultiplierSeq->at(0)->duration, 3600);
    EXPECT_EQ(boosts->getCurrentMultiplier(), 2);
    boosts->activateBoost(3, 60, BoostType::Normal);
    boosts->activateBoost(2, 60, BoostType::Normal);
    // Multipliers of boosts that run side by side are added, not multiplied: 2 + 3 + 2 = 7.
    EXPECT_EQ(boosts->getCurrentMultiplier(), 7);
    EXPECT_EQ(boosts->firstActiveBoostSingleSeq->content()->multiplier, 2);
    // The ad boost also has multiplier 2, so only the type shows which of them comes first.
    EXPECT_EQ(boosts->firstActiveBoostSingleSeq->content()->boostType, BoostType::Normal);

    start(saved());
    EXPECT_EQ(boosts->getCurrentMultiplier(), 7);
    pass(61);
    EXPECT_EQ(boosts->getCurrentMultiplier(), 2);
    // Both one-minute boosts are over, yet they are still listed next to the ad boost.
    EXPECT_EQ(boosts->boostMultiplierSeq->count(), 3);
    // One that has run out in the meantime, unnoticed, begins anew.
    WallClock::advance(TimeSpan::fromHours(1));
    // No step has run since the clock moved, so the ended ad boost is still in the list. The new
    // 100 seconds must not be added to its old end.
    boosts->activateBoost(2, 100, BoostType::AdBoost);
    EXPECT_EQ(boosts->firstActiveBoostSingleSeq->content()->remainingSeconds(), 100);
}

TEST_F(RunningBoosts, LeaveNoTraceOnceTheIdleWorldsHaveBeenPaidForThem) {
    earnInTwoWorlds();
    // Taken before the first boost, this is what world 2 earns in 30 seconds at multiplier 1.
    const BigInt rate = static_cast<BigInt>(IdleCashController::instance()->getMultipliedWorldIdleCashRate("2") * 30);
    for (int i = 0; i < 100; ++i) {
        boosts->activateBoost(5, 30, BoostType::Normal);
        pass(60);
    }
    EXPECT_EQ(boosts->boostMultiplierSeq->count(), 0);
    // Each round lasts 60 seconds, 30 of them at multiplier 5 and 30 at 1, which makes six times
    // the rate, a hundred times over. The sum is exact, so no boost may be removed before it is
    // paid for.
    EXPECT_EQ(earned("2"), rate * (5 + 1) * 100);
}

TEST_F(RunningBoosts, ThatEndInAnAbsenceAreKnownUntilItIsPaid) {
    earnInTwoWorlds();
    const BigInt rate = static_cast<BigInt>(IdleCashController::instance()->getMultipliedWorldIdleCashRate("1") * 60);
    purse->startAccumulateIdleCash("1");
    // Marks the player as away from this moment on, which keeps ended boosts in the list until the
    // absence has been paid.
    GameRun::instance()->leftAt = WallClock::passed();
    boosts->activateBoost(5, 60, BoostType::Normal);
    boosts->activateBoost(3, 60, BoostType::Normal);
    pass(119.8);
    start(saved());
    EXPECT_EQ(boosts->getCurrentMultiplier(), 1);
    // The rate covers 60 seconds. The first minute counts 5 + 3 = 8 times and the second once,
    // even though both boosts had ended before the profile was saved and loaded.
    EXPECT_EQ(earned("1"), rate * (8 + 1));
    GameRun::instance()->leftAt = {};
    // With the absence over and the worlds brought up to date, nobody needs the ended boosts any
    // more and the list is emptied.
    IdleCashController::instance()->updateIdleWorlds();
    EXPECT_EQ(boosts->boostMultiplierSeq->count(), 0);
}
