/*
 * Switches what the guide shows and reports back in two ways: the end of the ship's animation
 * becomes the event that the first step waits for, and the end button calls the controller.
 */
#include "game/tutorial/tutorial_ui_panel.h"

#include "game/shell/audio_controller.h"
#include "game/tutorial/tutorial_controller.h"
#include "rules/flow/hoardkeep_event_manager.h"

namespace Kelmar::inline Hoardkeep {

TutorialUIPanel::TutorialUIPanel() {
    showDialog(false);
    tutorialShip_.setFinishCallback(
        [] { HoardkeepEventManager::instance()->triggerEvent(HoardkeepTutorialEventID::onTutorshipArrived); });
    end_.setLeftClick([] { TutorialController::instance()->tutorialCleanUp(); });
}

// Every popup that has opened meanwhile lies over the hints.
void TutorialUIPanel::showTutorial(TutorialUIState state) {
    tutorialState_.setCurrentState(state);
    bringToFront();
}

void TutorialUIPanel::showDialog(bool show) {
    tutorialGuide_.setEnabled(show);
    tutorialDialog_.setEnabled(show);
}

void TutorialUIPanel::showFirstDialog() {
    showDialog(true);
    tutorialDialog_.setCurrentState(TutorialDialogState::firstLine);
}

// Changes only the line and plays a sound. The guide and the box have been hidden since the
// constructor, so `showFirstDialog` must have run before.
void TutorialUIPanel::showSecondDialog() {
    tutorialDialog_.setCurrentState(TutorialDialogState::secondLine);
    AudioController::instance()->playOneShot("event:/Guide/Chatter");
}

}  // namespace Kelmar::inline Hoardkeep
