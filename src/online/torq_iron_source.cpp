/*
 * Turns the events of an advertisement mediation service into answers to single requests. Each
 * kind of request has a slot with a promise; a show or wait method fills it, and the listeners
 * registered in the constructor complete and empty it. A newer rewarded video or offerwall pushes
 * out the older request, while a second interstitial is itself refused. Credits from the offerwall
 * take another way, through the reward action.
 */
#include "online/torq_iron_source.h"

#include "engine/log.h"
#include "online/app_tracking.h"

namespace Kelmar {
namespace {

void end(std::optional<Promise<bool>>& request, const Validation<bool>& outcome) {
    // The slot is emptied before the promise completes, so a listener of the answer may already
    // start the next request. An event for which nobody waits does nothing.
    if (const auto open = std::exchange(request, {})) open->completeWith(outcome);
}

// The service's own codes begin at 500.
TorqIronSourceException failure(int code, const std::string& reason) {
    engine::Log::error(reason);
    // A code of 3 becomes Unknown and 510 becomes ServerFailure. A code such as 700 keeps its
    // number without having a name, which message() provides for.
    return TorqIronSourceException(code < 500 ? IronSourceErrorCode::Unknown : static_cast<IronSourceErrorCode>(code));
}

}  // namespace

TorqIronSourceException::TorqIronSourceException(IronSourceErrorCode code)
    : LocalizedException("Exception_IronSource_" + enumName(code)), errorCode(code) {}

// There are words only for codes with a name.
std::string TorqIronSourceException::message() const {
    if (enumerationOf<IronSourceErrorCode>().valueOf(enumName(errorCode))) return LocalizedException::message();
    // Ends after one step, since Unknown has a name.
    return TorqIronSourceException(IronSourceErrorCode::Unknown).message();
}

TorqIronSource::TorqIronSource(Ref<IAdMediation> mediation) : mediation_(std::move(mediation)) {
    IAdMediation& ads = *mediation_;
    // The reward event only sets a flag; the request is answered when the video closes. A video
    // closed without a reward therefore succeeds with false and is no failure.
    following_ = {
        ads.onVideoRewarded.register_([this] { rewarded_ = true; }),
        ads.onVideoClosed.register_([this] { end(reward_, rewarded_); }),
        ads.onVideoFailed.register_([this](int code, std::string reason) { end(reward_, failure(code, reason)); }),
        ads.onVideoAvailable.register_([this] { end(rewardLoading_, true); }),
        ads.onInterstitialClosed.register_([this] { end(interstitial_, true); }),
        ads.onOfferwallClosed.register_([this] { end(offerwall_, true); }),
        ads.onOfferwallFailed.register_(
            [this](int code, std::string reason) { end(offerwall_, failure(code, reason)); }),
        ads.onOfferwallCredited.register_([this](int credits) {
            // Credits belong to the offer shown last and don't depend on an open request, so they
            // also count after the offerwall has closed.
            if (rewardAction_) rewardAction_(offer_, credits);
        }),
        ads.onOfferwallCreditsFailed.register_([](std::string reason) {
            engine::Log::error(reason.empty() ? "EMPTY OFFERWALL ERROR on Get Credits Failed" : reason);
        }),
        ads.onOfferwallAvailable.register_([this] { end(offerwallLoading_, true); })};
}

Promise<bool> TorqIronSource::replace(Request& request) {
    end(request, TorqIronSourceException(IronSourceErrorCode::AdsExpire));
    return request.emplace();
}

Ref<Future<bool>> TorqIronSource::showRewardedAd(const std::string& placement) {
    const Promise<bool> asked = replace(reward_);
    // Otherwise the reward of an earlier video would count for this one.
    rewarded_ = false;
    const auto consent = TorqMobileUtil::instance()->requestAppTrackingConsent();
    consent->onFailure([asked](const Exception& error) { asked.reject(error); });
    consent->onSuccess([this, asked, placement](ConsentState) {  // whatever it is
        // While consent was being asked for, a newer request may have failed this one with
        // AdsExpire. Then only the newer one may show its video.
        if (!asked.isCompleted()) mediation_->showRewardedVideo(placement);
    });
    return asked.future();
}

Ref<Future<bool>> TorqIronSource::waitFor(bool available, Request& loading) {
    if (available) return Future<>::success(true);
    // All who wait share one promise. The event that ends the wait empties the slot, so a later
    // call starts a new one.
    if (!loading) loading.emplace();
    return loading->future();
}

Ref<Future<bool>> TorqIronSource::getRewardedAdLoadingProgress() {
    return waitFor(mediation_->rewardedVideoAvailable(), rewardLoading_);
}

Ref<Future<bool>> TorqIronSource::getOfferwallLoadingProgress() {
    return waitFor(mediation_->offerwallAvailable(), offerwallLoading_);
}

Ref<Future<bool>> TorqIronSource::showInterstitialAd() {
    const auto refuse = [](IronSourceErrorCode code) { return Future<>::failure<bool>(TorqIronSourceException(code)); };
    if (!mediation_->interstitialReady()) return refuse(IronSourceErrorCode::AdsNotReady);
    if (interstitial_) return refuse(IronSourceErrorCode::DuplicatedShowInterstitial);
    // The promise is in place before the service is called, and a copy is kept here, because the
    // closing event empties the slot.
    const Promise<bool> asked = interstitial_.emplace();
    mediation_->showInterstitial();
    return asked.future();
}

Ref<Future<bool>> TorqIronSource::showOfferwall(const std::string& offer) {
    const Promise<bool> asked = replace(offerwall_);
    // Set before the offerwall opens, so that credits arriving at once are booked to the right
    // offer.
    offer_ = offer;
    mediation_->showOfferwall();
    return asked.future();
}

}  // namespace Kelmar
