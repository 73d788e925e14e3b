/*
 * Checks the player's purse and what it pays for, and how a saved profile is taken over. What
 * can't be done is answered with an exception inside the result, not a thrown one, and the tests
 * then look at balances and records to see that nothing else moved. Waiting is done by moving the
 * clock, and loading by start(), which also has to mend saves that don't fit the tables.
 */
#include "rules/money/user_profile_controller.h"

#include "observable/monitors.h"
#include "online/ad_service.h"
#include "rules/flow/notify_controller.h"
#include "rules/tower/modifiers.h"
#include "rules/tower/statistic_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;
using testing::ElementsAre;

namespace {

using Soft = CurrencyType;

// Everybody looks away before the end of the video.
struct LeftEarly final : IAdService {
    // The future succeeds, with false as its answer: an unwatched video is no error, and the
    // caller has to look at the value.
    Ref<Future<bool>> showRewardedAd(const std::string&) override { return Future<>::success(false); }
};

class UserProfile : public OwnedThings {
protected:
    static std::string error(const auto& validation) { return validation.exception().message(); }
    const FloorRecord& floor(int row) const { return *purse->getFloorRecord("1", row); }
    // The steps after the jump give whatever watches the clock a chance to notice the new time.
    static void pass(double seconds) {
        WallClock::advance(TimeSpan::fromSeconds(seconds));
        steps(2);
    }
};

}  // namespace

TEST_F(UserProfile, MoneyIsSpentUpToTheLastCoin) {
    purse->addMoney(Soft::Soft0, 100);
    purse->addMoney(Soft::HardCurrency, 5);
    EXPECT_TRUE(purse->reduceMoney(Soft::Soft0, 101).hasException());
    EXPECT_EQ(error(purse->reduceMoney(Soft::Soft0, -1)), LocalizedException::invalidOperation().message());
    EXPECT_TRUE(purse->addMoney(Soft::Soft0, -1).hasException());
    EXPECT_EQ(balance(Soft::Soft0), 100);
    EXPECT_TRUE(purse->reduceMoney(Soft::Soft0, 100).value());
    EXPECT_TRUE(purse->reduceMoney(Soft::HardCurrency, 5).value());
    EXPECT_EQ(balance(Soft::Soft0), 0);
    // Only the payment that went through counts: the refused 101 and -1 leave no trace in the
    // statistic.
    EXPECT_EQ(StatisticController::instance()->getStatistic<BigInt>("Soft0"), 100);
}

TEST_F(UserProfile, LevelsCostWhatTheTableTheWorldAndSkillsSay) {
    EXPECT_EQ(purse->getBankLevelUpCost("1", 2), 33);
    EXPECT_EQ(purse->getBankLevelUpCost("2", 2), 330);
    // 33 * 0.7 = 23.1 is cut to 23. World 2, ten times as dear, keeps its price, as the modifier
    // belongs to one world.
    TowerModifiers::instance()->bank("1")->setContent({0.7f});
    EXPECT_EQ(purse->getBankLevelUpCost("1", 2), 23);  // 23.1
    EXPECT_EQ(purse->getBankLevelUpCost("2", 2), 330);

    // This is one coin short of the 23. Three levels more than the first are beyond the table, and
    // a negative number is refused too. The elevator has a price of its own, 11, which the bank's
    // modifier doesn't touch.
    purse->addMoney(Soft::Soft0, 22);
    EXPECT_TRUE(purse->levelUpBank("1", 2).hasException());
    EXPECT_TRUE(purse->levelUpBank("1", 3).hasException());  // there is no such level
    EXPECT_TRUE(purse->levelUpBank("1", -1).hasException());
    EXPECT_TRUE(purse->levelUpElevator("1", 1).value());
    EXPECT_EQ(purse->elevatorRecordMap->at("1")->level, 2);
    EXPECT_EQ(purse->bankRecordMap->at("1")->level, 1);
    EXPECT_EQ(balance(Soft::Soft0), 11);
}

TEST_F(UserProfile, WorldsAreBoughtOnce) {
    purse->addMoney(Soft::Soft0, 2500);
    EXPECT_TRUE(purse->unlockWorld("2").value());
    EXPECT_TRUE(purse->unlockWorld("2").hasException());
    EXPECT_EQ(balance(Soft::Soft0), 1500);
    EXPECT_EQ(purse->worldRecordMap->at("2")->lastCollected, WallClock::now());
}

TEST_F(UserProfile, RocksAreClearedThenTheFloorIsBought) {
    purse->addMoney(Soft::Soft0, 500);
    // While the rocks are untouched, none of the later steps may be taken.
    EXPECT_TRUE(purse->completeUnblockFloor("1", 3).hasException());
    EXPECT_TRUE(purse->unlockFloorWithSoftCurrency("1", 3).hasException());
    EXPECT_TRUE(purse->skipUnblockWithCurrency("1", 3).hasException());  // nobody is at work
    EXPECT_TRUE(purse->startUnblockFloor("1", 3).value());
    EXPECT_EQ(balance(Soft::Soft0), 460);
    EXPECT_EQ(error(purse->startUnblockFloor("1", 3)),
              LocalizedException("Exception_Floor_AlreadyUnblocking").message());

    // The game is closed and opened again in the meantime; the screen is still told of the end.
    pass(3600);
    start(saved());
    int told = 0;
    // Watching begins after the load, so told counts only what happens from here on. After 3600
    // seconds it is still too early; 3601 more make 7201, and the change is announced before
    // anybody calls completeUnblockFloor again.
    const auto watching = Observable::monitor(*purse->floorRecordMap, StringIntPair{"1", 3}, [&] { ++told; });
    EXPECT_TRUE(purse->completeUnblockFloor("1", 3).hasException());
    pass(3601);
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(purse->completeUnblockFloor("1", 3).value());

    EXPECT_FALSE(purse->isFloorUnlockable("1", 3));
    // The floor costs 140 of the 460 coins and brings a ticket, which the notifier has to point
    // out.
    EXPECT_TRUE(purse->unlockFloorWithSoftCurrency("1", 3).value());
    EXPECT_EQ(balance(Soft::Soft0), 320);
    EXPECT_EQ(balance(Soft::GachaTicket), 1);
    EXPECT_TRUE(NotifyController::instance()->notifierSet()->contains(NotifyController::GACHA));
    // Completing once more must not turn an open floor back into one that waits to be bought.
    EXPECT_TRUE(purse->completeUnblockFloor("1", 3).hasException());
    EXPECT_EQ(floor(3).status, FloorStatus::Normal);
    EXPECT_EQ(purse->unlockedFloorRecordByWorldMap->at("1")->count(), 1);
    EXPECT_EQ(purse->getTotalUnlockedFloor(), 1);
}

TEST_F(UserProfile, ClearingIsCutShortOnce) {
    purse->addMoney(Soft::Soft0, 40);
    purse->addMoney(Soft::HardCurrency, 50);
    purse->startUnblockFloor("1", 3);
    // From here on no video is watched to its end. That changes nothing and costs nothing, so the
    // gems can still cut the work short, for 20 of the 50.
    Service<IAdService>::install(make<LeftEarly>());
    EXPECT_FALSE(purse->skipUnblockWithAd("1", 3)->value());
    EXPECT_FALSE(floor(3).isUnblocked());
    EXPECT_TRUE(purse->skipUnblockWithCurrency("1", 3).value());
    EXPECT_EQ(balance(Soft::HardCurrency), 30);
    EXPECT_TRUE(floor(3).isUnblocked());
    // The work is cut short once, however that was paid for: after the gems, both ways are refused
    // with the same message.
    const std::string again = LocalizedException("Exception_Floor_AlreadyWatchedAd").message();
    EXPECT_EQ(error(purse->skipUnblockWithCurrency("1", 3)), again);
    EXPECT_EQ(purse->skipUnblockWithAd("1", 3)->exception().message(), again);
    EXPECT_TRUE(purse->completeUnblockFloor("1", 3).value());
}

TEST_F(UserProfile, IdleCashIsCollected) {
    purse->addMoney(Soft::Soft0, 1000);
    purse->unlockWorld("2");
    for (const char* world : {"1", "2", "4"}) purse->gainWorldIdleCash(world, 1001);
    // World 1 is on the screen and left out, and world 4 is closed, so only world 2 pays: 1001 * 2
    // = 2002. World 1 is then collected by itself: 1001 * 1.5 = 1501.5, cut to 1501.
    purse->setMapID("1");
    EXPECT_TRUE(purse->collectAllWorldIdleCashWithAd()->value());
    EXPECT_EQ(balance(Soft::Soft0), 2002);
    EXPECT_EQ(balance(Soft::Soft1), 0);  // a closed world
    purse->collectIdleCash("1", 1.5f);
    EXPECT_EQ(balance(Soft::Soft0), 2002 + 1501);
    EXPECT_EQ(purse->worldRecordMap->at("1")->savedIdleCash, 0);
}

TEST_F(UserProfile, AnotherPlayersGameReplacesThisOne) {
    purse->addMoney(Soft::Soft1, 7);
    boosts->activateBoost(5, 60, BoostType::Normal);
    purse->updateTutorialProgress(TutorialID::T6_AttachTower);
    const ProfileData first = saved();
    // An empty profile has to wipe what the last player had, running boosts included; loading the
    // first save then brings it all back.
    start({});
    EXPECT_EQ(balance(Soft::Soft1), 0);
    EXPECT_EQ(boosts->getCurrentMultiplier(), 1);
    start(first);
    EXPECT_EQ(balance(Soft::Soft1), 7);
    EXPECT_EQ(boosts->getCurrentMultiplier(), 5);
    EXPECT_EQ(purse->tutorialProgress(), TutorialID::T6_AttachTower);
}

TEST_F(UserProfile, SavesOfOtherVersionsFitTheGame) {
    // This save lacks most records, names a world that doesn't exist and has a level far beyond
    // the table. Missing records are filled in, the unknown bank is dropped, 900 is lowered to 3
    // and the map falls back to world 1.
    ProfileData old = saved();
    const auto bank = std::make_shared<BankRecord>("2");
    bank->level = 900;
    const auto floor = std::make_shared<FloorRecord>("1", 2);
    floor->currentMoney = 5;
    old.Banks = {bank, std::make_shared<BankRecord>("gone")};
    old.Floors = {floor};
    old.Currency = {{Soft::Soft0, 3}};
    old.CurrentMap = "gone";
    start(old);
    purse->loadMapIDFromLocal(old);
    EXPECT_EQ(purse->mapID(), "1");
    EXPECT_EQ(purse->bankRecordMap->count(), 3);
    EXPECT_EQ(purse->bankRecordMap->at("2")->level, 3);
    EXPECT_EQ(purse->floorRecordMap->count(), 9);
    EXPECT_EQ(purse->getFloorRecord("1", 2)->currentMoney, 5);
    EXPECT_EQ(purse->getFloorRecord("4", 3)->status, FloorStatus::Blocked);
    EXPECT_EQ(balance(Soft::Soft0), 3);
    EXPECT_EQ(balance(Soft::InvasionToken), 0);
}

TEST_F(UserProfile, ADragonStandsOnOneFloorAndOldVersionsLeftSomeThatWereGone) {
    const Guid here = dragon("ember"), gone = Guid::make();
    // second is the id on floor 2, while here stands on floor 1; stays tells whether floor 2 keeps
    // it. The same dragon twice is mended in both versions, an id without a dragon only in 1.0.0.
    struct Case {
        const char* version;
        Guid second;
        bool stays;
    };
    const Case cases[] = {
        {"1.0.0", here, false}, {"1.0.0", gone, false}, {"1.1.8", here, false}, {"1.1.8", gone, true}};
    const ProfileData now = saved();
    for (const Case& c : cases) {
        ProfileData old = now;
        old.Version = c.version;
        // Only the copy's list is emptied and filled with new records, so now can serve the next
        // case unchanged.
        old.Floors.clear();
        for (const auto& [row, id] : {std::pair{1, here}, std::pair{2, c.second}}) {
            const auto floor = std::make_shared<FloorRecord>("1", row);
            floor->characterID = id;
            old.Floors.push_back(floor);
        }
        start(old);
        EXPECT_EQ(floor(1).characterID, here) << c.version;
        EXPECT_EQ(floor(2).characterID, c.stays ? c.second : Guid()) << c.version;
        EXPECT_EQ(inventory->dragonMap->at(here)->place, Place::Tower) << c.version;
    }
}

TEST_F(UserProfile, ADragonThatWaitsInTheSaveKeepsItsFloor) {
    const auto basilisk = std::make_shared<DragonItem>(Guid::make(), "basilisk");  // this version doesn't know it
    const auto post = std::make_shared<FloorRecord>("1", 2);
    post->characterID = basilisk->itemID;
    ProfileData other;
    // The dragon lies in the save's inventory, though the tables don't know it. So its id isn't
    // treated as that of a dragon that is gone, and even 1.0.0 leaves it on the floor.
    other.Inventory = {basilisk};
    other.Floors = {post};
    for (const char* version : {"1.0.0", "1.1.8"}) {
        other.Version = version;
        start(other);
        EXPECT_EQ(floor(2).characterID, basilisk->itemID) << version;
    }
}
