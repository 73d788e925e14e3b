#pragma once

#include "core/ordered_map.h"
#include "core/process_wide.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class TutorialID;

// What the makers of the game would like to know of its players: milestones, as events for the backend, and how often
// an advertisement or an offer paid, counted for as long as the program runs. The backend isn't told yet, so nothing
// leaves the device.
class AnalyticsController final : public Object {
public:
    // Events
    static constexpr char FTUE_TUTORIAL[] = "tutorial_step_ends";
    static constexpr char AD_START[] = "ad_start";
    static constexpr char AD_END[] = "ad_end";
    // Counters
    static constexpr char KEY_AD_WATCHED[] = "ad_watched";
    static constexpr char KEY_OFFERWALL_CREDITED[] = "offerwall_credited";

    static const Ref<AnalyticsController>& instance() { return singleton<AnalyticsController>(); }

    void sendTutorialEvent(TutorialID tutorialID);
    void sendStartEndRewardedAdEvent(const std::string& offer, bool start);
    void sendWatchedAdEvent(const std::string& /*offer*/) { ++analyticsDict_[KEY_AD_WATCHED]; }
    void sendCompletedOfferwallEvent(const std::string& /*offer*/, int amount) {
        analyticsDict_[KEY_OFFERWALL_CREDITED] += amount;
    }
    int count(const std::string& key) const {
        const int* counter = analyticsDict_.find(key);
        return counter ? *counter : 0;
    }

private:
    OrderedMap<std::string, int> analyticsDict_;
};

}  // namespace Kelmar::inline Hoardkeep
