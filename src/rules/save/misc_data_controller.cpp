/*
 * Decides whether a rating may be asked for, and runs the burst of income earned with a video. The
 * burst starts a boost, sums up what is earned meanwhile and ends through `tvBurstWatch_`, whose
 * callback publishes the state. Only `miscRecord` goes into the profile; the burst's end and gains
 * don't.
 */
#include "rules/save/misc_data_controller.h"

#include "online/ad_service.h"
#include "online/synchronized_time.h"
#include "rules/flow/shell_service.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"

namespace Kelmar::inline Hoardkeep {

bool MiscDataController::canShowRatingPopup() const {
    if (miscRecord.hasShowRatingPopup || Service<IShellService>::get().tutorialActive()) return false;
    if (StatisticController::instance()->totalActivePlayTime() < TimeSpan::fromMinutes(15)) return false;
    const auto reward = DailyRewardController::instance()->lastRewardIndex(DailyRewardType::Standard);
    if (!reward) return false;
    // Reward indices wrap around: last answered at 28 and now at 3 gives -25, then 5 with the 30
    // added, which is just enough; at 2 it would be 4, too early.
    const int passed = *reward - miscRecord.lastShowRatingPopupDailyRewardIdx;
    return (passed < 1 ? passed + 30 : passed) >= PeriodForShowRatingPopupAgain;  // they begin anew every month
}

Ref<Future<bool>> MiscDataController::watchTvBurst() {
    return Service<IAdService>::get().earn(AdPlacementID::TV_BURST, [this] { startTvBurst(); });
}

void MiscDataController::startTvBurst() {
    constexpr int seconds = 30;
    const auto& profile = UserProfileController::instance();
    Boosts::instance()->activateBoost(BoostMultiplierRecord::MONEY_RAIN, seconds, BoostType::AdBoost);
    tvBurstReg_ = profile->onEarnMoney().register_([this](CurrencyType type, const BigInt& amount) {
        // The event carries amounts with boosts included, so these are the full gains, summed per
        // currency from 0.
        tvBurstGains_->upsert(type, tvBurstGains_->getOrElse(type, 0) + amount);
    });
    // Set before `look`, because `followTvBurst` compares the time with it.
    tvBurstEnd_ = SynchronizedTime::now() + TimeSpan::fromSeconds(seconds);
    tvBurstWatch_.look();
}

void MiscDataController::followTvBurst() {
    tvBurstWatch_.expect(tvBurstEnd_);
    // While the burst runs only its end is published; the cleanup below waits for a call at or
    // after that time.
    if (SynchronizedTime::now() < tvBurstEnd_) return tvBurst_->setValue(tvBurstEnd_);
    tvBurst_->setValue(DateTime::minimum());
    tvBurstGains_->clear();
    tvBurstReg_ = {};
}

void MiscDataController::saveMiscDataToLocal(ProfileData& data) const { data.miscRecord = miscRecord; }
void MiscDataController::loadMiscDataFromLocal(const ProfileData& data) {
    miscRecord = data.miscRecord;
    tvBurstWatch_.start();
}

}  // namespace Kelmar::inline Hoardkeep
