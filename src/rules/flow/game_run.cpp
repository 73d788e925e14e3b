/*
 * Tells whether somebody plays, from `leftAt` and the current state's place in the enum.
 */
#include "rules/flow/game_run.h"

#include "rules/flow/dev_state_machine.h"

namespace Kelmar::inline Hoardkeep {

bool GameRun::playing() const {
    return !leftAt && DevStateMachine::instance()->currentState() >= HoardkeepState::UI_IdleCashGain;
}

}  // namespace Kelmar::inline Hoardkeep
