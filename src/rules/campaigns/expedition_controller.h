#pragma once

#include "core/date_time.h"
#include "core/process_wide.h"
#include "events/smart_event.h"
#include "observable/seq/mutable_single_seq.h"
#include "rules/campaigns/balance_unlock.h"
#include "rules/flow/notify_controller.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct ExpeditionRecord {
    DateTime expiryTime;
};

// The expeditions on offer. There are none yet.
class ExpeditionController final : public Object {
public:
    static const Ref<ExpeditionController>& instance() { return singleton<ExpeditionController>(); }

    void refreshExpedition() {}

    SmartEvent<> onRedeemExpedition{this};  // its finds have been handed out

    BalanceUnlock unlock{StatisticController::EXPEDITION_UNLOCKED, NotifyController::EXPEDITION, 180'000'000'000};
    // The one under way.
    const Ref<MutableSingleSeq<Ref<const ExpeditionRecord>>> activeExpeditionSeq =
        make<MutableSingleSeq<Ref<const ExpeditionRecord>>>();
};

}  // namespace Kelmar::inline Hoardkeep
