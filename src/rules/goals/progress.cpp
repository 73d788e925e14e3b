#include "rules/goals/progress.h"

#include "observable/bulk_change_extension.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/boosts.h"

namespace Kelmar::inline Hoardkeep {

bool playerActs() { return DevStateMachine::instance()->currentState() > HoardkeepState::ResetUser; }

int highestDragonLevel() {
    int highest = 0;
    for (const auto& [awaken, best] : *InventoryController::instance()->dragonAwakenMaxLevelMap)
        for (const auto& dragon : *best) highest = std::max(highest, dragon->level);
    return highest;
}

Ref<Registration> onBoostUsed(Procedure<> act) {
    return BulkChangeExtension::registerNewValue(
        *Boosts::instance()->boostMultiplierSeq,
        [act = std::move(act)](int, const Boosts::Boost& boost, const Boosts::Boost& before) {
            if (playerActs() && (!before || boost->expiryTime() > before->expiryTime())) act();
        });
}

}  // namespace Kelmar::inline Hoardkeep
