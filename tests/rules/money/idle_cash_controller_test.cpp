/*
 * Checks how much the worlds earn while nobody plays. A floor with a working dragon gives one coin
 * a second, and worth() reads the total that must follow when floors, elevator or dragons change.
 * The later tests move the clock or use an item, and compare the payment with that rate times the
 * seconds times the boosts.
 */
#include "rules/money/idle_cash_controller.h"

#include "rules/tower/adjusted_level_info.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

class IdleCash : public OwnedThings {
protected:
    IdleCash() { idle->initialize(); }
    // A floor of the first world where a dragon works that breaks every egg at once: 3 eggs of 10 in 3 seconds, and a
    // tenth of that while nobody plays.
    Guid openFloor(int row) {
        // The coins come first, as they pay for the floor. 3 eggs of 10 in 3 seconds are 10 a
        // second, and a tenth of that is a rate of 1.
        purse->addMoney(CurrencyType::Soft0, 140);
        purse->unlockFloorWithSoftCurrency("1", row);
        const Guid worker = dragon("ember");
        purse->setDragon("1", row, worker);
        return worker;
    }
    BigInt worth(CurrencyType type = CurrencyType::Soft0) const {
        return static_cast<BigInt>(idle->totalMultipliedIdleCash->at(type));
    }

    const Ref<IdleCashController> idle = IdleCashController::instance();
};

}  // namespace

TEST_F(IdleCash, TheSlowestPartOfAWorldDecides) {
    EXPECT_EQ(worth(), 0);
    const Guid worker = openFloor(1);
    EXPECT_EQ(idle->getFloorIdleCashRate("1", 1), 1);
    EXPECT_EQ(worth(), 1);
    // Two floors make 2 a second, more than the elevator carries. Its 1.6666666 is expected with
    // six decimals, as 1666666 / 1000000.
    openFloor(2);
    // 16.666666 / 10 of the elevator is less than 2 of the floors.
    EXPECT_EQ(idle->getMultipliedWorldIdleCashRate("1"), BigIntFloat(BigInt(1666666), 6));
    purse->addMoney(CurrencyType::Soft0, 1000);
    purse->levelUpElevator("1", 1);
    EXPECT_EQ(worth(), 2);
    inventory->upgradeDragon(worker, 1);  // works on, worth twice as much
    EXPECT_EQ(idle->getFloorTotalIdleCashRate("1"), 3);
    purse->setDragon("1", 1, {});
    EXPECT_EQ(worth(), 1);
    EXPECT_EQ(worth(CurrencyType::Soft1), 0);
}

TEST_F(IdleCash, ADragonThatDoesNoDamageEarnsNothing) {
    openFloor(1);
    purse->setDragon("1", 1, dragon("idler"));
    EXPECT_EQ(worth(), 0);
    // With zero damage the time for an egg can't be calculated; that has to be noticed before a
    // division fails and is logged.
    EXPECT_FALSE(engine::Log::contains("divide"));
}

TEST_F(IdleCash, AbsenceIsPaidWithTheBoostsThatRanInIt) {
    const auto saved = [&] { return purse->worldRecordMap->at("1")->savedIdleCash; };
    openFloor(1);
    idle->updateSavedIdleCash("1");  // nobody has been away yet
    EXPECT_EQ(saved(), 0);
    purse->startAccumulateIdleCash("1");
    // The boost covers the first 1800 of 7200 seconds: these count twice, the other 5400 once,
    // 9000 in all.
    boosts->activateBoost(2, 1800, BoostType::Normal);
    WallClock::advance(TimeSpan::fromHours(2));
    idle->updateSavedIdleCash("1");
    EXPECT_EQ(saved(), 1800 * 2 + 5400);
    // A second update at the same moment adds nothing, and a clock that is put back takes nothing
    // away.
    idle->updateSavedIdleCash("1");
    EXPECT_EQ(saved(), 1800 * 2 + 5400);
    WallClock::advance(TimeSpan::fromHours(-2));
    idle->updateSavedIdleCash("1");
    EXPECT_EQ(saved(), 1800 * 2 + 5400);
}

TEST_F(IdleCash, EverythingIsCollectedUpToTheMoment) {
    purse->addMoney(CurrencyType::Soft0, 1000);
    purse->unlockWorld("2");
    openFloor(1);
    purse->setMapID("2");
    purse->startAccumulateIdleCash("1");
    // This update is ten minutes old when everything is collected, so collecting must count the
    // time since then itself: 600 seconds at 1, doubled by the ad.
    idle->updateIdleWorlds();  // the map is opened, and lies there for ten minutes
    WallClock::advance(TimeSpan::fromMinutes(10));
    const BigInt before = balance(CurrencyType::Soft0);
    EXPECT_TRUE(purse->collectAllWorldIdleCashWithAd()->value());
    EXPECT_EQ(balance(CurrencyType::Soft0) - before, 600 * 2);
}

TEST_F(IdleCash, InstantCashWaitsUntilItIsWorthSomething) {
    inventory->addInstantCash(60, 1);
    // A refused use must keep the item, or the later one would find none.
    EXPECT_TRUE(inventory->useInstantCash(60).hasException());
    openFloor(1);
    const BigInt before = balance(CurrencyType::Soft0);
    boosts->activateBoost(3, 60, BoostType::AdBoost);
    boosts->activateBoost(BoostMultiplierRecord::MONEY_RAIN, 30, BoostType::AdBoost);  // is for who works
    EXPECT_TRUE(inventory->useInstantCash(60).value());
    EXPECT_EQ(balance(CurrencyType::Soft0) - before, 60 * 3);
    EXPECT_TRUE(inventory->useInstantCash(60).hasException());
}

TEST_F(IdleCash, StartsAnewForAnotherPlayer) {
    openFloor(1);
    idle->clear();
    idle->terminate();
    start({});
    idle->initialize();
    EXPECT_EQ(worth(), 0);
    EXPECT_EQ(idle->totalMultiplierMap->at(CurrencyType::HardCurrency), 1);
}
