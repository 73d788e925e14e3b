#pragma once

#include <vector>

#include "core/date_time.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// How the simulated player follows the main missions: whatever the present one wants beyond playing on is done as soon
// as it can be, and every reward is claimed, those of the day and the achievements', too.
class MissionThread {
public:
    void follow(TimeSpan now);

    // When a mission was done; never if it hasn't been yet.
    TimeSpan when(int missionId) const;
    int longest() const;  // the number of the mission that took the longest

private:
    static void claimWhatWaits();

    std::vector<TimeSpan> done_;  // in their order
};

}  // namespace Kelmar::inline Hoardkeep
