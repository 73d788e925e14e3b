#pragma once

#include "core/guid.h"
#include "core/localized_exception.h"
#include "host/tables/json_config_info.h"
#include "rules/money/big_int_float.h"
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

enum class RegionState { NoInvasion, SmallInvasion, HeavyInvasion };
BOOST_DESCRIBE_ENUM(RegionState, NoInvasion, SmallInvasion, HeavyInvasion)

// How hard a wave is, and what a region of it pays.
struct InvasionMultiplierInfo {
    const std::string& reward(RegionState state) const {
        return state == RegionState::SmallInvasion ? normalReward : heavyReward;
    }
    std::string toString() const;

    int wave = 0;  // from 0
    float eggCountMultiplier = 0;
    BigInt eggHealthMultiplier;
    std::string normalReward;
    float heavyInvasionEggCountMultiplier = 0;
    BigInt heavyInvasionEggHealthMultiplier;
    std::string heavyReward;
    std::string eggSkin;
};
BOOST_DESCRIBE_STRUCT(InvasionMultiplierInfo, (),
                      (wave, eggCountMultiplier, eggHealthMultiplier, normalReward, heavyInvasionEggCountMultiplier,
                       heavyInvasionEggHealthMultiplier, heavyReward, eggSkin))

// A region of the map.
struct InvasionRegionInfo {
    std::string toString() const;

    int regionIndex = 0;
    LocalizationKey regionName;
    BigInt eggCount, eggBaseHealth;
    int maxDragon = 0;
};
BOOST_DESCRIBE_STRUCT(InvasionRegionInfo, (), (regionIndex, regionName, eggCount, eggBaseHealth, maxDragon))

class InvasionMultiplierInfoManager final
    : public JsonConfigInfoManager<int, InvasionMultiplierInfo, InvasionMultiplierInfoManager> {
    int keyFn(const InvasionMultiplierInfo& row) const override { return row.wave; }
};
class InvasionRegionInfoManager final
    : public JsonConfigInfoManager<int, InvasionRegionInfo, InvasionRegionInfoManager> {
    int keyFn(const InvasionRegionInfo& row) const override { return row.regionIndex; }
};

// The event of the week. Until the backend has told of one it has ended before it began.
struct InvasionRecord : ITimed {
    DateTime startTime() const override { return currentInvasionStartDate; }
    DateTime expiryTime() const override { return currentInvasionEndDate; }

    std::vector<int> list;  // the regions that are invaded, the heavy ones first
    int index = 0;          // counts the events
    DateTime currentInvasionStartDate = DateTime::maximum(), currentInvasionEndDate = DateTime::minimum();
    int score = 1;           // the player's wave, from 1
    bool submitted = false;  // the backend knows the score of this event
};

// An invaded region: what is left of its eggs, and the dragons who break them.
struct RegionRecord {
    explicit RegionRecord(int regionIndex = 0) : regionIndex(regionIndex) {}  // nobody invades it
    RegionRecord(int regionIndex, RegionState state, const InvasionMultiplierInfo& info);

    BigInt totalEggHp() const { return eggHp * eggCount; }
    BigIntFloat eggHatchPerHour() const;  // by the dragons who are there
    TimeSpan timeUntilWin() const;
    std::string toString() const;

    int regionIndex;
    RegionState state = RegionState::NoInvasion;
    std::vector<Guid> dragonList;
    BigIntFloat totalDps;
    BigInt eggHp, eggCount, currentTotalEggHp;  // of one egg; at the start; of all that are left
    DateTime lastUpdateTime;                    // up to which the damage is settled
    DateTime expectedClearTime = DateTime::maximum();
    bool cleared = false;
};

}  // namespace Kelmar::inline Hoardkeep
