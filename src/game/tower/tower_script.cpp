#include <sstream>

#include "engine/script.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/adjusted_level_info.h"

// What scripts can do in the tower without going through its screens: "money Soft0 5000"; "floors 3" opens the first
// three; "dragon humbly 2" gives a dragon and puts it to work on floor 2.
namespace Kelmar::inline Hoardkeep {
namespace {

engine::Script::Waiting done() {
    return [] { return true; };
}

engine::Script::Waiting giveMoney(std::string_view arguments) {
    std::istringstream words{std::string(arguments)};
    std::string currency, amount;
    words >> currency >> amount;
    const auto type = enumerationOf<CurrencyType>().valueOf(currency);
    if (!type) throw ArgumentError("there is no currency " + currency);
    UserProfileController::instance()->addMoney(static_cast<CurrencyType>(*type), BigInt(amount));
    return done();
}

engine::Script::Waiting giveDragon(std::string_view arguments) {
    std::istringstream words{std::string(arguments)};
    std::string id;
    int floor = 0, level = 1;
    words >> id >> floor >> level;
    auto& profile = *UserProfileController::instance();
    auto& inventory = *InventoryController::instance();
    const auto dragon = inventory.addCharacterItem(id, CharacterType::Dragon);
    if (dragon.hasException()) dragon.exception().rethrow();
    const Guid item = dragon.value()->itemID;
    profile.setDragon(profile.mapID(), floor, item);
    if (level > 1) {
        const CurrencyCost cost = inventory.getDragonUpgradeCost(item, level - 1);
        profile.addMoney(cost.currencyType, cost.amount);
        inventory.upgradeDragon(item, level - 1);
    }
    return done();
}

// Pays whatever opening them costs.
engine::Script::Waiting openFloors(std::string_view arguments) {
    auto& profile = *UserProfileController::instance();
    const std::string& world = profile.mapID();
    for (int floor = 1; floor <= std::stoi(std::string(arguments)); ++floor) {
        const auto info = AdjustedEggRowInfo::get(world, floor);
        if (profile.getFloorRecord(world, floor)->status == FloorStatus::Blocked) {
            profile.addMoney(info->softCurrencyType, info->blockageSoftCurrencyCost);
            profile.addMoney(CurrencyType::HardCurrency, info->unblockFastForwardCost);
            profile.startUnblockFloor(world, floor);
            profile.skipUnblockWithCurrency(world, floor);
            profile.completeUnblockFloor(world, floor);
        }
        if (profile.getFloorRecord(world, floor)->status != FloorStatus::Locked) continue;
        profile.addMoney(info->softCurrencyType, info->softCurrencyCost);
        const auto outcome = profile.unlockFloorWithSoftCurrency(world, floor);
        if (outcome.hasException()) outcome.exception().rethrow();
    }
    return done();
}

}  // namespace

void addTowerVerbs() {
    engine::Script::add("floors", openFloors);
    engine::Script::add("money", giveMoney);
    engine::Script::add("dragon", giveDragon);
}

}  // namespace Kelmar::inline Hoardkeep
