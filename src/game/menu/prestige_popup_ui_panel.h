#pragma once

#include "game/shell/decorations.h"
#include "game/shell/question.h"
#include "rules/tower/prestige_controller.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

// Offers a tier's next level of prestige: all dragons of the tier begin anew, and their eggs pay more for good.
class PrestigePopupUIPanel final : public AnimatedPopupPanel<PrestigePopupUIPanel> {
public:
    PrestigePopupUIPanel();
    void inquire(Awaken awaken);  // not at the highest level

private:
    void setPanelText(Awaken awaken);
    void onPrestigeClicked(Awaken awaken);

    Part<ButtonElement> cancelBtn_{*this, "cancelBtn"};
    Part<ActiveButton> prestigeBtn_{*this, "prestigeBtn"};
    Property<int> level_{*this, "level"};
    Property<std::string> currentMultiplier_{*this, "currentMultiplier"}, nextMultiplier_{*this, "nextMultiplier"},
        cost_{*this, "cost"}, description_{*this, "description"};
    AwakenPrestigeInfo currInfo_, nextInfo_;
    Ref<Registration> onCurrencyReg_;
};

// Celebrates it.
class PrestigeCongratsPopUpUIPanel final : public AnimatedPopupPanel<PrestigeCongratsPopUpUIPanel> {
public:
    PrestigeCongratsPopUpUIPanel();
    // Succeeds when the player has seen it. Fails while another one is shown.
    Ref<Future<bool>> inquire(const std::string& multiplier);
    void cleanUp() override { question_.answer(true); }

private:
    Part<ButtonElement> backBtn_{*this, "backBtn"};
    Part<AutoPlayTweenElement> glow_{*this, "glow", "shine", true};
    Property<std::string> multiplier_{*this, "multiplier"};
    Question<bool> question_;
};

}  // namespace Kelmar::inline Hoardkeep
