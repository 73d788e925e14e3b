/*
 * Watches the Soft0 balance of a loaded player until it reaches the cost, then records the unlock
 * in the statistics, lights the notifier and stops watching.
 */
#include "rules/campaigns/balance_unlock.h"

#include "observable/monitors.h"
#include "rules/flow/notify_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {

BalanceUnlock::BalanceUnlock(const char* statistic, const char* notifier, BigInt unlockCost)
    : statistic_(statistic), notifier_(notifier), unlockCost_(std::move(unlockCost)) {}

bool BalanceUnlock::unlocked() const { return StatisticController::instance()->getStatistic<bool>(statistic_); }

void BalanceUnlock::initAfterLoad() {
    const auto& balances = *UserProfileController::instance()->currencyMap;
    if (!unlocked())
        onFirstTimeReg_ = Observable::monitorNewValue(balances, CurrencyType::Soft0,
                                                      [this](const BigInt& balance) { checkUnlock(balance); });
    // The loaded balance may already be enough, so it is checked here without waiting for a
    // change.
    checkUnlock(balances.at(CurrencyType::Soft0));
}

void BalanceUnlock::checkUnlock(const BigInt& balance) {
    // Reaching the cost exactly is enough: with a cost of 100, a balance of 100 unlocks and 99
    // does not.
    if (unlocked() || balance < unlockCost_) return;
    StatisticController::instance()->setStatistic(statistic_, true);
    NotifyController::instance()->activateNotifier(notifier_);
    stopWatching();
}

}  // namespace Kelmar::inline Hoardkeep
