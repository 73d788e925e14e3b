// Whatever becomes of an advertisement, whoever has asked for it hears of it, once.

#include "online/torq_iron_source.h"

#include <gtest/gtest.h>

#include "online/app_tracking.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

struct Mediation : IAdMediation {
    void start(const std::string&, bool) override {}
    void onApplicationPause(bool) override {}
    bool rewardedVideoAvailable() const override { return available; }
    void showRewardedVideo(const std::string& placement) override { shown += placement + " "; }
    bool interstitialReady() const override { return available; }
    void showInterstitial() override {}
    bool offerwallAvailable() const override { return available; }
    void showOfferwall() override {}
    bool available = false;
    std::string shown;
};

class Advertisements : public RunningEngine {
protected:
    const std::shared_ptr<Mediation> service = std::make_shared<Mediation>();
    const Ref<TorqIronSource> ads = std::make_shared<TorqIronSource>(service);
};

std::string outcome(const Ref<Future<bool>>& ad) {
    if (!ad->isCompleted()) return "open";
    if (ad->isSuccess()) return ad->value() ? "earned" : "nothing";
    return ad->exception().as<LocalizedException>()->localizationKey.key.substr(sizeof "Exception_IronSource_" - 1);
}

}  // namespace

TEST_F(Advertisements, OnlyOneThatWasWatchedToItsEndIsRewarded) {
    const auto watched = ads->showRewardedAd("TV");
    service->onVideoRewarded.fire();
    EXPECT_EQ(outcome(watched), "open");
    service->onVideoClosed.fire();
    EXPECT_EQ(outcome(watched), "earned");
    const auto closed = ads->showRewardedAd("");
    service->onVideoClosed.fire();
    EXPECT_EQ(outcome(closed), "nothing");
    EXPECT_EQ(service->shown, "TV  ");
}

TEST_F(Advertisements, AFailureIsToldInWordsAndANewerRequestEndsTheOlderOne) {
    const std::pair<int, const char*> codes[] = {{1023, "NoRVAvailable"}, {600, "600"}, {7, "Unknown"}};
    for (const auto& [code, name] : codes) {
        const auto ad = ads->showRewardedAd("TV");
        service->onVideoFailed.fire(code, "");
        EXPECT_EQ(outcome(ad), name);
        if (code == 600)
            EXPECT_EQ(ad->exception().message(), "Exception_IronSource_Unknown");  // as the player reads it
    }
    const auto older = ads->showRewardedAd("TV"), newer = ads->showRewardedAd("TV");
    EXPECT_EQ(outcome(older), "AdsExpire");
    EXPECT_EQ(outcome(newer), "open");
    EXPECT_EQ(outcome(ads->showInterstitialAd()), "AdsNotReady");
}

TEST_F(Advertisements, WaitForThePlayersAnswerAboutTracking) {
    struct Tracking : IAppTracking {
        Ref<Future<int>> requestAuthorization() override {
            ++questions;
            return answer.future();
        }
        Promise<int> answer;
        int questions = 0;
    };
    const std::pair<int, const char*> answers[] = {{IAppTracking::Denied, "TV "}, {4, ""}};
    for (const auto& [status, shown] : answers) {
        const auto tracking = std::make_shared<Tracking>();
        Service<IAppTracking>::install(tracking);
        TorqMobileUtil::instance()->appTrackingConsent = ConsentState::Unknown;
        service->shown = "";
        const auto ad = ads->showRewardedAd("TV");
        const auto same = TorqAppTracking::requestAuthorization();
        EXPECT_EQ(service->shown, "");
        tracking->answer.resolve(status);
        EXPECT_EQ(service->shown, shown);
        EXPECT_EQ(ad->isFailure(), status == 4) << "an answer that the game doesn't know ends the wait, too";
        EXPECT_EQ(same->isFailure(), status == 4);
        EXPECT_EQ(tracking->questions, 1);
    }
}

TEST_F(Advertisements, KnowWhatTheDeviceSaysAboutTracking) {
    struct Device : IAppTracking {
        int authorizationStatus() const override { return status; }
        int status = NotDetermined;
    };
    const auto device = std::make_shared<Device>();
    Service<IAppTracking>::install(device);
    using enum ConsentState;
    for (const ConsentState state : {Unknown, NotApplicable, NoConsent, HasConsent}) {
        EXPECT_EQ(TorqAppTracking::getAuthorizationStatus(), state);
        ++device->status;
    }
    EXPECT_THROW(TorqAppTracking::getAuthorizationStatus(), ArgumentError);
}

TEST_F(Advertisements, ARewardIsGivenOnceItIsEarnedAndNobodyWaitsForOneThatFails) {
    std::string given;
    const auto closed = ads->earn("TV", [&] { given += "first"; });
    service->onVideoClosed.fire();
    EXPECT_EQ(outcome(closed), "nothing");
    const auto failed = ads->earn("TV", [&] {
        given += "second";
        throw Error("a screen has failed");
    });
    service->onVideoRewarded.fire();
    service->onVideoClosed.fire();
    EXPECT_TRUE(failed->isFailure());
    EXPECT_EQ(given, "second");
}

TEST_F(Advertisements, AWaitEndsWhenThereIsOne) {
    const auto first = ads->getRewardedAdLoadingProgress(), second = ads->getRewardedAdLoadingProgress();
    EXPECT_EQ(outcome(first), "open");
    service->onVideoAvailable.fire();
    EXPECT_EQ(outcome(first) + outcome(second), "earnedearned");
}

TEST_F(Advertisements, AnOfferwallPaysForTheOfferThatOpenedIt) {
    std::string credited;
    ads->setOfferwallRewardAction(
        [&](const std::string& offer, int credits) { credited = offer + std::to_string(credits); });
    const auto offers = ads->showOfferwall("Shop Offerwall ");
    service->onOfferwallCredited.fire(25);
    service->onOfferwallClosed.fire();
    EXPECT_EQ(outcome(offers), "earned");
    EXPECT_EQ(credited, "Shop Offerwall 25");
}
