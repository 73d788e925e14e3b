/*
 * Works out the player's next tutorial step and makes sure the guide is loaded before the tower is
 * built. On entry it goes on at once when no step is left or the guide is already there, and
 * otherwise loads him first; each way ends in `goOn`, which leads to BattleInitialization.
 * `startTutorialController` is the second half, for when the tower stands, and works out the step
 * afresh from the saved progress.
 */
#include "game/tutorial/tutorial_check_state.h"

#include "game/shell/loading_ui_panel.h"
#include "game/shell/sprite_atlas_manager.h"
#include "game/tutorial/tutorial_controller.h"
#include "host/assets/asset_manager.h"
#include "rules/flow/game_run.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {

// The progress is the last step done, so the next has the number after it: 3 gives 4. A finished
// tutorial, or one switched off for this run, gives `TotalTutorialNum`.
TutorialID DevTutorialCheckState::getNextTutorial() {
    auto& profile = *UserProfileController::instance();
    const TutorialID progress = profile.tutorialProgress();
    if (!GameRun::instance()->showTutorial || progress == TutorialID::TotalTutorialNum)
        return TutorialID::TotalTutorialNum;
    return static_cast<TutorialID>(static_cast<int>(progress) + 1);
}

void DevTutorialCheckState::onEnter(const Param&, HoardkeepState) {
    auto& profile = *UserProfileController::instance();
    // Whoever has opened a floor without a guide needs none.
    if (profile.tutorialProgress() == TutorialID::None && profile.getTotalUnlockedFloor() > 0)
        profile.updateTutorialProgress(TutorialID::TotalTutorialNum);
    // Asked only after the progress may have been set to the end above, since `getNextTutorial`
    // reads it again.
    const TutorialID next = getNextTutorial();
    engine::Log::info("DevTutorialCheckState, OnEnter--  next tutorial: " + toText(next));
    if (next == TutorialID::TotalTutorialNum) return goOn(false);
    if (TutorialController::instance()) return goOn(true);
    loadGuide();
}

void DevTutorialCheckState::loadGuide() {
    LoadingUIPanel::instance()->showPanel(true, "Loading_LoadTutorial");
    const auto& ui = TorqStage::UI::UIController::instance();
    ui->attachUI("TutorialUI", *TutorialUIPanel::instance());
    // The panel is loaded only once the atlas with its pictures is there. A failure of either
    // arrives in the one outcome below.
    const auto loading =
        SpriteAtlasManager::instance()->loadAtlas({"Atlas/tutorial"})->flatmap(TorqStage::attempt([ui](bool) {
            return ui->loadPanel("UIDragon/Tutorial/TutorialUI");
        }));
    LoadingUIPanel::follow(loading);
    // Should he not come, the game can be played without him.
    loading->onComplete([this](const auto& outcome) { goOn(!outcome.hasException()); });
}

void DevTutorialCheckState::goOn(bool guided) {
    auto& profile = *UserProfileController::instance();
    // One of the two is fired on each way through, before the state changes, so listeners know
    // early whether there will be a lesson.
    guided ? profile.fireStartTutorial() : profile.fireEndTutorial();
    goToState(HoardkeepState::BattleInitialization);
}

void DevTutorialCheckState::startTutorialController() {
    const TutorialID next = getNextTutorial();
    // There is no controller if loading the guide has failed; the player then goes straight to the
    // tower, though steps are left.
    if (next == TutorialID::TotalTutorialNum || !TutorialController::instance())
        return goToState(HoardkeepState::Battle);
    // The absence is over. What it has brought waits for the end of the lesson.
    IdleCashController::instance()->updateSavedIdleCash(UserProfileController::instance()->mapID());
    TutorialController::instance()->start(next);
}

}  // namespace Kelmar::inline Hoardkeep
