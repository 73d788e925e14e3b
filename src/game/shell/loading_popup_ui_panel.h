#pragma once

#include "core/localized_exception.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Lies over everything while the player has to wait. Whoever has shown it hides it.
class LoadingPopupUIPanel final : public PopupPanel<LoadingPopupUIPanel> {
public:
    void inquire(const std::string& messageKey) {
        message_ = LocalizationKey(messageKey).localized();
        showPanel();
    }

private:
    Property<std::string> message_{*this, "message"};
};

}  // namespace Kelmar::inline Hoardkeep
