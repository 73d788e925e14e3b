#pragma once

#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Asks whether the player wants to leave. Everything is saved on the way out. When that fails, the player hears why and
// is asked again; who then still wants to leave may.
class ConfirmExitPopupUIPanel final : public PopupPanel<ConfirmExitPopupUIPanel> {
public:
    ConfirmExitPopupUIPanel();
    void cleanUp() override { warned_ = false; }

    Part<ButtonElement> yesButton{*this, "yesButton"}, noButton{*this, "noButton"}, cancelButton{*this, "cancelButton"};

private:
    void saveAndQuit();

    bool warned_ = false;  // that nothing could be saved
};

}  // namespace Kelmar::inline Hoardkeep
