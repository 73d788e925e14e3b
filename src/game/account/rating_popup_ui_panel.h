#pragma once

#include "game/shell/decorations.h"
#include "ui/element_collections.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Asks a player who has been around for a while to rate the game in the store, and says thank you with a boost, once.
// How many stars are given here changes nothing.
class RatingPopupUIPanel final : public AnimatedPopupPanel<RatingPopupUIPanel> {
public:
    enum class UIState { normal, thanks };
    BOOST_DESCRIBE_NESTED_ENUM(UIState, normal, thanks)

    RatingPopupUIPanel();
    void inquire();  // opens only when it is time to ask
    void showPanel() override;
    void cleanUp() override { setRatingStar(-1); }

private:
    using Star = StateButtonElement<ActiveInactiveState>;

    void setRatingStar(int rating);  // from 0; -1 for none
    void onSubmit(bool confirm);
    void onClickedOK();

    Part<StateControl<UIState>> state_{*this, ""};
    Part<ButtonElement> confirmButton_{*this, "confirmButton"}, laterButton_{*this, "laterButton"},
        okButton_{*this, "okButton"};
    Part<UISequence<Star>> starList_{*this, ""};
    Part<AutoPlayTweenElement> shiningTween_{*this, "shine", "shine", true};
    Part<BlingTweenElement> blingTween_{*this, ""};
};

}  // namespace Kelmar::inline Hoardkeep
