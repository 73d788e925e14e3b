#pragma once

#include "core/process_wide.h"
#include "events/smart_event.h"
#include "rules/campaigns/balance_unlock.h"
#include "rules/flow/notify_controller.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The bounty fights on offer. There are none yet.
class BountyMissionController final : public Object {
public:
    static const Ref<BountyMissionController>& instance() { return singleton<BountyMissionController>(); }

    void rollBountyMissionList() {}

    SmartEvent<bool> onCompleteBountyMission{this};  // a fight has ended: whether it was won

    BalanceUnlock unlock{StatisticController::BOUNTY_MISSION_UNLOCKED, NotifyController::BOUNTY_MISSION,
                         120'000'000'000'000};
};

}  // namespace Kelmar::inline Hoardkeep
