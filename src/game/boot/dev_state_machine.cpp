#include "game/boot/dev_state_machine.h"

#include "game/boot/boot_states.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

template <class... States>
void registerStates(DevStateMachine& flow) {
    (flow.registerState(States::instance()), ...);
}

}  // namespace

const Ref<DevStateMachine>& DevStateMachine::instance() { return singleton<DevStateMachine>(); }

void DevStateMachine::init() {
    machine_ = std::make_shared<TorqStage::GameStateMachine<HoardkeepState>>();
    // Every state that has been built joins here.
    registerStates<DevBootstrappingState, DevInfoLoadState, DevVersionCheckState, DevUILoadState, DevFmodBankLoadState>(
        *this);
}

void DevStateMachine::backButton() {
    if (!isInit() || TorqStage::Service<IShellService>::get().tutorialActive()) return;
    const auto& popups = TorqStage::UI::UIController::instance()->popupUIStack;
    if (popups.empty()) return machine_->currentGameState()->PhysicalBackButton();
    if (!popups.back()->blockBackButton()) popups.back()->cleanUpAndHide();
}

}  // namespace Kelmar::inline Hoardkeep
