/*
 * Keys the subscription table by type and tells whether today's delivery has been claimed.
 */
#include "rules/shop/subscription_info.h"

#include "online/synchronized_time.h"

namespace Kelmar::inline Hoardkeep {

SubscriptionInfoManager::SubscriptionInfoManager() : ExcelConfigInfoManager(&SubscriptionInfo::type) {}

// A claim made exactly at the start of the day counts for that day.
bool SubscriptionRecord::collectedToday() const { return lastCollected >= SynchronizedTime::startOfDay(); }

}  // namespace Kelmar::inline Hoardkeep
