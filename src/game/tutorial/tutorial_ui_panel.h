#pragma once

#include "ui/panel_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// What the guide shows. `End` comes when everything has been learnt.
enum class TutorialUIState {
    None,
    A1_IntroMovie,
    T1_UnlockFirstFloor,
    T2_GachaIcon,
    T3_RollFreeGacha,
    T4_GoBackToMainScreen,
    T5_ClickTower,
    T5A_ClickPortrait,
    T5B_BackToTowerSelection,
    T6_AttachTower,
    UpgradeInterval_Floor,
    UpgradeInterval_Elevator,
    UpgradeInterval_Transporter,
    T7A_GoToUpgradePanel,
    T7B_UpgradeTower,
    End
};
BOOST_DESCRIBE_ENUM(TutorialUIState, None, A1_IntroMovie, T1_UnlockFirstFloor, T2_GachaIcon, T3_RollFreeGacha,
                    T4_GoBackToMainScreen, T5_ClickTower, T5A_ClickPortrait, T5B_BackToTowerSelection, T6_AttachTower,
                    UpgradeInterval_Floor, UpgradeInterval_Elevator, UpgradeInterval_Transporter, T7A_GoToUpgradePanel,
                    T7B_UpgradeTower, End)

// The guide and his hints, over all screens. Apart from the opening scene and the end nothing of it can be tapped:
// every tap goes to what lies below.
class TutorialUIPanel final : public UIPanel<TutorialUIPanel> {
public:
    enum class TutorialDialogState { firstLine, secondLine };
    BOOST_DESCRIBE_NESTED_ENUM(TutorialDialogState, firstLine, secondLine)

    TutorialUIPanel();
    void showTutorial(TutorialUIState state);

    // The opening scene: the guide's ship comes, which is told as "Tutorial_onTutorshipArrived", and he talks.
    void setTutorShipIncomingState() { tutorialShip_.setAnimatorState("tutorshipComing"); }
    void showDialog(bool show);
    void showFirstDialog();
    void showSecondDialog();

private:
    Part<StateControl<TutorialUIState>> tutorialState_{*this, ""};
    Part<AnimatorElement> tutorialShip_{*this, "Tutorship"};
    Part<UIElement> tutorialGuide_{*this, "guide"};
    Part<StateControl<TutorialDialogState>> tutorialDialog_{*this, "dialogBox"};
    Part<ButtonElement> end_{*this, "endButton"};
};

}  // namespace Kelmar::inline Hoardkeep
