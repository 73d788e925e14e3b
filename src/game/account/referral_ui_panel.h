#pragma once

#include "events/registration.h"
#include "game/flow/ui_panel_game_state.h"
#include "ui/display_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Invites friends, and shows how much more money those who came along have brought.
class ReferralUIPanel final : public AnimatedPanel<ReferralUIPanel> {
public:
    ReferralUIPanel();

private:
    void updateProgress(float percentage);
    void onRefreshButtonClicked();

    Part<ButtonElement> inviteButton_{*this, "inviteButton"}, cancelButton_{*this, "cancelButton"},
        refreshButton_{*this, "refreshButton"};
    Part<SpriteElement> progressFill_{*this, ""};
    Property<std::string> percentage_{*this, "percentage"};
    Ref<Registration> reg_;
};

class ReferralState final : public SheetState<ReferralState, ReferralUIPanel, HoardkeepState::UI_Referral> {};

}  // namespace Kelmar::inline Hoardkeep
