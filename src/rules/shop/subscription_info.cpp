#include "rules/shop/subscription_info.h"

#include "online/synchronized_time.h"

namespace Kelmar::inline Hoardkeep {

SubscriptionInfoManager::SubscriptionInfoManager()
    : ExcelConfigInfoManager([](const Ref<const SubscriptionInfo>& row) { return row->type; }) {}

bool SubscriptionRecord::collectedToday() const { return lastCollected >= SynchronizedTime::startOfDay(); }

}  // namespace Kelmar::inline Hoardkeep
