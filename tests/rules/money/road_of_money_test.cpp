// The road of money through a tower, stopped at every station: not a coin may be lost or doubled.

#include "observable/monitors.h"
#include "rules/save/save_load_handler.h"
#include "rules/tower/adjusted_level_info.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// Floors, elevator, warehouse and transporters hand the same coins on, each step taking from one
// place and adding to the next. The tests stop this chain at a chosen step and compare
// everything() before and after; bringHome() then shows that no coin is stuck.
class RoadOfMoney : public OwnedThings {
protected:
    // 150 coins from two floors; two transporters are on their way at a time.
    void go(int stations) {
        // Floor 1 gives 60 + 40, all of it loaded; floor 2 gives 50, of which 20 are loaded and 30
        // stay. The 120 in the cage reach the warehouse and leave it as 70 + 50, so a whole run
        // ends with 120 in the purse and 30 on floor 2.
        const std::function<void()> road[] = {
            [&] { purse->floorGenerateMoney("1", 1, 60); },
            [&] { purse->floorGenerateMoney("1", 2, 50); },
            [&] { purse->floorGenerateMoney("1", 1, 40); },
            [&] { purse->elevatorArriveFloor("1", 1); },
            [&] { purse->elevatorStartLoadingFloorMoney("1", 1); },
            [&] { purse->elevatorLoadedFloorMoney("1", 1, 100); },
            [&] { purse->elevatorArriveFloor("1", 2); },
            [&] { purse->elevatorStartLoadingFloorMoney("1", 2); },
            [&] { purse->elevatorLoadedFloorMoney("1", 2, 20); },  // the cage is full
            [&] { purse->elevatorArriveFloor("1", 0); },
            [&] { purse->elevatorOffloadedMoney("1", 120); },
            [&] { purse->transporterStartLoadMoney("1", 70); },
            [&] { purse->transporterStartLoadMoney("1", 50); },
            [&] { purse->transporterEndLoadMoney("1", 70); },
            [&] { purse->transporterEndLoadMoney("1", 50); },
            [&] { purse->transportedOffLoadedMoney("1", 70); },
            [&] { purse->transportedOffLoadedMoney("1", 50); },
        };
        // If a station were added without raising stationCount, the tests would not get to the end
        // of the road.
        ASSERT_EQ(std::size(road), stationCount);
        for (int i = 0; i < stations; ++i) road[i]();
    }
    static constexpr int stationCount = 17;

    const ElevatorRecord& elevator() const { return *purse->elevatorRecordMap->at("1"); }
    // All that is on its way or has arrived.
    BigInt everything() const {
        // warehouseMoneyHold isn't added: it marks coins that still lie in warehouseCurrentMoney,
        // and they would count twice.
        BigInt sum = balance(CurrencyType::Soft0) + elevator().elevatorCurrentMoney + elevator().warehouseCurrentMoney +
                     elevator().warehouseMoneyTransporting;
        for (const auto& [key, floor] : *purse->floorRecordMap) sum += floor->currentMoney;
        return sum;
    }
    // A tower whose workers begin anew brings home what it finds.
    void bringHome() {
        for (const int floor : {1, 2}) {
            // After an interruption no elevator is at work here, so the mark of one must not have
            // survived.
            ASSERT_FALSE(purse->getFloorRecord("1", floor)->loadingMoney);
            purse->elevatorLoadedFloorMoney("1", floor, purse->getFloorRecord("1", floor)->currentMoney);
        }
        purse->elevatorOffloadedMoney("1", elevator().elevatorCurrentMoney);
        // Coins still held for a transporter that is gone would be left behind here, and the final
        // balance would fall short.
        const BigInt free = elevator().warehouseCurrentMoney - elevator().warehouseMoneyHold;
        purse->transporterStartLoadMoney("1", free);
        purse->transporterEndLoadMoney("1", free);
        purse->transportedOffLoadedMoney("1", free);
    }
    ProfileData savedAndRead() const {
        return SaveLoadHandler::decodeSaveData(SaveLoadHandler::encodeSaveData(saved()));
    }
};

}  // namespace

TEST_F(RoadOfMoney, MayBeLeftAnywhere) {
    const std::pair<const char*, std::function<void()>> interruptions[] = {
        {"saved and loaded", [&] { start(savedAndRead()); }},
        {"another world is shown", [&] { purse->returnTransportedMoney("1"); }},
        {"another world is shown, then the game is saved and loaded",
         [&] {
             purse->returnTransportedMoney("1");
             start(savedAndRead());
         }},
    };
    // Each interruption is tried after 0 to 17 stations, which makes 54 runs, each from an empty
    // profile.
    for (const auto& [name, interrupt] : interruptions)
        for (int stations = 0; stations <= stationCount; ++stations) {
            SCOPED_TRACE(std::string(name) + " after station " + std::to_string(stations));
            start({});
            go(stations);
            const BigInt before = everything();
            savedAndRead();  // the tower that is saved plays on
            EXPECT_EQ(everything(), before);
            interrupt();
            EXPECT_EQ(everything(), before);
            bringHome();
            EXPECT_EQ(balance(CurrencyType::Soft0), before);
        }
    EXPECT_FALSE(engine::Log::contains("Invalid"));
}

TEST_F(RoadOfMoney, IsNotBlockedByAScreenThatFails) {
    const auto fail = [](const auto&...) { throw Error("a broken screen"); };
    // These watchers throw whenever they are called. The error has to end in the log, and the
    // money must move on as if nobody watched, with no step skipped or done twice.
    const Ref<Registration> screens[] = {
        Observable::onAnyChange(*purse->floorRecordMap, fail), Observable::onAnyChange(*purse->elevatorRecordMap, fail),
        Observable::onAnyChange(*purse->currencyMap, fail), purse->onEarnMoney().register_(fail),
        purse->onCollectCash().register_(fail)};
    go(stationCount);
    EXPECT_EQ(balance(CurrencyType::Soft0), 120);
    EXPECT_EQ(everything(), 150);
    EXPECT_TRUE(engine::Log::contains("a broken screen"));

    // Two levels cost 15 and 18, which leaves 87 of the 120.
    EXPECT_TRUE(purse->levelUpBank("1", 2).value());
    EXPECT_EQ(purse->bankRecordMap->at("1")->level, 3);
    EXPECT_EQ(balance(CurrencyType::Soft0), 120 - 15 - 18);

    // Fills the purse to exactly 1000, the price of world 2, so that the last balance is idle cash
    // alone: 50 from each world, doubled by the ad.
    purse->earnMoney(CurrencyType::Soft0, 1000 - 87);  // of an egg that pays at once
    EXPECT_TRUE(purse->unlockWorld("2").value());
    for (const char* world : {"1", "2"}) purse->gainWorldIdleCash(world, 50);
    EXPECT_TRUE(purse->collectAllWorldIdleCashWithAd()->value());
    EXPECT_EQ(balance(CurrencyType::Soft0), 2 * (50 + 50));
}

TEST_F(RoadOfMoney, BoostsCountAtTheBank) {
    boosts->activateBoost(3, 60, BoostType::Normal);
    BigInt before, told;
    const auto earning = purse->onEarnMoney().register_([&](CurrencyType type, const BigInt& amount) {
        // The balance at the moment of the event is still 0: watchers are told before the money is
        // added.
        before = balance(type);
        told = amount;
    });
    // One station before the end only the first transporter has arrived: 70 * 3 = 210.
    go(stationCount - 1);
    EXPECT_EQ(told, 210);
    EXPECT_EQ(before, 0);
    EXPECT_EQ(balance(CurrencyType::Soft0), 210);
}

TEST_F(RoadOfMoney, ImpossibleLoadsAreToldAndMended) {
    purse->floorGenerateMoney("1", 1, 10);
    // 10 - 30 would leave -20 on the floor; it is set to 0 instead, and the log tells of it.
    purse->elevatorLoadedFloorMoney("1", 1, 30);
    EXPECT_EQ(purse->getFloorRecord("1", 1)->currentMoney, 0);
    EXPECT_TRUE(engine::Log::contains("Invalid Floor Record Update: Floor Current Money < 0"));
    // The warehouse is empty, so holding even one coin is too much.
    purse->transporterStartLoadMoney("1", 1);
    EXPECT_TRUE(engine::Log::contains("Invalid Elevator Record Update: Warehouse Money Overhold"));
}
