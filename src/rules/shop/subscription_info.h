#pragma once

#include "rules/shop/product_info.h"
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

// Deliveries that come every day for a while.
enum class SubscriptionType { StandardDailyDelivery, SpecialDailyDelivery };
BOOST_DESCRIBE_ENUM(SubscriptionType, StandardDailyDelivery, SpecialDailyDelivery)

struct SubscriptionInfo {
    Ref<const ProductInfo> productInfo() const { return ProductInfoManager::instance()->get(productId); }
    std::vector<Ref<const IReward>> getRewards() const { return RewardDispatcher::decodeRewards(rewards); }

    SubscriptionType type = SubscriptionType::StandardDailyDelivery;
    std::string productId;             // that sells it
    std::vector<std::string> rewards;  // of one day
};
BOOST_DESCRIBE_STRUCT(SubscriptionInfo, (), (type, productId, rewards))

class SubscriptionInfoManager final
    : public ExcelConfigInfoManager<SubscriptionType, Ref<const SubscriptionInfo>, SubscriptionInfoManager> {
public:
    SubscriptionInfoManager();
};

// A subscription of the player's.
struct SubscriptionRecord : ITimed {
    DateTime startTime() const override { return _startTime; }
    DateTime expiryTime() const override { return _startTime + TimeSpan::fromDays(durationDay); }
    Ref<const SubscriptionInfo> info() const { return SubscriptionInfoManager::instance()->get(type); }
    bool collectedToday() const;

    SubscriptionType type = SubscriptionType::StandardDailyDelivery;
    int durationDay = 0;
    Moment _startTime;  // named as it is saved
    DateTime lastCollected = DateTime::minimum();
    bool begunOffline = false;  // by the device's clock: until a server answers, only days count that were played

    // Not saved
    DateTime end;  // at the last look, to sort them by
};
BOOST_DESCRIBE_STRUCT(SubscriptionRecord, (), (type, durationDay, _startTime, lastCollected, begunOffline))

}  // namespace Kelmar::inline Hoardkeep
