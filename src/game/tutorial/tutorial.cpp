#include "game/features.h"
#include "game/tutorial/tap_target.h"
#include "game/tutorial/tutorial_check_state.h"
#include "game/tutorial/tutorial_controller.h"

// The guide, who leads new players through the first steps.
namespace Kelmar::inline Hoardkeep {

void addTutorialSteps(Features& game);

void addTutorial(Features& game) {
    game.panel<TutorialUIPanel>("UIDragon/Tutorial/TutorialUI", true);
    game.states<DevTutorialCheckState>();
    game.components<TutorialController, TutorialStateMachine, TapTarget>();
    addTutorialSteps(game);
}

}  // namespace Kelmar::inline Hoardkeep
