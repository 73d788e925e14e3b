/*
 * Declares the advertisement service that works on top of a mediation service, and the exception
 * with which its requests fail. The exception carries a code, and the name of that code picks the
 * text for the player. The service holds one optional promise per kind of request, and its
 * listeners complete them as events come in.
 */
#pragma once

#include "core/localized_exception.h"
#include "online/ad_mediation.h"
#include "online/ad_service.h"

namespace Kelmar {

// The service's numbers are cast straight to this type, so the values must stay as they are. The
// names are part of the keys of the texts, so renaming one needs a new text as well.
enum class IronSourceErrorCode {
    Unknown = 0,
    SDKInitFailure = 508,
    AdsNotReady = 509,
    ServerFailure = 510,
    NoInternetConnection = 520,
    AdsCustomLimitReached = 524,
    AdsDailyLimitReached = 526,
    AlreadyShowingRV = 1022,
    NoRVAvailable = 1023,
    DuplicatedShowInterstitial = 1036,
    AdsExpire = 2000  // a newer request has taken its place
};
BOOST_DESCRIBE_ENUM(IronSourceErrorCode, Unknown, SDKInitFailure, AdsNotReady, ServerFailure, NoInternetConnection,
                    AdsCustomLimitReached, AdsDailyLimitReached, AlreadyShowingRV, NoRVAvailable,
                    DuplicatedShowInterstitial, AdsExpire)

struct TorqIronSourceException final : LocalizedException {
    explicit TorqIronSourceException(IronSourceErrorCode code);
    std::string message() const override;

    // May hold a number that has no name here; message() then gives the text of Unknown.
    IronSourceErrorCode errorCode;
};

// Advertisements from a mediation service. There is one request of each kind at a time; a newer one fails it.
class TorqIronSource final : public IAdService {
public:
    explicit TorqIronSource(Ref<IAdMediation> mediation);

    void init(const std::string& id, bool debug) override { mediation_->start(id, debug); }
    void onApplicationPause(bool isPaused) override { mediation_->onApplicationPause(isPaused); }
    Ref<Future<bool>> showRewardedAd(const std::string& placement) override;
    Ref<Future<bool>> getRewardedAdLoadingProgress() override;
    Ref<Future<bool>> showInterstitialAd() override;
    // Not part of IAdService, so it can be reached only through this class.
    Ref<Future<bool>> getOfferwallLoadingProgress();
    Ref<Future<bool>> showOfferwall(const std::string& offer) override;
    void setOfferwallRewardAction(Procedure<std::string, int> action) override { rewardAction_ = std::move(action); }

private:
    using Request = std::optional<Promise<bool>>;
    static Promise<bool> replace(Request& request);
    static Ref<Future<bool>> waitFor(bool available, Request& loading);

    const Ref<IAdMediation> mediation_;
    // An empty slot means that nobody waits for that event.
    Request reward_, rewardLoading_, interstitial_, offerwall_, offerwallLoading_;
    bool rewarded_ = false;
    // Kept after the offerwall closes, for credits that come later.
    std::string offer_;
    Procedure<std::string, int> rewardAction_;
    // Declared last and so destroyed first, before the slots and the action that its listeners
    // use.
    std::vector<Ref<Registration>> following_;
};

}  // namespace Kelmar
