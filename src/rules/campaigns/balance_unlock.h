#pragma once

#include "core/big_int.h"
#include "events/registration.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A campaign that opens for good as soon as the player has so much Soft0 at once. Nothing is spent; the statistics
// remember it, and a red dot tells of it.
class BalanceUnlock {
public:
    BalanceUnlock(const char* statistic, const char* notifier, BigInt unlockCost);
    const BigInt& unlockCost() const { return unlockCost_; }
    const char* statistic() const { return statistic_; }
    const char* notifier() const { return notifier_; }
    bool unlocked() const;

    void initAfterLoad();  // begins to watch the loaded player's balance
    void stopWatching() { onFirstTimeReg_ = {}; }

private:
    void checkUnlock(const BigInt& balance);

    const char *statistic_, *notifier_;
    BigInt unlockCost_;
    Ref<Registration> onFirstTimeReg_;
};

}  // namespace Kelmar::inline Hoardkeep
