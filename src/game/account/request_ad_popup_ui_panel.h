#pragma once

#include "game/shell/decorations.h"
#include "rules/goals/daily_limit_controller.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"
#include "ui/timer.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Offers an advertisement for one of the things that a player may do a few times a day, and shows how many of today's
// are gone.
class RequestAdPopupUIPanel final : public AnimatedPopupPanel<RequestAdPopupUIPanel> {
public:
    RequestAdPopupUIPanel();
    // True when the advertisement was watched and has given what the type stands for. Whoever closes the popup with the
    // back key gives no answer.
    Ref<Future<bool>> inquire(DailyLimitType type);

private:
    void setUpPanel(DailyLimitType type);
    void setWatchButton(bool active);
    void answer(bool watch);

    struct WatchButton : ActiveButton {
        Part<StateControl<ActiveInactiveState>> icon{*this, "icon"};
        Part<AutoPlayTweenElement> loadingTween{*this, "loading", "loading", true};
    };

    Part<ButtonElement> cancelButton_{*this, "cancel"};
    Part<SpriteElement> currentFill_{*this, "currentFill"};
    Part<WatchButton> watchButton_{*this, "watchButton"};
    Part<CountdownTimer> timer_{*this, "timer"};
    Property<std::string> used_{*this, "used"}, title_{*this, "title"}, description_{*this, "description"};
    std::optional<Promise<bool>> promise_;
    int setUps_ = 0;
};

}  // namespace Kelmar::inline Hoardkeep
