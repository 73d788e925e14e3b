#pragma once

#include "events/smart_event.h"

namespace Kelmar {

using namespace TorqEngine;

// The service that brings advertisements, as it is called and as it calls back. Whoever implements it tells of
// everything in a later frame, on the main thread, and ends each advertisement with exactly one "closed" or "failed".
class IAdMediation : public Object {
public:
    virtual void start(const std::string& appKey, bool debug) = 0;
    virtual void onApplicationPause(bool isPaused) = 0;

    virtual bool rewardedVideoAvailable() const = 0;
    virtual void showRewardedVideo(const std::string& placement) = 0;  // empty: anywhere
    virtual bool interstitialReady() const = 0;
    virtual void showInterstitial() = 0;
    virtual bool offerwallAvailable() const = 0;
    virtual void showOfferwall() = 0;

    SmartEvent<> onVideoRewarded{this}, onVideoClosed{this};  // in this order
    SmartEvent<int, std::string> onVideoFailed{this};         // code, reason
    SmartEvent<> onVideoAvailable{this};
    SmartEvent<> onInterstitialClosed{this};
    SmartEvent<> onOfferwallClosed{this};
    SmartEvent<int, std::string> onOfferwallFailed{this};
    SmartEvent<int> onOfferwallCredited{this};
    SmartEvent<std::string> onOfferwallCreditsFailed{this};  // reason; they come another time
    SmartEvent<> onOfferwallAvailable{this};
};

}  // namespace Kelmar
