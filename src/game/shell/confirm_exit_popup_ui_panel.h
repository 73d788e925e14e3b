#pragma once

#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Asks whether the player wants to leave. Everything is saved on the way out, and a save that fails holds nobody back.
class ConfirmExitPopupUIPanel final : public PopupPanel<ConfirmExitPopupUIPanel> {
public:
    ConfirmExitPopupUIPanel();
    void cleanUp() override {}

    Part<ButtonElement> yesButton{*this, "yesButton"}, noButton{*this, "noButton"}, cancelButton{*this, "cancelButton"};
};

}  // namespace Kelmar::inline Hoardkeep
