#pragma once

#include "core/process_wide.h"
#include "events/variable.h"
#include "futures/validation.h"
#include "observable/seq/mutable_single_seq.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct NonConsumableReward;
struct SubscriptionReward;

// Deliveries that come every day for a while.
enum class SubscriptionType { StandardDailyDelivery, SpecialDailyDelivery };
BOOST_DESCRIBE_ENUM(SubscriptionType, StandardDailyDelivery, SpecialDailyDelivery)

// What the player has bought for good or for a time. The shop isn't open yet: nothing is owned and nothing is sold.
class ShopController final : public Object {
public:
    static const Ref<ShopController>& instance() { return singleton<ShopController>(); }

    int getProductPurchasedCount(const std::string& /*productId*/) const { return 0; }
    bool isSubscribing(SubscriptionType) const { return false; }
    Validation<bool> giveSubscription(const SubscriptionReward& reward);
    Validation<bool> giveNonConsumable(const NonConsumableReward& reward);

    // What purchases add to the income multiplier and to that of idle cash.
    const Ref<SingleSeq<int>> foreverIncomeMultiplier = make<MutableSingleSeq<int>>(0);
    const Ref<IVariable<int>> foreverIdleMultiplier = make<Variable<int>>(0);
};

}  // namespace Kelmar::inline Hoardkeep
