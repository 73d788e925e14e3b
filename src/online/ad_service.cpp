#include "online/ad_service.h"

#include "core/log_util.h"

namespace Kelmar {

Ref<Future<bool>> IAdService::showRewardedAd(const std::string&) {
    LogUtil::log("Editor Rewarded Ad Success");
    return Future<>::success(true);
}

Ref<Future<bool>> IAdService::getRewardedAdLoadingProgress() {
    const Promise<bool> ready;
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(2, [ready] { ready.resolve(true); });
    return ready.future();
}

Ref<Future<bool>> IAdService::showOfferwall(const std::string&) {
    LogUtil::log("Editor Offerwall Ad Success");
    return Future<>::success(false);
}

}  // namespace Kelmar
