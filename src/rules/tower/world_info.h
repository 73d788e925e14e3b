#pragma once

#include "core/date_time.h"
#include "host/tables/config_info.h"
#include "online/synchronized_time.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The tiers of worlds and of the dragons that work in them. MAX_AWAKEN is their number.
enum class Awaken { Awaken0, Awaken1, MAX_AWAKEN };
BOOST_DESCRIBE_ENUM(Awaken, Awaken0, Awaken1, MAX_AWAKEN)

struct AwakenExtension {
    // What the tier earns and pays in.
    static CurrencyType toCurrencyType(Awaken awaken);
};

// A tower in a world of its own: its money, and by how much everything in it is larger than in the first one.
struct WorldInfo {
    std::string worldID;
    Awaken awaken = Awaken::Awaken0;
    BigInt rowSoftCurrencyCostMultiplier;   // on opening a floor
    BigInt rockBlockedLevelCostMultiplier;  // on clearing one of rocks
    BigInt unlockWorldCostOnMap;            // the world's price, in its own currency
    int eggCountMultiplier = 1;
    BigInt eggHealthMultiplier;
    BigInt eggRewardMultiplier;
    CurrencyType currency = CurrencyType::Soft0;
    BigInt elevatorSoftCostMultiplier;
    BigInt elevatorLoadMultiplier;
    BigInt elevatorLoadingSpeedMultiplier;
    BigInt bankSoftCostMultiplier;
    BigInt loadPerTruckMultiplier;  // on what one transporter carries
    BigInt truckLoadingSpeedMultiplier;

    std::string getCurrencyImage() const;
};
BOOST_DESCRIBE_STRUCT(WorldInfo, (),
                      (worldID, awaken, rowSoftCurrencyCostMultiplier, rockBlockedLevelCostMultiplier,
                       unlockWorldCostOnMap, eggCountMultiplier, eggHealthMultiplier, eggRewardMultiplier, currency,
                       elevatorSoftCostMultiplier, elevatorLoadMultiplier, elevatorLoadingSpeedMultiplier,
                       bankSoftCostMultiplier, loadPerTruckMultiplier, truckLoadingSpeedMultiplier))

// The worlds in the order in which the player meets them.
class WorldInfoManager final : public ExcelConfigInfoManager<std::string, Ref<const WorldInfo>, WorldInfoManager> {
public:
    WorldInfoManager();
    bool recalculateExcel() const override { return false; }
};

// What a world earns and pays in.
inline CurrencyType currencyOf(const std::string& worldID) {
    return WorldInfoManager::instance()->get(worldID)->currency;
}

// What the player has made of a world. The first one is open from the start.
struct WorldRecord {
    explicit WorldRecord(std::string mapID = {}) : mapID(std::move(mapID)), unlocked(this->mapID == "1") {}
    Ref<const WorldInfo> info() const { return WorldInfoManager::instance()->get(mapID); }
    CurrencyType currencyType() const { return currencyOf(mapID); }
    // From now on. What waits to be collected stays.
    void startAccumulateIdleCash() {
        lastIdleCashUpdate = SynchronizedTime::now();
        if (savedIdleCash == 0) lastCollected = lastIdleCashUpdate;
    }

    std::string mapID;
    bool unlocked;
    BigInt savedIdleCash;  // earned while away, and not yet collected
    // A saved one that lies in the future stays there until the next look: no absence has begun.
    Moment lastIdleCashUpdate = Moment::planned();  // of `savedIdleCash`
    Moment lastCollected = Moment::planned();
};
BOOST_DESCRIBE_STRUCT(WorldRecord, (), (mapID, unlocked, savedIdleCash, lastIdleCashUpdate, lastCollected))

}  // namespace Kelmar::inline Hoardkeep
