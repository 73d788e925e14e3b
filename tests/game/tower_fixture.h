/*
 * Runs the whole game without a window for tests of the tower, and gives them helpers to let time
 * pass, change worlds, open floors and add up money. The constructor brings the game up to the
 * tower and buys the first floor of world 1, so a test begins with a floor at work. The helpers
 * reach the game through its shared controllers, which is why the destructor resets the engine
 * after each test.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "game/tower/hoardkeep_controller.h"
#include "game/tower/tower_states.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "tests/game/whole_game.h"

// A new player's tower with its first floor open, played by the real tables.
class Tower : public testing::Test {
protected:
    using Profile = Kelmar::UserProfileController;
    using State = Kelmar::HoardkeepState;

    Tower() {
        engine::Options options = WholeGame::options();
        // With a fixed seed, chance falls the same way in each run.
        options.seed = 1;
        EXPECT_TRUE(WholeGame::start(options));
        EXPECT_FALSE(profile().unlockFloorWithSoftCurrency("1", 1).hasException());
        // Taken after the floor is paid for, otherwise its price would make earned() too low.
        balanceBefore_ = balance();
    }
    ~Tower() override { engine::Engine::reset(); }

    static State current() { return Kelmar::DevStateMachine::instance()->currentState(); }
    static Profile& profile() { return *Profile::instance(); }
    static Kelmar::HoardkeepController& tower() { return *Kelmar::HoardkeepController::instance(); }
    static Kelmar::FloorController& floor() { return tower().floor(1); }
    static void play(float seconds) {
        // The condition is never met, so the engine runs for the whole time given.
        engine::Engine::runUntil([] { return false; }, seconds);
    }
    static void travel(const std::string& world) {
        Kelmar::DevStateMachine::instance()->goToState(State::BattleCleanUp,
                                                       std::make_shared<Kelmar::BattleCleanUpStateParam>(world));
        // The other world may have something to tell first.
        const auto arrived = [] { return current() == State::Battle || current() == State::UI_IdleCashGain; };
        ASSERT_TRUE(engine::Engine::runUntil(arrived));
    }

    static void openFloors(int count) {
        // Floor 1 is open already. Each further floor gets its price just before it is bought, so
        // openFloors(3) pays in twice and buys twice.
        for (int floor = 2; floor <= count; ++floor) {
            profile().addMoney(Kelmar::CurrencyType::Soft0,
                               Kelmar::AdjustedEggRowInfo::get("1", floor)->softCurrencyCost);
            EXPECT_FALSE(profile().unlockFloorWithSoftCurrency("1", floor).hasException());
        }
    }
    static Kelmar::BigInt balance() { return profile().currencyMap->at(Kelmar::CurrencyType::Soft0); }
    static Kelmar::BigInt pile(int floor = 1) { return profile().getFloorRecord("1", floor)->currentMoney; }
    static Kelmar::Ref<const Kelmar::ElevatorRecord> elevator() { return profile().elevatorRecordMap->at("1"); }
    // All that the eggs gave, wherever it is by now.
    Kelmar::BigInt earned() const {
        // Money that moves from a floor to the elevator, the warehouse or the balance leaves this
        // sum as it was. A gain of 100 in the balance, 5 on the elevator and 20 on a floor make
        // 125.
        const auto road = elevator();
        Kelmar::BigInt sum = balance() - balanceBefore_ + road->elevatorCurrentMoney + road->warehouseCurrentMoney +
                             road->warehouseMoneyTransporting;
        for (const auto& each : *profile().floorRecordByWorldMap->at("1")) sum += each->currentMoney;
        return sum;
    }

private:
    Kelmar::BigInt balanceBefore_;
};
