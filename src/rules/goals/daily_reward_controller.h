#pragma once

#include "core/process_wide.h"
#include "futures/validation.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct DailyRewardReward;

// The two tracks of presents that wait for the player day by day.
enum class DailyRewardType { Standard, Premium };
BOOST_DESCRIBE_ENUM(DailyRewardType, Standard, Premium)

// How many presents the player may fetch on each track. There are none yet.
class DailyRewardController final : public Object {
public:
    static const Ref<DailyRewardController>& instance() { return singleton<DailyRewardController>(); }

    Validation<bool> addDailyRewardQuota(const DailyRewardReward& reward);
    // The number of the present that was fetched last; none on a track that hasn't begun.
    std::optional<int> lastRewardIndex(DailyRewardType) const { return {}; }
};

}  // namespace Kelmar::inline Hoardkeep
