#include "game/menu/left_bar_ui_element.h"

#include "game/tower/camera_controller.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/flow/shell_service.h"
#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {

LeftBarUIElement::LeftBarUIElement() {
    gachaButton_.setLeftClick([this] { openGacha(); });
    achievementButton_.setLeftClick([] { DevStateMachine::instance()->goToState(HoardkeepState::UI_Achievement); });
    for (UIElement* button : std::initializer_list<UIElement*>{&mainMissionButton_, &tvButton_, &tvBurstButton_,
                                                               &packageButton_, &dailyRewardButton_})
        button->setEnabled(false);
    upArrowButton_.setLeftClick([] { CameraController::instance()->goToTop(); });
    downArrowButton_.setLeftClick([] { CameraController::instance()->goToBottom(); });
    setActiveArrow(false, false);
    auto& profile = *UserProfileController::instance();
    tutorialStartReg_ = profile.onStartTutorial().register_([this] { achievementButton_.setEnabled(false); });
    tutorialEndReg_ = profile.onEndTutorial().register_([this] { achievementButton_.setEnabled(true); });
}

void LeftBarUIElement::setActiveArrow(bool up, bool down) {
    upArrowButton_.setEnabled(up);
    downArrowButton_.setEnabled(down);
}

// Among the first steps it has a turn of its own.
void LeftBarUIElement::openGacha() {
    const auto& shell = Service<IShellService>::get();
    if (shell.tutorialActive() && shell.tutorialStep() > TutorialID::T2_GachaIcon) return;
    DevStateMachine::instance()->goToStateIfNotCurrentState(HoardkeepState::UI_Gacha);
    HoardkeepEventManager::instance()->triggerEvent(HoardkeepTutorialEventID::onGachaSelected);
}

}  // namespace Kelmar::inline Hoardkeep
