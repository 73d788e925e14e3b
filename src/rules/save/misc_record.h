#pragma once

#include <boost/describe.hpp>

namespace Kelmar::inline Hoardkeep {

// What the game remembers of asking the player for a rating.
struct MiscRecord {
    bool hasShowRatingPopup = false;            // answered to the end, so never again
    int lastShowRatingPopupDailyRewardIdx = 0;  // the daily reward at which it was last answered
};
BOOST_DESCRIBE_STRUCT(MiscRecord, (), (hasShowRatingPopup, lastShowRatingPopupDailyRewardIdx))

}  // namespace Kelmar::inline Hoardkeep
