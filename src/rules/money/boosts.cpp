/*
 * Keeps the timed income boosts and works out what they multiply, now or at an earlier moment. All
 * records live in boosts_, where a change replaces a record by an edited copy, and the active,
 * first and total sequences derive from that list. ends_ has refreshBoostRecords flag what has run
 * out. Ended boosts stay in the list so that idle earnings can still be split where they began and
 * ended, until IdleCashController has paid and calls clearExpiredBoosts.
 */
#include "rules/money/boosts.h"

#include <set>

#include "core/localized_exception.h"
#include "engine/log.h"
#include "observable/seq/operators.h"
#include "online/ad_service.h"
#include "online/synchronized_time.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"
#include "rules/shop/shop_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

int foreverIncomeMultiplier() {
    // Without content this is 0, not 1, because callers add it to the sum of the boosts.
    return ShopController::instance()->foreverIncomeMultiplier->tryGetContent().value_or(0);
}

Validation<bool> checkAdBoost() {
    if (DailyLimitController::instance()->dailyLimitMap->at(DailyLimitType::AdBoost_watchAd) >= 1) return true;
    return LocalizedException("Exception_DailyLimit_AdBoost_watchAd");
}

}  // namespace

// `active`, `end` and `number` keep their defaults here; activateBoost sets them before the record
// enters the list.
BoostMultiplierRecord::BoostMultiplierRecord(int multiplier, int duration, BoostType type)
    : boostType(type), multiplier(multiplier), _startTime(SynchronizedTime::now()), duration(duration) {}

// Equal ends are ordered by multiplier and then by number, so the order stays definite even for
// boosts that are otherwise alike.
Boosts::Boosts()
    : activeBoostSeq(Observable::sortBy(
          Observable::filterBy(boosts_, [](const Boost& boost) { return boost->active; }),
          [](const Boost& boost) { return boost->end; }, [](const Boost& boost) { return boost->multiplier; },
          [](const Boost& boost) { return boost->number; })),
      firstActiveBoostSingleSeq(Observable::takeFirst(activeBoostSeq)),
      totalActiveBoostMultiplierSeq(
          Observable::reduce(Observable::map(activeBoostSeq, [](const Boost& boost) { return boost->multiplier; }),
                             [](int sum, int multiplier) { return sum + multiplier; })) {}

void Boosts::activateBoost(int multiplier, int duration, BoostType type) {
    ends_.look();  // one that has just ended cannot be made longer
    const int index = Observable::firstIndexOf(boosts_, [&](const Boost& boost) {
        return boost->active && boost->multiplier == multiplier && boost->boostType == type;
    });
    // A boost that runs already is copied, start time included, and only its duration grows: 1800
    // seconds plus another 1800 end 3600 after the first start.
    const auto boost = index < 0 ? std::make_shared<BoostMultiplierRecord>(multiplier, duration, type)
                                 : std::make_shared<BoostMultiplierRecord>(*boosts_->at(index));
    if (index < 0) {
        boost->active = true;
        boost->number = ++boostNumber_;
    } else {
        boost->duration += duration;
    }
    // Must be set before the record is published, as activeBoostSeq sorts by it.
    boost->end = boost->expiryTime();
    // Whoever paid for it has it, though a listener may fail.
    engine::guarded(nullptr, [&] { index < 0 ? boosts_->add(boost) : boosts_->update(index, boost); });
    ends_.expect(boost->end);
}

void Boosts::refreshBoostRecords() {
    bool ended = false;
    for (int i = 0; i < boosts_->count(); ++i) {
        const Boost before = boosts_->at(i);
        const auto boost = std::make_shared<BoostMultiplierRecord>(*before);
        boost->active = boost->isActive();
        boost->end = boost->expiryTime();
        ends_.expect(boost->end);
        // A loaded record has no `end` yet, so its first look normally gets past this line, even
        // when it ran out before loading and `active` stays false.
        if (boost->active == before->active && boost->end == before->end) continue;
        engine::guarded(nullptr, [&] { boosts_->update(i, boost); });
        ended |= !boost->active;
    }
    // Waits until the loop is done, because updateIdleWorlds may call clearExpiredBoosts, which
    // would shift the indices.
    if (ended) IdleCashController::instance()->updateIdleWorlds();
}

void Boosts::clearExpiredBoosts() {
    // Goes by the flag of the last look, not by the clock.
    Observable::removeWhere(boosts_, [](const Boost& boost) { return !boost->active; });
}

Validation<bool> Boosts::giveAdBoost(int multiplier, int duration) {
    const auto allowed = checkAdBoost();
    if (!allowed.hasException()) activateBoost(multiplier, duration, BoostType::AdBoost);
    return allowed;
}

Ref<Future<bool>> Boosts::watchAdAndGiveAdBoost(int multiplier, int duration) {
    // Checked before the ad starts, so nobody watches one in vain. The limit is used up only once
    // the ad has been watched.
    const auto allowed = checkAdBoost();
    if (allowed.hasException()) return Future<>::failure<bool>(allowed.exception());
    return Service<IAdService>::get()
        .showRewardedAd(AdPlacementID::WORLD_MAP_AD_BOOST)
        ->map([this, multiplier, duration](bool watched) {
            if (watched) {
                activateBoost(multiplier, duration, BoostType::AdBoost);
                DailyLimitController::instance()->useDailyLimit(DailyLimitType::AdBoost_watchAd);
            }
            return watched;
        });
}

int Boosts::getCurrentMultiplier() const {
    const int total = totalActiveBoostMultiplierSeq->tryGetContent().value_or(0) + foreverIncomeMultiplier();
    // Boosts of 2 and 3 make 5, not 6. With no boost the sum is 0, which has to become 1 to leave
    // income as it is.
    return total < 2 ? 1 : total;
}

int Boosts::getMultiplierAtTimeStamp(DateTime moment) const {
    if (moment == DateTime::minimum()) return 1;
    int total = foreverIncomeMultiplier();
    // Goes through the whole list instead of the active sequence, since a boost that has ended
    // since may have run at `moment`.
    for (const Boost& boost : *boosts_)
        if (boost->isBoostActive(moment)) total += boost->multiplier;
    return total < 2 ? 1 : total;
}

int Boosts::getIdleMultiplierAtTimeStamp(DateTime moment) const {
    const int income = getMultiplierAtTimeStamp(moment);
    const int idle = ShopController::instance()->foreverIdleMultiplier->getValue();
    // An income of 1 means no boost and must not be added: idle 3 stays 3, while idle 3 with
    // income 5 gives 8.
    const int total = income == 1 ? idle : idle + income;
    return total < 2 ? 1 : total;
}

std::vector<DateTime> Boosts::getBoostTimeStampList(DateTime startTime) const {
    const DateTime now = SynchronizedTime::now();
    // The set sorts the moments and drops doubles. From second 0 to 100, a boost that ran from 20
    // to 70 gives 0, 20, 70, 100.
    std::set<DateTime> moments = {startTime, now};
    for (const Boost& boost : *boosts_)
        for (const DateTime moment : {boost->startTime(), boost->expiryTime()})
            if (moment > startTime && moment < now) moments.insert(moment);
    return {moments.begin(), moments.end()};
}

void Boosts::saveBoostsToLocal(ProfileData& profile) const { profile.Boost = {boosts_->begin(), boosts_->end()}; }

void Boosts::loadBoostsFromLocal(const ProfileData& profile) {
    resetBoosts();
    boosts_->addRange(edited(profile.Boost, [this](BoostMultiplierRecord& boost) {
        // Permanent becomes Normal too, so activateBoost can lengthen it as a Normal one.
        boost.boostType = boost.boostType == BoostType::AdBoost ? BoostType::AdBoost : BoostType::Normal;
        boost.active = false;  // until the clock has settled
        boost.number = ++boostNumber_;
    }));
    ends_.start();
}

void Boosts::resetBoosts() {
    // The watch stops before the list empties; loadBoostsFromLocal starts it again once the
    // records are in.
    ends_.stop();
    boosts_->clear();
}

}  // namespace Kelmar::inline Hoardkeep
