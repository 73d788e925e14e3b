/*
 * Keeps up the rates at which worlds earn while idle and turns elapsed time into money. Listeners
 * set up by initialize write the rates of floors, banks and elevators into three base maps. From
 * these the constructor derives the sum of each world's floors, the smallest of the three parts,
 * the sum for each currency and that sum times the treehouse multiplier. updateSavedIdleCash
 * applies a world's rate to the time since its last update, cut into stretches at which boosts
 * began or ended.
 */
#include "rules/money/idle_cash_controller.h"

#include "core/extensions/enum_extension.h"
#include "observable/map/min_value_map.h"
#include "observable/map/operators.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/game_run.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Rate = BigIntFloat;

constexpr int IdleCashPenalty = 10;  // what idle worlds earn is divided by it

const Ref<UserProfileController>& profile() { return UserProfileController::instance(); }

// Sums of rates for each group.
template <class M, class F>
auto sums(const M& rates, F groupOf) {
    // The sums are kept up to date by adding and subtracting single rates, so one changed floor
    // doesn't need its whole group summed again.
    return Observable::consolidate(
        rates, [groupOf](const auto& key, const Rate&) { return groupOf(key); },
        [](const auto&, const Rate& rate) { return rate; },
        [](const Rate& sum, const auto&, const Rate& rate) { return sum + rate; },
        [](const Rate& sum, const auto&, const Rate& rate) { return sum - rate; });
}

// Records change with every coin that moves, their rates seldom do.
template <class K>
void put(const Ref<MutableMap<K, Rate>>& rates, const K& key, const Rate& rate) {
    // Writing an equal rate would make every derived map work for nothing.
    const Rate* old = rates->tryGetValue(key);
    if (!old || *old != rate) rates->upsert(key, rate);
}

Rate floorRate(const std::string& mapID, int row) {
    const auto& floor = profile()->getFloorRecord(mapID, row);
    const auto* dragon = InventoryController::instance()->dragonMap->tryGetValue(floor->characterID);
    // A floor that isn't in normal state or has no dragon earns nothing, but still gets an entry
    // of 0.
    if (floor->status != FloorStatus::Normal || !dragon) return 0;
    const Rate damage = (*dragon)->getDps();
    // Also keeps the division by damage below from dividing by zero.
    if (damage <= 0) return 0;
    const auto eggs = AdjustedEggRowInfo::get(mapID, row);
    // An egg takes at least a second.
    const Rate seconds =
        damage >= eggs->eggHealth ? Rate(eggs->respawnTime + 1) : eggs->eggHealth / damage + Rate(eggs->respawnTime);
    // Two eggs of 100 health, reward 50 and respawn time 3, against damage 20, take 100 / 20 + 3 =
    // 8 seconds. That is 100 / 8 = 12.5 a second and 1.25 after the penalty, with a reward
    // multiplier of 1. Damage 200 would make it 3 + 1 = 4 seconds.
    return eggs->eggCount * eggs->eggReward / seconds * (*dragon)->getRewardMultiplier() / IdleCashPenalty;
}

}  // namespace

// Floors of 30 and 20 make 50; with a bank of 40 and an elevator of 60 the world earns 40, its
// smallest part. The derived maps read the base maps, which therefore have to be declared before
// them in the class.
IdleCashController::IdleCashController()
    : idleCashOfAllFloor(sums(floors_, [](const StringIntPair& floor) { return floor.key; })),
      idleCashOfEachWorld(make<MinValueMap<std::string, Rate>>(
          std::vector<Ref<Map<std::string, Rate>>>{idleCashOfAllFloor, banks_, elevators_})),
      sumOfIdleCash(sums(idleCashOfEachWorld, currencyOf)),
      totalMultipliedIdleCash(Observable::elementAggregate(
          sumOfIdleCash, [](const Rate& sum, const Rate& multiplier) { return sum * multiplier; }, {multipliers_})) {
    // Neutral until the treehouse's value is read, so products and `at` work from the start.
    for (const CurrencyType type : CurrencyHelper::softCurrencyTypes()) multipliers_->add(type, 1);
}

void IdleCashController::initialize() {
    // Drops the listeners of an earlier call, which would otherwise run twice.
    clear();
    const auto updateAllFloor = [this] {
        // Recalculates the floors that have a rate already; new ones come in through the floor
        // records.
        for (const StringIntPair& floor : floors_->getKeys()) updateFloor(floor.key, floor.value);
    };
    const auto updateAllBank = [this] {
        for (const std::string& mapID : banks_->getKeys()) updateBank(mapID);
    };
    const auto updateAllElevator = [this] {
        for (const std::string& mapID : elevators_->getKeys()) updateElevator(mapID);
    };
    using namespace BulkChangeExtension;
    regs_ += registerNewValue(*profile()->bankRecordMap,
                              [this](const std::string& mapID, const auto&, const auto&) { updateBank(mapID); });
    regs_ += registerNewValue(*profile()->elevatorRecordMap,
                              [this](const std::string& mapID, const auto&, const auto&) { updateElevator(mapID); });
    regs_ += registerNewValue(*profile()->floorRecordMap, [this](const StringIntPair& floor, const auto&, const auto&) {
        updateFloor(floor.key, floor.value);
    });
    const auto& inventory = InventoryController::instance();
    // A changed dragon matters only while it is on a floor. Putting another dragon there changes
    // the floor's record, which has its own listener above.
    regs_ += registerNewValue(*inventory->dragonMap, [this, inventory](const Guid& dragon, const auto&, const auto&) {
        if (const auto* floor = inventory->dragonFloorMap->tryGetValue(dragon))
            updateFloor((*floor)->mapID, (*floor)->row);
    });
    // Talents that are new have no level yet.
    regs_ += registerUpdateOnly(*GalleryController::instance()->talentRecordMap,
                                [updateAllFloor](const auto&, const auto&, const auto&) { updateAllFloor(); });
    regs_ += Observable::monitor(*TreehouseController::instance()->treehouseMap, TreehouseType::increaseIdleCash,
                                 [this] { updateAllMultiplier(); });
    regs_ += AdjustedDragonLevelInfo::onRecalculateInfo().register_(updateAllFloor);
    regs_ += AdjustedEggRowInfo::onRecalculateInfo().register_(updateAllFloor);
    regs_ += AdjustedBankLevelInfo::onRecalculateInfo().register_(updateAllBank);
    regs_ += AdjustedElevatorLevelInfo::onRecalculateInfo().register_(updateAllElevator);

    // Everything is worked out once more, because changes made while nothing listened were missed.
    // Rates that come out the same are not written again.
    for (const auto& [key, floor] : *profile()->floorRecordMap) updateFloor(key.key, key.value);
    for (const auto& [mapID, world] : *profile()->worldRecordMap) {
        updateBank(mapID);
        updateElevator(mapID);
    }
    updateAllMultiplier();
}

// Only the listening ends. The rates stay, so idle money can still be worked out from the last
// known ones.
void IdleCashController::clear() { regs_.unregister(); }

void IdleCashController::terminate() {
    floors_->clear();
    banks_->clear();
    elevators_->clear();
    // Set back to 1 instead of removed, since the getters read them with `at`. Ending the
    // listeners is left to `clear`.
    for (const CurrencyType type : EnumExtension::getValuesAs<CurrencyType>()) multipliers_->upsert(type, 1);
}

void IdleCashController::updateFloor(const std::string& mapID, int row) {
    put(floors_, {mapID, row}, floorRate(mapID, row));
}

void IdleCashController::updateBank(const std::string& mapID) {
    // The world needs a bank record by now, as it is read with `at`.
    const int level = profile()->bankRecordMap->at(mapID)->level;
    put(banks_, mapID, AdjustedBankLevelInfo::get(mapID, level)->totalTransportation / IdleCashPenalty);
}

void IdleCashController::updateElevator(const std::string& mapID) {
    const int level = profile()->elevatorRecordMap->at(mapID)->level;
    put(elevators_, mapID, AdjustedElevatorLevelInfo::get(mapID, level)->totalTransportation / IdleCashPenalty);
}

void IdleCashController::updateAllMultiplier() {
    const Rate multiplier(TreehouseController::instance()->getTreehouseRoomBuff(TreehouseType::increaseIdleCash));
    // The treehouse's buff is the same for every soft currency; other currencies are left alone.
    for (const CurrencyType type : CurrencyHelper::softCurrencyTypes()) put(multipliers_, type, multiplier);
}

BigIntFloat IdleCashController::getFloorIdleCashRate(const std::string& mapID, int row) {
    const StringIntPair floor{mapID, row};
    // A floor may be asked for before any listener has seen it, so its rate is worked out on
    // demand.
    if (!floors_->containsKey(floor)) updateFloor(mapID, row);
    return floors_->at(floor) * multipliers_->at(currencyOf(mapID));
}

BigIntFloat IdleCashController::getFloorTotalIdleCashRate(const std::string& mapID) const {
    // Unlike the getters below, this expects the world to have a floor with a rate; they take 0
    // for an unknown world.
    return idleCashOfAllFloor->at(mapID) * multipliers_->at(currencyOf(mapID));
}

BigIntFloat IdleCashController::getBankIdleCashRate(const std::string& mapID) const {
    return banks_->getOrElse(mapID, 0) * multipliers_->at(currencyOf(mapID));
}

BigIntFloat IdleCashController::getElevatorIdleCashRate(const std::string& mapID) const {
    return elevators_->getOrElse(mapID, 0) * multipliers_->at(currencyOf(mapID));
}

BigIntFloat IdleCashController::getMultipliedWorldIdleCashRate(const std::string& mapID) const {
    return idleCashOfEachWorld->getOrElse(mapID, 0) * multipliers_->at(currencyOf(mapID));
}

BigIntFloat IdleCashController::applyBoostToIdleCashRate(const BigIntFloat& rate) {
    // Uses the idle multiplier, which also holds the shop's lasting idle bonus, not the one for
    // the tower being played.
    return rate * Boosts::instance()->getIdleMultiplierAtTimeStamp(SynchronizedTime::now());
}

BigIntFloat IdleCashController::getBoostedAllWorldIdleCashRate(CurrencyType currency) const {
    return applyBoostToIdleCashRate(totalMultipliedIdleCash->getOrElse(currency, 0));
}

BigIntFloat IdleCashController::getBoostedAllWorldIdleCashRate(const std::string& mapID) const {
    return getBoostedAllWorldIdleCashRate(currencyOf(mapID));
}

void IdleCashController::updateSavedIdleCash(const std::string& mapID) {
    const DateTime from = profile()->worldRecordMap->at(mapID)->lastIdleCashUpdate;
    Rate total = 0;
    // A world that was never updated has no start to count from and earns 0, as does one whose
    // last update isn't in the past.
    if (from != DateTime::minimum() && from < SynchronizedTime::now()) {
        // The present rate stands for the whole time away; only the boosts are looked up for each
        // stretch.
        const Rate rate = getMultipliedWorldIdleCashRate(mapID);
        const auto& boosts = Boosts::instance();
        const auto moments = boosts->getBoostTimeStampList(from);
        for (std::size_t i = 1; i < moments.size(); ++i) {
            const Rate seconds(BigInt((moments[i] - moments[i - 1]).ticks), 7);
            // The multiplier at the start of a stretch holds to its end, because each change of a
            // boost begins a new one. At rate 10 over 100 seconds, with only a 2x boost from 20 to
            // 70, that is 200 + 1000 + 300 = 1500.
            total += rate * seconds * boosts->getIdleMultiplierAtTimeStamp(moments[i - 1]);
        }
    }
    // Made whole once, after all stretches are added, so that rounding doesn't pile up. A total of
    // 0 is passed on as well.
    profile()->gainWorldIdleCash(mapID, static_cast<BigInt>(total));
}

void IdleCashController::updateIdleWorlds() {
    if (idleCashOfEachWorld->count() == 0) return;  // what they earn isn't known before the first tower stands
    std::vector<std::string> idle;
    // The names are gathered first, so that paying doesn't touch the world records while they are
    // being gone through.
    for (const auto& [mapID, world] : *profile()->worldRecordMap)
        if (world->unlocked && mapID != profile()->mapID()) idle.push_back(mapID);
    for (const std::string& mapID : idle) updateSavedIdleCash(mapID);
    // Has to come after the payments, which still look up ended boosts. While no game is being
    // played the ended ones are kept.
    if (GameRun::instance()->playing()) Boosts::instance()->clearExpiredBoosts();
}

}  // namespace Kelmar::inline Hoardkeep
