/*
 * Turns a region's table row and a wave's multipliers into an invaded region, then derives from it
 * how fast eggs break and how long until it is won. The rest writes these records as text.
 */
#include "rules/campaigns/invasion_record.h"

#include "core/format_text.h"
#include "online/synchronized_time.h"

namespace Kelmar::inline Hoardkeep {

std::string InvasionMultiplierInfo::toString() const {
    return formatText(
        "wave: {0}, eggCountMultiplier: {1}, eggHealthMultiplier: {2}, normalReward: {3}, "
        "heavyInvasionEggCountMultiplier: {4}, heavyInvasionEggHealthMultiplier: {5}, heavyReward: {6}, eggModel: {7}",
        wave, eggCountMultiplier, eggHealthMultiplier, normalReward, heavyInvasionEggCountMultiplier,
        heavyInvasionEggHealthMultiplier, heavyReward, eggSkin);
}

std::string InvasionRegionInfo::toString() const {
    return formatText("regionIndex: {0}, regionName: {1}, eggCount: {2}, eggBaseHealth: {3}, maxDragon: {4}",
                      regionIndex, regionName.localized(), eggCount, eggBaseHealth, maxDragon);
}

RegionRecord::RegionRecord(int regionIndex, RegionState state, const InvasionMultiplierInfo& info)
    : regionIndex(regionIndex), state(state), lastUpdateTime(SynchronizedTime::now()) {
    const auto& region = InvasionRegionInfoManager::instance()->get(regionIndex);
    const bool heavy = state == RegionState::HeavyInvasion;
    // Any state but `HeavyInvasion` takes the normal multipliers, here and for the health below.
    const double countFactor = heavy ? info.heavyInvasionEggCountMultiplier : info.eggCountMultiplier;
    eggCount = BigInt(BigIntFloat(countFactor) * BigIntFloat(region.eggCount));
    eggHp = (heavy ? info.heavyInvasionEggHealthMultiplier : info.eggHealthMultiplier) * region.eggBaseHealth;
    // Has to follow the two lines above, as it multiplies their results: 15 eggs of 200 health
    // start at 3000.
    currentTotalEggHp = totalEggHp();
}

BigIntFloat RegionRecord::eggHatchPerHour() const {
    constexpr int secondsPerHour = 3600;
    // Without damage or health the default value stands in for a division by zero. A damage of 50
    // per second against eggs of 200 gives 0.25 a second, so 900 an hour.
    return totalDps.isZero() || eggHp == 0 ? BigIntFloat() : totalDps / BigIntFloat(eggHp) * secondsPerHour;
}

TimeSpan RegionRecord::timeUntilWin() const {
    return cleared ? TimeSpan() : SynchronizedTime::timeUntil(expectedClearTime);
}

std::string RegionRecord::toString() const {
    return formatText("regionIndex: {0}, State: {3}, monsterCount: {1}, monsterHp: {2}", regionIndex, eggCount, eggHp,
                      toText(state));
}

}  // namespace Kelmar::inline Hoardkeep
