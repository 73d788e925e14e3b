/*
 * Combines the configured rows of levels and egg rows with the factors of the world, treehouse
 * rooms, accessories, prestige and referrals. AdjustedInfo builds each combined row on first
 * request and keeps it until clear. AdjustedLevels adds prices and payout milestones, with the
 * prices taken from running sums that worlds share. The constructors read the factors only once,
 * so whoever changes a factor must call the matching function of AdjustedFactors, which empties
 * the affected caches and fires their events.
 */
#include "rules/tower/adjusted_level_info.h"

#include <map>

#include "rules/account/community_controller.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/egg_info.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/prestige_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

BigIntFloat room(TreehouseType type) {
    return BigIntFloat(TreehouseController::instance()->getTreehouseRoomBuff(type));
}
BigIntFloat accessory(AccessoriesType type) {
    return BigIntFloat(AccessoriesController::instance()->getActiveAccessories(type)->multiplier());
}
Ref<const WorldInfo> world(const std::string& mapID) { return WorldInfoManager::instance()->get(mapID); }

// Where the levels of each kind stand, and by how much the world makes them dearer.
template <class T>
struct Table;
// Each specialization takes the same key as the info it serves. Banks and elevators ignore the
// world for rows and payouts, and use it only for the cost factor.
template <>
struct Table<AdjustedBankLevelInfo> {
    static const auto& rows(const std::string&) { return BankLevelInfoManager::instance()->allValues(); }
    static const auto& payouts(const std::string&) { return BankLevelInfoManager::instance()->payouts(); }
    static BigInt costFactor(const std::string& mapID) { return world(mapID)->bankSoftCostMultiplier; }
};
template <>
struct Table<AdjustedElevatorLevelInfo> {
    static const auto& rows(const std::string&) { return ElevatorLevelInfoManager::instance()->allValues(); }
    static const auto& payouts(const std::string&) { return ElevatorLevelInfoManager::instance()->payouts(); }
    static BigInt costFactor(const std::string& mapID) { return world(mapID)->elevatorSoftCostMultiplier; }
};
template <>
struct Table<AdjustedDragonLevelInfo> {
    // Dragons have one list for each pair of awaken and rarity, so every pair gets its own running
    // sums in Prices.
    static const auto& rows(Awaken awaken, Rarity rarity) {
        return DragonLevelInfoManager::instance()->get(awaken, rarity)->list;
    }
    static const auto& payouts(Awaken awaken, Rarity rarity) {
        return DragonLevelInfoManager::instance()->payouts(awaken, rarity);
    }
    // No world is part of a dragon's key, and its constructor leaves the cost of the row as it is,
    // so the factor is 1.
    static BigInt costFactor(Awaken, Rarity) { return 1; }
};

// Some lists hold rows by value and others by Ref. These two overloads let prices read both in the
// same loop.
const BaseUpgradeLevelInfoRow& level(const BaseUpgradeLevelInfoRow& row) { return row; }
template <class Row>
const BaseUpgradeLevelInfoRow& level(const Ref<const Row>& row) {
    return *row;
}

// The cache of one kind of info, with its event. The event lives here and not in the infos, so
// registrations outlast a clear.
template <class T, class... Key>
struct Entries final : Object {
    std::map<std::tuple<Key..., int>, Ref<const T>> byNumber;
    SmartEvent<> onRecalculateInfo{this};
};
// Of each list of levels that somebody has asked for.
struct Prices final : Object {
    // The key is the address of a list, so a list must neither move nor change once its prices are
    // held. They contain no world factor and are not touched by AdjustedInfo::clear.
    std::map<const void*, LevelPrices> plain;
};

constexpr int decimals = BigIntFloat::STANDARD_ACCURACY;
// The sums count in millionths, and price divides by this to get back to whole currency. It has to
// match decimals: changing one without the other would shift every price.
constexpr int unit = 1'000'000;

}  // namespace

// Builds running sums with a leading 0, so that any stretch of levels costs one subtraction. Costs
// of 10 and 15 without factors give 0, 10000000 and 25000000. Costs must not be negative, since
// affordable searches the sums as a sorted list.
LevelPrices::LevelPrices(const std::vector<BigInt>& costs, const std::vector<BigIntFloat>& factors) {
    std::vector<BigInt> sums{0};
    sums.reserve(costs.size() + 1);
    for (const BigInt& cost : costs) {
        BigIntFloat price(cost);
        for (const BigIntFloat& factor : factors) price *= factor;
        sums.push_back(sums.back() + price.withAccuracy(decimals).bigInteger);
    }
    sums_ = std::make_shared<const std::vector<BigInt>>(std::move(sums));
}

// Starts from the whole price of each level, with factor_ already in it, and builds new sums.
// Fractions of a price are therefore gone before the new factors apply.
LevelPrices LevelPrices::times(const std::vector<BigIntFloat>& factors) const {
    std::vector<BigInt> costs;
    for (int level = 0; level < maxLevel(); ++level) costs.push_back(price(level, 1));
    return LevelPrices(costs, factors);
}

// The copy shares the sums and differs only in factor_, so no table is built. The factor must not
// be zero, because affordable divides by it.
LevelPrices LevelPrices::times(const BigInt& factor) const {
    LevelPrices dearer = *this;
    dearer.factor_ *= factor;
    return dearer;
}

BigInt LevelPrices::price(int level, int levelInc) const {
    // Comes before the range check, so buying nothing costs 0 at any level. affordable relies on
    // this when the balance buys no level.
    if (levelInc < 1) return 0;
    // Written as a subtraction so that a huge levelInc cannot overflow in level + levelInc.
    if (level < 0 || levelInc > maxLevel() - level) throw IndexError();
    // Dividing once at the end lets fractions of several levels add up: two levels at 1.5 cost 3
    // together, though one alone costs 1.
    return ((*sums_)[level + levelInc] - (*sums_)[level]) * factor_ / unit;
}

// Finds by binary search how many levels the balance buys from this one on, and what they cost. At
// the last level, or outside the range, the purchase is empty.
LevelPrices::Purchase LevelPrices::affordable(int level, const BigInt& balance) const {
    if (level < 0 || level >= maxLevel()) return {};
    const auto from = sums_->begin() + level;
    // The balance is brought to the scale of the sums, and the search ends at the first sum above
    // it. With sums of 0, 10000000 and 25000000, level 0, factor 1 and a balance of 24, that is
    // the third sum, so one level is bought for 10.
    const auto beyond = std::upper_bound(from, sums_->end(), BigInt(*from + balance * unit / factor_));
    // One is taken off because from itself is counted. A negative balance finds from at once and
    // would give -1, which becomes 0.
    const int levels = std::max(static_cast<int>(beyond - from) - 1, 0);
    return {levels, price(level, levels)};
}

template <class T, class... Key>
Ref<const T> AdjustedInfo<T, Key...>::get(const Key&... key, int number) {
    // Indexing creates an empty entry, which is filled below. Should the constructor throw, the
    // entry stays empty and the next call tries again.
    auto& entry = singleton<Entries<T, Key...>>()->byNumber[{key..., number}];
    if (!entry) entry = std::make_shared<T>(key..., number);
    return entry;
}

template <class T, class... Key>
void AdjustedInfo<T, Key...>::clear() {
    const auto& entries = singleton<Entries<T, Key...>>();
    // Emptied before the event fires, so that a listener calling get receives new numbers. Infos
    // already handed out live on with the old ones, and their holders have to ask again.
    entries->byNumber.clear();
    entries->onRecalculateInfo.fire();
}

template <class T, class... Key>
Event<>& AdjustedInfo<T, Key...>::onRecalculateInfo() {
    return singleton<Entries<T, Key...>>()->onRecalculateInfo;
}

template <class T, class... Key>
LevelPrices AdjustedLevels<T, Key...>::prices(const Key&... key) {
    const auto& rows = Table<T>::rows(key...);  // all worlds have the same levels
    // The sums are built only the first time a list is seen; later calls find them by its address.
    const auto [plain, isNew] = singleton<Prices>()->plain.try_emplace(&rows);
    if (isNew) {
        std::vector<BigInt> costs;
        for (const auto& row : rows) costs.push_back(level(row).softCurrencyCost);
        plain->second = LevelPrices(costs);
    }
    // The world's factor goes on a copy, so the held prices stay plain and serve the next world
    // too.
    return plain->second.times(Table<T>::costFactor(key...));
}

template <class T, class... Key>
Ref<const T> AdjustedLevels<T, Key...>::getLastPayoutInfo(const Key&... key, int level) {
    // A payout level of 0 means that there is none, and the result is then an empty Ref that
    // callers must check for.
    const int payout = Table<T>::payouts(key...).getLastPayoutLevel(level);
    return payout ? T::get(key..., payout) : Ref<const T>();
}

template <class T, class... Key>
Ref<const T> AdjustedLevels<T, Key...>::getNextPayoutInfo(const Key&... key, int level) {
    const int payout = Table<T>::payouts(key...).getNextPayoutLevel(level);
    return payout ? T::get(key..., payout) : Ref<const T>();
}

template <class T, class... Key>
std::vector<Ref<const T>> AdjustedLevels<T, Key...>::getAllPayoutInfoWithinRange(const Key&... key, int currentLevel,
                                                                                 int targetLevel) {
    std::vector<Ref<const T>> infos;
    for (const int payout : Table<T>::payouts(key...).getAllPayoutLevelWithinRange(currentLevel, targetLevel))
        infos.push_back(T::get(key..., payout));
    return infos;
}

template <class T, class... Key>
int AdjustedLevels<T, Key...>::getPayout(const Key&... key, int currentLevel, int targetLevel) {
    // Stays 0 when no milestone lies in the range.
    int sum = 0;
    for (const auto& milestone : getAllPayoutInfoWithinRange(key..., currentLevel, targetLevel))
        sum += milestone->hardCurrencyPayout;
    return sum;
}

AdjustedBankLevelInfo::AdjustedBankLevelInfo(const std::string& mapID, int level) {
    const auto row = BankLevelInfoManager::instance()->get(level);
    const auto map = world(mapID);
    // Copies the common fields in one go. It has to come before the cost is multiplied, or it
    // would overwrite the result.
    static_cast<BaseUpgradeLevelInfoRow&>(*this) = *row;
    softCurrencyCost *= map->bankSoftCostMultiplier;
    transporter = row->transporter;
    walkingSpeed = row->walkingSpeed;
    loadPerTransporter = row->loadPerTransporter * room(TreehouseType::increaseBankLoad) * map->loadPerTruckMultiplier *
                         accessory(AccessoriesType::Transporter);
    loadingSpeed = BigInt(row->loadingSpeed * map->truckLoadingSpeedMultiplier);
    // The time spent walking. The cast keeps the division from dropping fractions: a distance of 5
    // at speed 2 takes 2.5.
    const BigIntFloat way(static_cast<float>(row->distance) / row->walkingSpeed);
    // What all transporters carry in one round, divided by the time of that round. Two
    // transporters with a load of 100 each, a loading speed of 50 and a way of 3 give 200 / (2 +
    // 3) = 40.
    totalTransportation = transporter * loadPerTransporter / (loadPerTransporter / loadingSpeed + way);
}

int AdjustedBankLevelInfo::count() { return static_cast<int>(BankLevelInfoManager::instance()->allValues().size()); }

AdjustedElevatorLevelInfo::AdjustedElevatorLevelInfo(const std::string& mapID, int level) {
    const auto row = ElevatorLevelInfoManager::instance()->get(level);
    const auto map = world(mapID);
    static_cast<BaseUpgradeLevelInfoRow&>(*this) = *row;
    softCurrencyCost *= map->elevatorSoftCostMultiplier;
    movementSpeed = row->movementSpeed;
    maxLoad = row->load * room(TreehouseType::increaseElevatorLoad) * map->elevatorLoadMultiplier *
              accessory(AccessoriesType::Elevator);
    // This speed enters the total below twice, as does the load. A maxLoad of 120, a loadingSpeed
    // of 60 and a movementSpeed of 1 give 120 / (4 + 4) = 15.
    loadingSpeed = BigInt(row->loadingSpeed * map->elevatorLoadingSpeedMultiplier);
    // As if every ride went two floors down and up again.
    totalTransportation = maxLoad / (2 * maxLoad / loadingSpeed + BigIntFloat(4 / row->movementSpeed));
}

int AdjustedElevatorLevelInfo::count() {
    return static_cast<int>(ElevatorLevelInfoManager::instance()->allValues().size());
}

AdjustedDragonLevelInfo::AdjustedDragonLevelInfo(Awaken awaken, Rarity rarity, int level)
    : awaken(awaken), rarity(rarity) {
    const TowerLevelInfoRow& row = DragonLevelInfoManager::instance()->get(awaken, rarity, level);
    static_cast<BaseUpgradeLevelInfoRow&>(*this) = row;
    // The accessory of the type Bank counts for the damage of dragons, not for the bank.
    // AdjustedFactors::changed follows the same pairing.
    damageMultiplier = row.damageMultiplier * room(TreehouseType::increaseDamage) * accessory(AccessoriesType::Bank) *
                       PrestigeInfoManager::instance()->getCurrent(awaken).damageMultiplier;
    // The whole and the fractional part are added before the room's factor applies: 3 and 0.5 with
    // a factor of 2 give 7.
    rewardMultiplier =
        (row.rewardMultiplierInt + BigIntFloat(row.rewardMultiplierFloat)) * room(TreehouseType::rewardMultiplier);
}

int AdjustedDragonLevelInfo::rarityMaxLvCount(Awaken awaken, Rarity rarity) {
    return static_cast<int>(DragonLevelInfoManager::instance()->get(awaken, rarity)->list.size());
}

AdjustedEggRowInfo::AdjustedEggRowInfo(const std::string& mapID, int number) : mapID(mapID) {
    const auto row = EggRowInfoManager::instance()->get(number);
    const auto map = world(mapID);
    const auto eggs = EggLevelInfoManager::instance()->get();
    floor = row->row;
    softCurrencyType = map->currency;
    softCurrencyCost = row->softCurrencyCost * row->rowSoftCurrencyCostMultiplier * map->rowSoftCurrencyCostMultiplier;
    hardCurrencyCost = row->hardCurrencyCost;
    eggHealth = row->eggHealth * map->eggHealthMultiplier;
    // The leading BigIntFloat(1) makes the whole chain of factors multiply as BigIntFloat, since
    // the product is formed from left to right. Prestige is read for the awaken of this world,
    // which is why prestigeChanged clears the egg rows too.
    eggReward = eggs->eggReward * (BigIntFloat(1) * row->eggRewardIncreaseMultiplier * map->eggRewardMultiplier *
                                   accessory(AccessoriesType::MoneyBox) *
                                   PrestigeInfoManager::instance()->getCurrent(map->awaken).rewardMultiplier *
                                   CommunityController::instance()->getReferralMultiplier());
    eggCount = eggs->eggs * map->eggCountMultiplier;
    respawnTime = eggs->respawnTime;
    walkingSpeed = static_cast<float>(row->walkingTime) / static_cast<float>(row->distance);
    blockage = row->blockage;
    blockageSoftCurrencyCost = row->blockageSoftCurrencyCost * map->rockBlockedLevelCostMultiplier;
    softCurrencyUnlockTime = TimeSpan::fromHours(row->softCurrencyUnlockTime);
    unblockFastForwardCost = row->unlockFastForwardCost;
}

// Clears the kind of info whose constructor reads this room. The pairs must follow the calls of
// room above: a constructor that reads another room needs its case here, or its cached numbers
// stay old.
void AdjustedFactors::changed(TreehouseType room) {
    switch (room) {
        case TreehouseType::rewardMultiplier:
        case TreehouseType::increaseDamage:
            return AdjustedDragonLevelInfo::clear();
        case TreehouseType::increaseElevatorLoad:
            return AdjustedElevatorLevelInfo::clear();
        case TreehouseType::increaseBankLoad:
            return AdjustedBankLevelInfo::clear();
        case TreehouseType::dragonCooldownReduction:
        case TreehouseType::increaseIdleCash:
            return;  // asked for anew each time
    }
}

// The same for the calls of accessory. MoneyBox affects only the egg rows, through eggReward.
void AdjustedFactors::changed(AccessoriesType worn) {
    switch (worn) {
        case AccessoriesType::Bank:
            return AdjustedDragonLevelInfo::clear();
        case AccessoriesType::Elevator:
            return AdjustedElevatorLevelInfo::clear();
        case AccessoriesType::Transporter:
            return AdjustedBankLevelInfo::clear();
        case AccessoriesType::MoneyBox:
            return AdjustedEggRowInfo::clear();
    }
}

// Both constructors read PrestigeInfoManager. The dragons' event fires before the egg rows are
// cleared, so its listeners may still meet old egg rows.
void AdjustedFactors::prestigeChanged() {
    AdjustedDragonLevelInfo::clear();
    AdjustedEggRowInfo::clear();
}

void AdjustedFactors::referralsChanged() { AdjustedEggRowInfo::clear(); }

void AdjustedFactors::allChanged() {
    AdjustedBankLevelInfo::clear();
    AdjustedElevatorLevelInfo::clear();
    AdjustedDragonLevelInfo::clear();
    AdjustedEggRowInfo::clear();
}

// The templates are defined in this source file, so other files can link only to the
// instantiations listed here. A new kind needs its own line, and a Table as well if it uses
// AdjustedLevels. Egg rows have no Table and therefore only the first.
template class AdjustedInfo<AdjustedBankLevelInfo, std::string>;
template class AdjustedInfo<AdjustedElevatorLevelInfo, std::string>;
template class AdjustedInfo<AdjustedDragonLevelInfo, Awaken, Rarity>;
template class AdjustedInfo<AdjustedEggRowInfo, std::string>;
template class AdjustedLevels<AdjustedBankLevelInfo, std::string>;
template class AdjustedLevels<AdjustedElevatorLevelInfo, std::string>;
template class AdjustedLevels<AdjustedDragonLevelInfo, Awaken, Rarity>;

}  // namespace Kelmar::inline Hoardkeep
