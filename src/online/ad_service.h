#pragma once

#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

// What the player watches or fills in for a reward. Until a real service is installed everything is watched to its end,
// at once and without a picture.
class IAdService : public Object {
public:
    virtual void init(const std::string& /*id*/, bool /*debug*/) {}
    virtual void onApplicationPause(bool /*isPaused*/) {}

    // True when the reward was earned, false when the video was closed early.
    virtual Ref<Future<bool>> showRewardedAd(const std::string& placement = "");
    // The same with what the player gets for it. What `reward` throws fails the future.
    Ref<Future<bool>> earn(const std::string& placement, Procedure<> reward);
    // Succeeds once there is a video to show.
    virtual Ref<Future<bool>> getRewardedAdLoadingProgress();
    virtual Ref<Future<bool>> showInterstitialAd();
    virtual Ref<Future<bool>> showOfferwall(const std::string& offer);
    // Called with the offer's name and what it has earned, whenever that arrives.
    virtual void setOfferwallRewardAction(Procedure<std::string, int> /*action*/) {}
    virtual void setAppTracking(bool /*track*/) {}  // no service here follows players
};

// One network's own switch for that. Only some devices have it.
struct FBAudienceNetwork {
    static void setAdvertiserTrackingEnabled(bool /*advertiserTrackingEnabled*/) {}
};

// The places in the game that offer a video.
struct AdPlacementID {
    static constexpr char TV[] = "TV";
    static constexpr char DOUBLE_IDLE_CASH_COLLECT[] = "AFKDoubleCash";
    static constexpr char TREEHOUSE_SKIP[] = "TreeHouseSkipTime";
    static constexpr char EXPEDITION_SPEEDUP[] = "ExpeditionSpeedUp";
    static constexpr char DAILY_FREE_GACHA[] = "DailyFreeGacha";
    static constexpr char UNBLOCK_FLOOR_SPEEDUP[] = "UnlockFloor";
    static constexpr char WORLD_MAP_DOUBLE_IDLE_CASH[] = "WorldMapDoubleIdleCash";
    static constexpr char WORLD_MAP_AD_BOOST[] = "WorldMapAdBoost";
    static constexpr char AD_BOOST[] = "HomeScreenAdBoost";
    static constexpr char EXPEDITION_REFRESH[] = "ExpeditionRefresh";
    static constexpr char BOUNTY_REFRESH[] = "BountyRefresh";
    static constexpr char EXTRA_BOUNTY_TICKET[] = "BountyTicketGet";
    static constexpr char TV_BURST[] = "TVBurst";
};

}  // namespace Kelmar
