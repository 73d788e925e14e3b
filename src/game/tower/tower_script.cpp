/*
 * Gives scripts eight verbs that act on the profile, the inventory, the boosts and the television
 * drops directly. A verb parses its argument text, does its work before it returns and hands back
 * a condition that is already true, so a script need not wait for it. Trouble leaves as an
 * exception. The "account" verb stands apart: its first call opens a ledger that two registrations
 * keep up to date, and later calls hold that ledger against the money lying in the tower.
 */
#include <sstream>

#include "engine/log.h"
#include "engine/script.h"
#include "game/shell/currency_gain.h"
#include "observable/bulk_change_extension.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/tv_drop_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/adjusted_level_info.h"

// What scripts can do in the tower without going through its screens: "money Soft0 5000"; "floors 3" opens the first
// three; "dragon humbly 2" gives a dragon and puts it to work on floor 2; "manager brisk" seats a manager;
// "warehouse 900" fills the warehouse; "boost 2 600" doubles what the tower earns for ten minutes; "television"
// brings one to every world. "account" notes where the tower's money lies, and every later one fails if a coin has
// been lost or doubled since then.
namespace Kelmar::inline Hoardkeep {
namespace {

// For verbs whose work is over when they return: the condition holds the first time it is asked.
engine::Script::Waiting done() {
    return [] { return true; };
}

engine::Script::Waiting giveMoney(std::string_view arguments) {
    std::istringstream words{std::string(arguments)};
    std::string currency, amount;
    words >> currency >> amount;
    const auto type = enumerationOf<CurrencyType>().valueOf(currency);
    // An unknown currency ends the verb here, before any money has moved.
    if (!type) throw ArgumentError("there is no currency " + currency);
    UserProfileController::instance()->addMoney(static_cast<CurrencyType>(*type), BigInt(amount));
    CurrencyGainPool::play(static_cast<CurrencyType>(*type));
    return done();
}

engine::Script::Waiting giveDragon(std::string_view arguments) {
    std::istringstream words{std::string(arguments)};
    std::string id;
    // The level may be left out: reading at the end of the text fails without writing to the
    // variable, so "humbly 2" keeps level 1 and skips the upgrade below.
    int floor = 0, level = 1;
    words >> id >> floor >> level;
    auto& profile = *UserProfileController::instance();
    auto& inventory = *InventoryController::instance();
    const auto dragon = inventory.addCharacterItem(id, CharacterType::Dragon);
    if (dragon.hasException()) dragon.exception().rethrow();
    const Guid item = dragon.value()->itemID;
    profile.setDragon(profile.mapID(), floor, item);
    if (level > 1) {
        // Counts the steps above level 1: for level 4 the price of three levels is added first, in
        // the currency it is asked in, and then three levels are bought.
        const CurrencyCost cost = inventory.getDragonUpgradeCost(item, level - 1);
        profile.addMoney(cost.currencyType, cost.amount);
        inventory.upgradeDragon(item, level - 1);
    }
    return done();
}

// Puts somebody in the seat of his kind.
engine::Script::Waiting giveManager(std::string_view arguments) {
    const std::string id(arguments);
    // The id alone decides the seat: whatever is not listed among the bank managers is treated as
    // an elevator manager.
    const bool bank = BankManagerInfoManager::instance()->containsKey(id);
    const auto manager = InventoryController::instance()->addCharacterItem(
        id, bank ? CharacterType::BankManager : CharacterType::ElevatorManager);
    if (manager.hasException()) manager.exception().rethrow();
    auto& profile = *UserProfileController::instance();
    const Guid item = manager.value()->itemID;
    bank ? profile.setBankManager(profile.mapID(), item) : profile.setElevatorManager(profile.mapID(), item);
    return done();
}

engine::Script::Waiting startBoost(std::string_view arguments) {
    std::istringstream words{std::string(arguments)};
    int multiplier = 0, seconds = 0;
    words >> multiplier >> seconds;
    Boosts::instance()->activateBoost(multiplier, seconds, BoostType::Normal);
    return done();
}

// As if the elevator had brought it.
engine::Script::Waiting fillWarehouse(std::string_view arguments) {
    auto& profile = *UserProfileController::instance();
    const BigInt amount{std::string(arguments)};
    // The order follows the money's way: it has to lie on floor 1 before the elevator can load it,
    // and be loaded before it can be put down in the warehouse.
    profile.floorGenerateMoney(profile.mapID(), 1, amount);
    profile.elevatorLoadedFloorMoney(profile.mapID(), 1, amount);
    profile.elevatorOffloadedMoney(profile.mapID(), amount);
    return done();
}

// Pays whatever opening them costs.
engine::Script::Waiting openFloors(std::string_view arguments) {
    auto& profile = *UserProfileController::instance();
    const std::string& world = profile.mapID();
    // Floors count from 1. One that is neither blocked nor locked is passed over, so a repeated
    // "floors 3" adds no money for floors that are already open. An argument that is no number
    // makes std::stoi throw.
    for (int floor = 1; floor <= std::stoi(std::string(arguments)); ++floor) {
        const auto info = AdjustedEggRowInfo::get(world, floor);
        // The whole unblocking happens in one go. Both prices are added beforehand, the soft one
        // for starting and the hard one for skipping the wait; then start, skip and complete
        // follow in that order.
        if (profile.getFloorRecord(world, floor)->status == FloorStatus::Blocked) {
            profile.addMoney(info->softCurrencyType, info->blockageSoftCurrencyCost);
            profile.addMoney(CurrencyType::HardCurrency, info->unblockFastForwardCost);
            profile.startUnblockFloor(world, floor);
            profile.skipUnblockWithCurrency(world, floor);
            profile.completeUnblockFloor(world, floor);
        }
        // The record is fetched anew because the unblocking above may have changed the status; a
        // floor that is now locked goes on to be bought in the same round.
        if (profile.getFloorRecord(world, floor)->status != FloorStatus::Locked) continue;
        profile.addMoney(info->softCurrencyType, info->softCurrencyCost);
        const auto outcome = profile.unlockFloorWithSoftCurrency(world, floor);
        if (outcome.hasException()) outcome.exception().rethrow();
    }
    return done();
}

// The ledger of one world. What lay in the tower at the start (expected) plus what the eggs gave
// since must equal what was credited plus what is still under way. With 100 at the start, 50 from
// eggs and 30 credited, 120 must still lie in the tower. It owns both registrations that feed it.
struct Account {
    std::string mapID;
    BigInt fromEggs, credited, expected;  // by now, since the first line
    Ref<Registration> piles, earnings;
};

// Adds up the places where money can rest before it is paid out: the elevator, the warehouse, the
// transporters and the piles on the floors.
BigInt underWay(const std::string& mapID) {
    const auto& profile = *UserProfileController::instance();
    const auto elevator = profile.elevatorRecordMap->at(mapID);
    BigInt sum =
        elevator->elevatorCurrentMoney + elevator->warehouseCurrentMoney + elevator->warehouseMoneyTransporting;
    for (const auto& floor : *profile.floorRecordByWorldMap->at(mapID)) sum += floor->currentMoney;
    return sum;
}

// Looks through all owned dragons, whether or not they sit on a floor, for a running skill of the
// kind that pays without a pile.
bool eggsPayAtOnce() {
    for (const auto& [id, dragon] : *InventoryController::instance()->dragonMap)
        if (dragon->skillState == SkillState::activated &&
            dragon->dragonInfo()->skillType == DragonSkillType::instantGainMoney)
            return true;
    return false;
}

engine::Script::Waiting account(std::string_view) {
    static ProcessWide<Ref<Account>> current;
    auto& profile = *UserProfileController::instance();
    // The ledger stays open after a comparison, so later calls still measure from the first one,
    // and in the world it was opened for, even if the player has moved on.
    if (const auto account = *current) {
        const BigInt left = underWay(account->mapID);
        engine::Log::info("The eggs gave " + toText(account->fromEggs) + ", " + toText(account->credited) +
                          " is the player's, " + toText(left) + " is under way");
        if (account->expected + account->fromEggs != account->credited + left)
            throw InvalidOperationError("money has been lost or doubled on its way");
        return done();
    }
    const auto account = *current = std::make_shared<Account>();
    account->mapID = profile.mapID();
    account->expected = underWay(account->mapID);
    // Only a growing pile counts as a gift of the eggs; a shrinking one is money moving on. The
    // callbacks take a bare pointer because the account owns their registrations, and a shared one
    // could keep both alive in a circle.
    account->piles = BulkChangeExtension::registerUpdateOnly(
        *profile.floorRecordMap, [account = account.get()](const StringIntPair&, const Ref<const FloorRecord>& now,
                                                           const Ref<const FloorRecord>& old) {
            if (now->currentMoney > old->currentMoney) account->fromEggs += now->currentMoney - old->currentMoney;
        });
    account->earnings = profile.onEarnMoney().register_([account = account.get()](CurrencyType, const BigInt& amount) {
        // The boost is divided out again, since the piles are counted without it: 200 earned under
        // a boost of 2 is booked as 100.
        const BigInt paid = amount / Boosts::instance()->getCurrentMultiplier();
        // Compared before this payment is booked. An ordinary payment has already left the tower,
        // so the sides differ: 100 expected, 60 under way. If they still agree, the money came
        // from no pile, and with an instant skill running it is booked as given by the eggs too.
        // Otherwise the ledger would report it as doubled.
        const bool missesNothing =
            account->expected + account->fromEggs == account->credited + underWay(account->mapID);
        if (missesNothing && eggsPayAtOnce()) account->fromEggs += paid;
        account->credited += paid;
    });
    return done();
}

}  // namespace

void addTowerVerbs() {
    engine::Script::add("account", account);
    engine::Script::add("floors", openFloors);
    engine::Script::add("money", giveMoney);
    engine::Script::add("dragon", giveDragon);
    engine::Script::add("manager", giveManager);
    engine::Script::add("warehouse", fillWarehouse);
    engine::Script::add("boost", startBoost);
    engine::Script::add("television", [](std::string_view) {
        TVDropController::instance()->dropTV();
        return done();
    });
}

}  // namespace Kelmar::inline Hoardkeep
