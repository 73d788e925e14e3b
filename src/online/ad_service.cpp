/*
 * Answers ad requests without showing anything, mostly by a future that has already succeeded.
 * earn() goes through the virtual showRewardedAd(), so an override supplies the answer while the
 * rule for the reward stays here.
 */
#include "online/ad_service.h"

#include "engine/log.h"
#include "futures/concurrent_extension.h"

namespace Kelmar {

Ref<Future<bool>> IAdService::showRewardedAd(const std::string&) {
    engine::Log::info("Editor Rewarded Ad Success");
    return Future<>::success(true);
}

Ref<Future<bool>> IAdService::earn(const std::string& placement, Procedure<> reward) {
    return ConcurrentExtension::tryMap(showRewardedAd(placement), [reward = std::move(reward)](bool watched) {
        // Without a full view the reward is skipped, yet the future succeeds, with false.
        if (watched) reward();
        return watched;
    });
}

Ref<Future<bool>> IAdService::getRewardedAdLoadingProgress() {
    // The callback holds its own copy of the promise, which outlives this call.
    const Promise<bool> ready;
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(2, [ready] { ready.resolve(true); });
    return ready.future();
}

Ref<Future<bool>> IAdService::showInterstitialAd() {
    engine::Log::info("Editor Interstitial Ad Success");
    return Future<>::success(true);
}

Ref<Future<bool>> IAdService::showOfferwall(const std::string&) {
    engine::Log::info("Editor Offerwall Ad Success");
    return Future<>::success(false);
}

}  // namespace Kelmar
