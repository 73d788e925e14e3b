#include "rules/goals/daily_reward_controller.h"

#include "core/localized_exception.h"

namespace Kelmar::inline Hoardkeep {

Validation<bool> DailyRewardController::addDailyRewardQuota(const DailyRewardReward&) {
    return LocalizedException::invalidOperation();
}

}  // namespace Kelmar::inline Hoardkeep
