/*
 * Keeps in left_ how many uses of each daily limit remain, counting down with use and up to the
 * limit with additions. Watching an advertisement spends one use of its own type and then runs the
 * reward listed for it, which may act on another controller or on another limit here. Loading
 * fills left_ before anything is spent and sets up the day callback that refills it.
 */
#include "rules/goals/daily_limit_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/localized_exception.h"
#include "observable/map/reconcile.h"
#include "online/ad_service.h"
#include "online/synchronized_time.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/shop/shop_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

struct Advertisement {
    DailyLimitType type;
    const char* placement;
    void (*reward)();
};
// The rewards capture nothing, so they fit a plain function pointer and reach their controllers
// through instance(). A type without a row here can't be used by watching.
const Advertisement advertisements[] = {
    {DailyLimitType::AdBoost_watchAd, AdPlacementID::AD_BOOST,
     [] { Boosts::instance()->activateBoost(2, 7200, BoostType::AdBoost); }},
    {DailyLimitType::BountyMission_ticketsAds, AdPlacementID::EXTRA_BOUNTY_TICKET,
     [] { DailyLimitController::instance()->addDailyLimit(DailyLimitType::BountyMission_tickets, 1); }},
    {DailyLimitType::BountyMission_resetListAds, AdPlacementID::BOUNTY_REFRESH,
     [] { BountyMissionController::instance()->rollBountyMissionList(); }},
    {DailyLimitType::Expedition_resetListAds, AdPlacementID::EXPEDITION_REFRESH,
     [] { ExpeditionController::instance()->refreshExpedition(); }}};

// For DailyGacha the text key is Exception_DailyLimit_DailyGacha.
LocalizedException noneLeft(DailyLimitType type) { return LocalizedException("Exception_DailyLimit_" + toText(type)); }

}  // namespace

DailyLimitInfoManager::DailyLimitInfoManager() : ExcelConfigInfoManager(&DailyLimitInfo::type) {}

// A type without a row has a limit of 0. Only BountyMission_tickets grows with purchases: a row of
// 5 and three expansions give 5 + 2 * 3 = 11.
int DailyLimitInfoManager::getBuffedDailyLimit(DailyLimitType type) const {
    constexpr int ticketsPerExpansion = 2;
    const auto row = get(type);
    const int limit = row ? row->dailyLimit : 0;
    if (type != DailyLimitType::BountyMission_tickets) return limit;
    return limit + ticketsPerExpansion * ShopController::instance()->getProductPurchasedCount("BountyTicket_Expansion");
}

Validation<bool> DailyLimitController::useDailyLimit(DailyLimitType type) {
    const int left = left_->at(type);
    if (left < 1) return noneLeft(type);
    left_->update(type, left - 1);
    return true;
}

// With a limit of 5 and 4 left, adding 2 would make 6, so it returns false and 4 remain.
bool DailyLimitController::addDailyLimit(DailyLimitType type, int increment) {
    const int sum = left_->at(type) + increment;
    if (sum > DailyLimitInfoManager::instance()->getBuffedDailyLimit(type)) return false;
    left_->update(type, sum);
    return true;
}

// Loading doesn't cut a saved count down to the limit, so it may lie above it; hence not a test
// for equality.
bool DailyLimitController::isDailyLimitMaxed(DailyLimitType type) const {
    return left_->at(type) >= DailyLimitInfoManager::instance()->getBuffedDailyLimit(type);
}

Ref<Future<bool>> DailyLimitController::watchAdAndUseDailyLimit(DailyLimitType type) {
    const auto* ad = std::find_if(std::begin(advertisements), std::end(advertisements),
                                  [type](const Advertisement& each) { return each.type == type; });
    if (ad == std::end(advertisements)) return Future<>::failure<bool>(LocalizedException::invalidOperation());
    // Refuses before the advertisement starts, so that nobody watches one for nothing.
    if (left_->at(type) < 1) return Future<>::failure<bool>(noneLeft(type));
    return Service<IAdService>::get().earn(ad->placement, [this, ad] {
        // The count may have changed since the check above. Spending comes first, and its failure
        // is thrown on so that the reward isn't given.
        if (const auto used = useDailyLimit(ad->type); used.hasException()) used.exception().rethrow();
        ad->reward();
    });
}

void DailyLimitController::resetAllDailyLimit() {
    const auto& table = *DailyLimitInfoManager::instance();
    for (const auto& row : table.allValues()) left_->upsert(row->type, table.getBuffedDailyLimit(row->type));
}

void DailyLimitController::saveDailyLimitDataToLocal(ProfileData& profile) const { profile.DailyLimit = *left_; }

void DailyLimitController::loadDailyLimitDataFromLocal(const ProfileData& profile) {
    OrderedMap<DailyLimitType, int> left = profile.DailyLimit;
    // Types that the save doesn't know start with their full limit.
    for (const DailyLimitType type : EnumExtension::getValuesAs<DailyLimitType>())
        if (!left.contains(type)) left.add(type, DailyLimitInfoManager::instance()->getBuffedDailyLimit(type));
    Observable::replaceAll(left_, left);
    // The time of the save is what the day callback compares with, so a day that began since then
    // refills everything.
    lastLook_ = profile.TimeStamp;
    dayReg_ = SynchronizedTime::registerOnDay([this] {
        if (SynchronizedTime::isNewDay(lastLook_)) resetAllDailyLimit();
    });
}

}  // namespace Kelmar::inline Hoardkeep
