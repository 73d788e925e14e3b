#pragma once

#include "core/ordered_map.h"
#include "core/process_wide.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Counts what the player does with advertisements and offers, for as long as the program runs. Nothing leaves the
// device, and so far only the offers report here.
class AnalyticsController final : public Object {
public:
    static constexpr char KEY_AD_WATCHED[] = "ad_watched";
    static constexpr char KEY_OFFERWALL_CREDITED[] = "offerwall_credited";

    static const Ref<AnalyticsController>& instance() { return singleton<AnalyticsController>(); }

    void sendWatchedAdEvent() { ++counters_[KEY_AD_WATCHED]; }
    void sendCompletedOfferwallEvent(int amount) { counters_[KEY_OFFERWALL_CREDITED] += amount; }
    int count(const std::string& key) const {
        const int* counter = counters_.find(key);
        return counter ? *counter : 0;
    }

private:
    OrderedMap<std::string, int> counters_;
};

}  // namespace Kelmar::inline Hoardkeep
