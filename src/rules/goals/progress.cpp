/*
 * Small helpers that tell what the player did from what merely changed, and read the highest
 * dragon level.
 */
#include "rules/goals/progress.h"

#include "observable/bulk_change_extension.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/boosts.h"

namespace Kelmar::inline Hoardkeep {

// This relies on the order of the enum: ResetUser and the states before it don't count as play.
bool playerActs() { return DevStateMachine::instance()->currentState() > HoardkeepState::ResetUser; }

int highestDragonLevel() {
    const auto levels = InventoryController::instance()->getHighestLevelTowerList(1);
    return levels.empty() ? 0 : levels[0];
}

Ref<Registration> onBoostUsed(Procedure<> act) {
    return BulkChangeExtension::registerNewValue(
        *Boosts::instance()->boostMultiplierSeq,
        [act = std::move(act)](int, const Boosts::Boost& boost, const Boosts::Boost& before) {
            // A boost counts when there was none before or when its expiry moves later, as from
            // 12:00 to 12:30; an unchanged or earlier expiry doesn't.
            if (playerActs() && (!before || boost->expiryTime() > before->expiryTime())) act();
        });
}

}  // namespace Kelmar::inline Hoardkeep
