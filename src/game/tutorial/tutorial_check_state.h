#pragma once

#include "rules/flow/dev_state_machine.h"
#include "rules/flow/tutorial_id.h"

namespace Kelmar::inline Hoardkeep {

// Decides whether the player still has to be led through the first steps, and brings the guide for them.
class DevTutorialCheckState final : public SingletonGameFlowState<DevTutorialCheckState> {
public:
    // Called when the tower stands: on to the player's next step, or to the tower without any.
    void startTutorialController();

private:
    HoardkeepState gameState() const override { return HoardkeepState::TutorialCheck; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
    void loadGuide();
    void goOn(bool guided);
    static TutorialID getNextTutorial();  // `TotalTutorialNum` when nothing is left
};

}  // namespace Kelmar::inline Hoardkeep
