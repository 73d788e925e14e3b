#include "rules/campaigns/invasion_record.h"

#include "online/synchronized_time.h"

namespace Kelmar::inline Hoardkeep {

RegionRecord::RegionRecord(int regionIndex, RegionState state, const InvasionMultiplierInfo& info)
    : regionIndex(regionIndex), state(state), lastUpdateTime(SynchronizedTime::now()) {
    const auto& region = InvasionRegionInfoManager::instance()->get(regionIndex);
    const bool heavy = state == RegionState::HeavyInvasion;
    const double countFactor = heavy ? info.heavyInvasionEggCountMultiplier : info.eggCountMultiplier;
    eggCount = BigInt(BigIntFloat(countFactor) * BigIntFloat(region.eggCount));
    eggHp = (heavy ? info.heavyInvasionEggHealthMultiplier : info.eggHealthMultiplier) * region.eggBaseHealth;
    currentTotalEggHp = eggCount * eggHp;
}

BigIntFloat RegionRecord::eggHatchPerHour() const {
    constexpr int secondsPerHour = 3600;
    return totalDps.isZero() || eggHp == 0 ? BigIntFloat() : totalDps / BigIntFloat(eggHp) * secondsPerHour;
}

TimeSpan RegionRecord::timeUntilWin() const {
    return cleared ? TimeSpan() : SynchronizedTime::timeUntil(expectedClearTime);
}

}  // namespace Kelmar::inline Hoardkeep
