// A week in the life of a player, with the game's own tables, disk and clock, and without a window.

#include <filesystem>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "online/server_controller.h"
#include "rules/config_data_loader.h"
#include "rules/goals/main_mission_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"
#include "rules/tower/adjusted_level_info.h"
#include "rules/tower/prestige_controller.h"

using namespace Kelmar;

namespace {

// Each open() and close() pair is one session of the game. Between two sessions only the files in
// the folder and closedAt remain, so whatever a later session finds must have gone through the
// save.
class Week : public testing::Test {
protected:
    Week() { open(); }
    // The engine is shut down before its data folder is deleted, so that nothing is still at work
    // in it.
    ~Week() override {
        engine::Engine::reset();
        std::filesystem::remove_all(folder);
    }

    // The order matters: the clock is set before anything is read, because loading works out what
    // happened while the game was closed, and the tables have to be complete before a profile is
    // read that refers to them.
    void open() {
        engine::Options options;
        options.headless = true;
        options.data = folder;
        engine::Engine::start(options);
        WallClock::set(closedAt);
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        const auto tables =
            ConfigDataLoader::instance()->load(make<DiskStorage>(engine::Paths::streaming() + "/ConfigData"));
        ASSERT_TRUE(engine::Engine::runUntil([&]() -> bool { return tables->isCompleted(); }));
        SynchronizedTime::setInitialized(true);
        read();
    }
    // Also used without a restart, to take over another save while the controllers still hold the
    // present game.
    void read() {
        SaveLoadHandler::loadFromLocalData();
        IdleCashController::instance()->initialize();
    }
    // Saving runs on while the engine steps, so the test waits for the end and then checks that it
    // succeeded. Shutting down earlier could lose the save.
    void save() {
        const auto saving = SaveLoadHandler::requestSaveGame(false);
        ASSERT_TRUE(engine::Engine::runUntil([&] { return saving->isCompleted(); }));
        ASSERT_TRUE(saving->value());
    }
    void close(double hours = 0) {
        save();
        // Worked out before the reset, which takes the clock along. The next open() starts at this
        // time, so the hours pass without the engine running.
        closedAt = WallClock::now() + TimeSpan::fromHours(hours);
        engine::Engine::reset();  // and with it the clock
    }
    // Unlike close(), this lets time pass in the running game: one jump of the clock and a single
    // step, not hours of steps.
    static void pass(double hours) {
        WallClock::advance(TimeSpan::fromHours(hours));
        engine::Engine::step();
    }

    // What the first floor's eggs give goes the whole way to the bank.
    static void earn(const BigInt& amount) {
        // The stages have to come in this order, as each one hands on what the one before has
        // brought: floor, elevator, then transporter. Only the last one puts the money into the
        // balance.
        purse()->floorGenerateMoney("1", 1, amount);
        purse()->elevatorStartLoadingFloorMoney("1", 1);
        purse()->elevatorLoadedFloorMoney("1", 1, amount);
        purse()->elevatorOffloadedMoney("1", amount);
        purse()->transporterStartLoadMoney("1", amount);
        purse()->transporterEndLoadMoney("1", amount);
        purse()->transportedOffLoadedMoney("1", amount);
    }
    static BigInt balance(CurrencyType type = CurrencyType::Soft0) { return purse()->currencyMap->getOrElse(type, 0); }
    static Guid copy(const std::string& id) {
        return inventory()->addCharacterItem(id, CharacterType::Dragon).value()->itemID;
    }

    // Looked up on each call instead of being kept in a member, because the engine is reset
    // between sessions.
    static const Ref<UserProfileController>& purse() { return UserProfileController::instance(); }
    static const Ref<InventoryController>& inventory() { return InventoryController::instance(); }

    // Also the time at which the first session begins. Like the folder, it has its value before
    // the constructor calls open().
    DateTime closedAt = DateTime::of(2024, 3, 28, 20);  // a Thursday
    // The process number keeps test runs at the same time out of each other's folder.
    const std::string folder = testing::TempDir() + "week-" + std::to_string(getpid());
};

}  // namespace

TEST_F(Week, GoesByWithoutLosingACoin) {
    // Thursday: the first floor is free, the first dragon comes from the ticket that the floor gives.
    ASSERT_TRUE(purse()->unlockFloorWithSoftCurrency("1", 1).value());
    ASSERT_EQ(balance(CurrencyType::GachaTicket), 1);
    // The name is kept because Monday's copies have to be of this same dragon.
    const std::string drawn = GachaController::instance()->gachaTower("dragonTicket", false).value()->id;
    ASSERT_EQ(inventory()->dragonMap->count(), 1);
    const Guid first = inventory()->dragonMap->values()->at(0)->itemID;
    purse()->setDragon("1", 1, first);
    earn(5000);
    const BigInt price = inventory()->getDragonUpgradeCost(first, 10).amount;
    ASSERT_TRUE(inventory()->upgradeDragon(first, 10).value());
    EXPECT_EQ(balance(), 5000 - price);

    // Friday: two hours away are paid, once.
    purse()->startAccumulateIdleCash("1");
    // Taken before closing, as the rate at which the hours away are to be paid.
    const BigIntFloat rate = IdleCashController::instance()->getMultipliedWorldIdleCashRate("1");
    const BigInt before = balance();
    close(2);
    open();
    // Opening the game pays nothing by itself: what came in is an offer until it is collected.
    EXPECT_EQ(balance(), before);
    EXPECT_EQ(inventory()->dragonMap->at(first)->level, 11);
    IdleCashController::instance()->updateSavedIdleCash("1");
    const BigInt offer = purse()->worldRecordMap->at("1")->savedIdleCash;
    // Two hours are 7200 seconds, and the rate is per second. It is cut to a whole number only
    // after multiplying, so no fraction is lost on the way.
    EXPECT_EQ(offer, static_cast<BigInt>(rate * BigIntFloat(7200)));
    EXPECT_GT(offer, 0);
    purse()->collectIdleCash("1", 1);
    EXPECT_EQ(balance(), before + offer);

    // Saturday: a room is built while the game is closed.
    pass(24);
    constexpr auto room = TreehouseType::increaseDamage;
    earn(BigInt("1000000000"));
    ASSERT_TRUE(TreehouseController::instance()->startUpgrade(room).value());
    // 1 is the factor that changes nothing: while the room is being built it has no effect yet.
    EXPECT_EQ(TreehouseController::instance()->getTreehouseRoomBuff(room), 1);
    close(24);
    open();
    const float buff = TreehouseController::instance()->getTreehouseRoomBuff(room);
    EXPECT_GT(buff, 1);

    // Monday: copies of one dragon become a single one of the next tier.
    pass(24);
    // Five new copies are used up, so the dragon at work on the first floor stays: 1 + 5 - 5 + 1
    // makes the 2 counted after reopening.
    const std::string awakened =
        inventory()->awakenDragon({copy(drawn), copy(drawn), copy(drawn), copy(drawn), copy(drawn)}).value()->id;
    close();
    open();
    EXPECT_EQ(inventory()->dragonMap->count(), 2);
    EXPECT_EQ(inventory()->dragonAwakenGroup->at(Awaken::Awaken1)->at(0)->id, awakened);

    // Wednesday: after a first prestige the player adopts the save of another device, whose last mission asks for one.
    // Nothing of this game works on in it.
    pass(48);
    // Done just before the change, so that a prestige carried over would show as progress in the
    // other save's last mission.
    PrestigeController::instance()->prestigeLvUp(Awaken::Awaken0);
    ProfileData other;
    other.Version = "1.0.0";
    other.MainMission = MainMissionRecord(MainMissionInfoManager::instance()->allValues().back()->missionId);
    // Writes the given profile instead of the running game's state; read() then loads it without a
    // restart. Money, dragons, rooms and mission progress must all give way, not only those that
    // the new profile mentions.
    const auto adopting = SaveLoadHandler::requestSaveGame(other, false);
    ASSERT_TRUE(engine::Engine::runUntil([&] { return adopting->isCompleted(); }));
    read();
    EXPECT_EQ(balance(), 0);
    EXPECT_EQ(inventory()->dragonMap->count(), 0);
    EXPECT_EQ(TreehouseController::instance()->getTreehouseRoomBuff(room), 1);
    EXPECT_EQ(MainMissionController::instance()->currentMission->getValue()->progressValue, 0);
    // The adopted game has to be playable from its start and to be the one that is saved from now
    // on. After another restart there is its single floor and still no money from the first game.
    ASSERT_TRUE(purse()->unlockFloorWithSoftCurrency("1", 1).value());
    close();
    open();
    EXPECT_EQ(purse()->getTotalUnlockedFloor(), 1);
    EXPECT_EQ(balance(), 0);
}
