/*
 * Sells products and keeps three kinds of purchases: counts of what is sold once, lasting
 * multipliers, and subscriptions that run out. A purchase goes from initiatePurchase to
 * processPurchase, which pays through CostHandler and hands out rewards inside that payment.
 * Subscriptions are stored by type as shared constant records, so a change replaces the record
 * instead of editing it in place. refreshSubscriptions does the upkeep, run by the watch on their
 * ends, which is asked to look after a subscription is given and on a new day.
 */
#include "rules/shop/shop_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/localized_exception.h"
#include "engine/log.h"
#include "futures/concurrent_extension.h"
#include "observable/map/reconcile.h"
#include "observable/seq/operators.h"
#include "online/synchronized_time.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/receipt_service.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// One error serves what is owned already, rewards that aren't valid and a subscription that still
// runs.
LocalizedException invalidRewards() { return LocalizedException("Exception_Purchasing_InvalidRewards"); }

// Elsewhere receipts wait until the player is back.
bool showsReceipts(HoardkeepState state) {
    return state == HoardkeepState::Battle || state == HoardkeepState::UI_Shop || state == HoardkeepState::UI_Invasion;
}

}  // namespace

// The sequence reads subscriptions_, which is declared before it and so exists by then.
// Subscriptions with the same end are ordered by type, so the first of them is always the same
// one.
ShopController::ShopController()
    : subscriptions_(make<KeyedSet<SubscriptionType, Subscription>>(&SubscriptionRecord::type)),
      closestExpirySubscriptionSeq(Observable::takeFirst(Observable::sortBy(
          subscriptions_->values(), [](const Subscription& subscription) { return subscription->end; },
          [](const Subscription& subscription) { return subscription->type; }))) {}

// Products

Ref<Future<bool>> ShopController::initiatePurchase(const Ref<const ProductInfo>& product) {
    const Validation<bool> bought([&] { return processPurchase(product); });
    return bought.hasException() ? Future<>::failure<bool>(bought.exception()) : Future<>::success(true);
}

// Two results are kept apart here: `paid` tells whether the price was kept, `complete` whether
// everything arrived. With three rewards of which one fails, the player has paid and the count
// stays, but the caller gets the failure and onPurchased doesn't fire.
Validation<bool> ShopController::processPurchase(const Ref<const ProductInfo>& product) {
    const auto rewards = product->getRewards();
    const bool owned = product->oneTimePurchase && getProductPurchasedCount(product->productId) > 0;
    if (owned || !RewardDispatcher::isValid(rewards)) return invalidRewards();
    std::vector<Validation<Ref<const IReward>>> given;
    // The rewards are handed out within the payment, since a failure returned from here is what
    // gives the price back.
    const auto paid = CostHandler::purchase(product->getCost(), [&]() -> Validation<bool> {
        const int count = getProductPurchasedCount(product->productId);
        // Counted before anything is handed out, so whoever reacts to a reward finds the product
        // bought already.
        if (product->oneTimePurchase) setPurchasedCount(product->productId, count + 1);
        for (const auto& reward : rewards) given.push_back(RewardDispatcher::dispatch(reward));
        // Who has got a part of it keeps that, and has paid.
        if (std::any_of(given.begin(), given.end(), [](const auto& each) { return !each.hasException(); })) return true;
        // Nothing arrived, so the old count returns. For what is sold once that is 0, which takes
        // the entry out again and puts the product back on sale.
        setPurchasedCount(product->productId, count);
        return ConcurrentExtension::batch(given);
    });
    if (paid.hasException()) return paid;

    const auto complete = ConcurrentExtension::batch(given);
    if (!complete.hasException()) engine::guarded(this, [&] { onPurchased_.fire(product); });
    const bool present = product->cost.empty();
    // A present shows its receipts wherever the player is, a paid product only in the states
    // above.
    if (present || showsReceipts(DevStateMachine::instance()->currentState())) Service<IReceipts>::get().showQueue();
    if (present)
        AutoSaveController::instance()->save(true)->onFailure(
            [](const Exception& error) { engine::Log::exception(error); });
    return complete;
}

// What is sold once leaves the shop by its entry, even by one of 0.
void ShopController::setPurchasedCount(const std::string& productId, int count) {
    engine::guarded(this, [&] {
        if (count > 0)
            bought_->upsert(productId, count);
        else if (bought_->containsKey(productId))
            bought_->remove(productId);
    });
}

Validation<bool> ShopController::giveNonConsumable(const NonConsumableReward& reward) {
    constexpr int bonus = 2;  // alone it doubles, since boosts of 0 and 1 count as none
    engine::guarded(this, [&] {
        if (reward.id == "Double_Forever_Idle")
            foreverIdle_->setValue(foreverIdle_->getValue() + bonus);
        else if (reward.id == "Double_Forever_Income")
            foreverIncome_->setContent(foreverIncome_->content() + bonus);
        else
            engine::Log::info("Unhandled NonConsumable: " + reward.id);
    });
    // An id without a multiplier of its own succeeds as well, so its product still counts as
    // bought.
    return true;
}

// Subscriptions

bool ShopController::isSubscribing(SubscriptionType type) const {
    // Without the server's clock a stored record is enough, even if its days seem to be over.
    // collectSubscription is stricter and wants it to be active.
    const auto* subscription = subscriptions_->tryGetValue(type);
    return subscription && ((*subscription)->isActive() || !SynchronizedTime::isSync());
}

Validation<bool> ShopController::giveSubscription(const SubscriptionReward& reward) {
    if (isSubscribing(reward.subscriptionType)) return invalidRewards();
    const auto subscription = std::make_shared<SubscriptionRecord>();
    subscription->type = reward.subscriptionType;
    subscription->durationDay = reward.duration;
    subscription->_startTime = SynchronizedTime::now();
    subscription->begunOffline = !SynchronizedTime::isSync();
    engine::guarded(this, [&] { subscriptions_->upsert(subscription); });
    // The new record has no `end` yet. The look lets refreshSubscriptions fill it in, and
    // closestExpirySubscriptionSeq sorts by it.
    ends_.look();
    return true;
}

Validation<std::vector<Ref<const IReward>>> ShopController::collectSubscription(SubscriptionType type) {
    const auto* subscription = subscriptions_->tryGetValue(type);
    if (!subscription || !(*subscription)->isActive())
        return LocalizedException("Exception_ClaimReward_ProductNotOwned");
    if ((*subscription)->collectedToday()) return LocalizedException("Exception_ClaimReward_ProductNotReady");
    const auto rewards = (*subscription)->info()->getRewards();
    const auto given = RewardDispatcher::dispatch(rewards);
    if (given.hasException()) return given.exception();
    // Noted only after the rewards were given, so a claim that failed can be tried again on the
    // same day.
    subscriptions_->update(type, [](SubscriptionRecord& record) { record.lastCollected = SynchronizedTime::now(); });
    return rewards;
}

// Those that have ended go, each as soon as it ends, but only by the server's clock. The others are stored again, since
// a new day changes what can be collected. A claim that seems to lie ahead was made while the clock was: it counts
// today.
void ShopController::refreshSubscriptions() {
    const bool sync = SynchronizedTime::isSync();
    // Walks the types and not the map, because the loop removes entries from the map.
    for (const SubscriptionType type : EnumExtension::getValuesAs<SubscriptionType>()) {
        if (!subscriptions_->containsKey(type)) continue;
        // Works on a copy, since the stored record is constant and others may hold it.
        const auto record = std::make_shared<SubscriptionRecord>(*subscriptions_->at(type));
        const bool over = sync && !record->isActive();
        // Once the server's clock is there the start counts as real, and loading no longer shifts
        // it.
        record->begunOffline = record->begunOffline && !sync;
        record->lastCollected = std::min(record->lastCollected, SynchronizedTime::now());
        record->end = record->expiryTime();
        ends_.expect(record->end);
        engine::guarded(this, [&] {
            if (over)
                subscriptions_->remove(type);
            else
                subscriptions_->update(record);
        });
    }
}

// Saving

void ShopController::savePurchaseDataToLocal(ProfileData& profile) const {
    profile.ProductBought = *bought_;
    for (const auto& [type, subscription] : *subscriptions_) profile.Subscription.push_back(subscription);
    // Income comes first and idle second, and loadPurchaseDataFromLocal reads them back in that
    // order.
    profile.ForeverMultiplier = {foreverIncome_->content(), foreverIdle_->getValue()};
}

void ShopController::loadPurchaseDataFromLocal(const ProfileData& profile) {
    Observable::replaceAll(bought_, profile.ProductBought);
    foreverIncome_->setContent(profile.ForeverMultiplier.value1);
    foreverIdle_->setValue(profile.ForeverMultiplier.value2);
    subscriptions_->clear();
    const auto saved = stillKnown(profile.Subscription, *SubscriptionInfoManager::instance());
    // What began offline is charged only for the time up to the last save. Begun on day 1, saved
    // on day 3 and loaded on day 9, it has used 2 days, so its start moves to day 7 and 28 of 30
    // days are left. A save that seems older than the start uses nothing.
    subscriptions_->upsertRange(edited(saved, [&profile](SubscriptionRecord& record) {
        if (!record.begunOffline) return;
        const TimeSpan used = std::max(profile.TimeStamp - record._startTime.noted(), TimeSpan());
        record._startTime = SynchronizedTime::now() - used;
    }));
    dayReg_ = SynchronizedTime::registerOnDay([this] { ends_.look(); });
}

// Stops the watch and the daily call before the records go. Counts and multipliers stay until the
// next load overwrites them.
void ShopController::resetPurchaseData() {
    ends_.stop();
    dayReg_ = {};
    subscriptions_->clear();
}

// Unlike resetPurchaseData it also empties counts and multipliers, but leaves the watch and the
// daily call running.
void ShopController::clearPurchaseRecord() {
    subscriptions_->clear();
    bought_->clear();
    foreverIncome_->setContent(0);
    foreverIdle_->setValue(0);
}

}  // namespace Kelmar::inline Hoardkeep
