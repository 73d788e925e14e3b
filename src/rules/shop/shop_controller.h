#pragma once

#include "events/variable.h"
#include "futures/future.h"
#include "observable/map/keyed_set.h"
#include "observable/map/mutable_map.h"
#include "observable/seq/mutable_single_seq.h"
#include "rules/shop/subscription_info.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// Sells products, and keeps what the player has bought for good or for a time.
class ShopController final : public Object {
public:
    ShopController();
    static const Ref<ShopController>& instance() { return singleton<ShopController>(); }

    // Takes the price and hands out what it buys. When nothing of it arrives, the price goes back. Fails for what the
    // player has already and for a delivery that isn't complete.
    Ref<Future<bool>> initiatePurchase(const Ref<const ProductInfo>& product);
    // Somebody has bought this and got everything. Its receipts are shown afterwards.
    Event<Ref<const ProductInfo>>& onPurchased() { return onPurchased_; }
    int getProductPurchasedCount(const std::string& productId) const { return bought_->getOrElse(productId, 0); }
    Validation<bool> giveNonConsumable(const NonConsumableReward& reward);

    // Whether paid days may be left. Only the server's clock can tell that they are over.
    bool isSubscribing(SubscriptionType type) const;
    Validation<bool> giveSubscription(const SubscriptionReward& reward);
    Validation<std::vector<Ref<const IReward>>> collectSubscription(SubscriptionType type);  // once a day

    void savePurchaseDataToLocal(ProfileData& profile) const;
    void loadPurchaseDataFromLocal(const ProfileData& profile);
    void resetPurchaseData();
    void clearPurchaseRecord();  // as if nothing had ever been bought

private:
    using Subscription = Ref<const SubscriptionRecord>;

    Validation<bool> processPurchase(const Ref<const ProductInfo>& product);
    void setPurchasedCount(const std::string& productId, int count);
    void refreshSubscriptions();

    const Ref<MutableMap<std::string, int>> bought_ = make<MutableMap<std::string, int>>();
    const Ref<KeyedSet<SubscriptionType, Subscription>> subscriptions_;
    const Ref<MutableSingleSeq<int>> foreverIncome_ = make<MutableSingleSeq<int>>(0);
    const Ref<Variable<int>> foreverIdle_ = make<Variable<int>>(0);

public:
    const Ref<Map<std::string, int>> productBoughtMap = bought_;  // how often, of what is sold once
    const Ref<Map<SubscriptionType, Subscription>> subscriptionMap = subscriptions_;
    const Ref<SingleSeq<Subscription>> closestExpirySubscriptionSeq;
    // What purchases add to the income multiplier and to that of idle cash.
    const Ref<SingleSeq<int>> foreverIncomeMultiplier = foreverIncome_;
    const Ref<IVariable<int>> foreverIdleMultiplier = foreverIdle_;

private:
    SmartEvent<Ref<const ProductInfo>> onPurchased_{this};
    EndWatch ends_{[this] { refreshSubscriptions(); }};
    Ref<Registration> dayReg_;
};

}  // namespace Kelmar::inline Hoardkeep
