/*
 * Sets up the state machine and routes the back button: ignored before the first state or during
 * the tutorial, else popups come before the state.
 */
#include "rules/flow/dev_state_machine.h"

#include "rules/flow/shell_service.h"

namespace Kelmar::inline Hoardkeep {

void DevStateMachine::init() { machine_ = std::make_shared<TorqStage::GameStateMachine<HoardkeepState>>(); }

void DevStateMachine::backButton() {
    if (!isInit() || Service<IShellService>::get().tutorialActive()) return;
    if (!Service<IPopups>::get().back()) machine_->currentGameState()->physicalBackButton();
}

}  // namespace Kelmar::inline Hoardkeep
