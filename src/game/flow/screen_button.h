#pragma once

#include "rules/flow/dev_state_machine.h"
#include "rules/flow/shell_service.h"
#include "ui/control_elements.h"

namespace Kelmar::inline Hoardkeep {

// A button that leads to a screen, but not while a new player is led through the first steps. As long as the game has
// no such screen, the button isn't there, whatever its owner shows.
class ScreenButton : public TorqStage::UI::ButtonElement {
public:
    // On the screen itself it does `whenThere`.
    explicit ScreenButton(HoardkeepState screen, const Ref<StateParam>& param = {}, Procedure<> whenThere = {})
        : screen_(screen) {
        setLeftClick([screen, param, whenThere] {
            const auto& flow = DevStateMachine::instance();
            if (Service<IShellService>::get().tutorialActive()) return;
            if (flow->currentState() != screen)
                flow->goToState(screen, param);
            else if (whenThere)
                whenThere();
        });
        ScreenButton::setEnabled(true);
    }
    void setEnabled(bool enabled) override {
        ButtonElement::setEnabled(enabled && DevStateMachine::instance()->hasState(screen_));
    }

private:
    HoardkeepState screen_;
};

}  // namespace Kelmar::inline Hoardkeep
