#pragma once

#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// A button that can be pressed exactly while it looks as if it could.
class ActiveButton : public StateButtonElement<ActiveInactiveState> {
public:
    void setActive(bool active) {
        setCurrentState(activeIf(active));
        setInteractable(active);
    }
    bool active() const { return currentState() == ActiveInactiveState::active; }
};

}  // namespace Kelmar::inline Hoardkeep
