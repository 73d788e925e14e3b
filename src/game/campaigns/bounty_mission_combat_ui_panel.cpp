/*
 * Runs the screen over a bounty fight, from the opening animation to the victory or the defeat.
 * setUp leaves the duration and the title, showPanel plays the opening, and the end of that
 * animation starts the battle and the clock. When the clock runs out, a loss is reported to the
 * combat state; giving up goes through a confirmation during which clock and arena both stand
 * still. The ways out meet in leave().
 */
#include "game/campaigns/bounty_mission_combat_ui_panel.h"

#include "game/campaigns/bounty_combat_controller.h"
#include "game/campaigns/bounty_combat_states.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/receipt_service.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// The last reward may be looked at when the game is elsewhere already.
void leave() {
    const auto& flow = DevStateMachine::instance();
    // Without this check a late callback, such as the end of the receipt queue, would pull the
    // player to the map from wherever he has gone since.
    if (flow->currentState() == HoardkeepState::BountyCombat) flow->goToState(HoardkeepState::UI_WorldMap);
}

}  // namespace

BountyMissionCombatUIPanel::BountyMissionCombatUIPanel() {
    cancelBtn_.setLeftClick([this] { onCancelClicked(); });
    startAnimator_.setFinishCallback([this] { startAnimationFinished(); });
    victory_.closeButton.setLeftClick([this] { victoryFinishBtnClicked(); });
    defeat_.closeButton.setLeftClick([this] { loseFinishBtnClicked(); });
    combatTimer_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock2"));
    combatTimer_.setTimeUpCallback([this] { onTimeUp(); });
}

void BountyMissionCombatUIPanel::setUp(double combatDuration, const std::string& combatTitle) {
    // Read only when the opening animation ends, so setUp has to come before that. Otherwise the
    // previous value counts, at first 10 seconds.
    combatDuration_ = combatDuration;
    missionTitle_ = combatTitle;
}

void BountyMissionCombatUIPanel::showOutlaw(const std::string& spriteName) {
    wanted_.setSpriteName(spriteName);
    stillWanted_.setSpriteName(spriteName);
}

void BountyMissionCombatUIPanel::showPanel() {
    victory_.setEnabled(false);
    // The button of the defeat only leaves and doesn't disable it, so without this it would lie
    // over the next opening.
    defeat_.setEnabled(false);
    combatTimer_.setEnabled(false);
    // Giving up is barred until startAnimationFinished, because there is no battle to pause before
    // that.
    cancelBtn_.setInteractable(false);
    startAnimator_.setEnabled(true);
    startAnimator_.setAnimatorState("ani_bounty_start_combat");
    UIPanelElement::showPanel();
}

void BountyMissionCombatUIPanel::hidePanel() {
    pauseTimer();
    ConfirmationPopupUIPanel::instance()->cleanUpAndHide();  // whether to give up is no longer the question
    UIPanelElement::hidePanel();
}

void BountyMissionCombatUIPanel::startAnimationFinished() {
    startAnimator_.setEnabled(false);
    BountyCombatController::instance()->startBattle();
    cancelBtn_.setInteractable(true);
    combatTimer_.setEnabled(true);
    combatTimer_.start(combatDuration_);
}

void BountyMissionCombatUIPanel::onTimeUp() {
    pauseTimer();
    BountyMissionCombatState::instance()->bountyMissionLose();
}

void BountyMissionCombatUIPanel::onCancelClicked() {
    const auto& arena = BountyCombatController::instance();
    pauseTimer();
    arena->setPaused(true);
    ConfirmationPopupUIPanel::instance()
        ->inquire("Message_ConfirmQuitBattle", "Yes", ConfirmationType::Notification)
        ->onSuccess([this, arena](ConfirmationResponse response) {
            if (arena->gameOver() || arena->wonTheGame()) return;  // there is nothing left to give up
            if (response == ConfirmationResponse::Confirm) return leave();
            // Arena and clock were stopped together and go on together. Any answer but Confirm
            // counts as staying.
            arena->setPaused(false);
            combatTimer_.setActive(true);
        });
}

void BountyMissionCombatUIPanel::victoryFinishBtnClicked() {
    victory_.setEnabled(false);
    // The map waits until the receipts have been shown. The result isn't looked at, so a failure
    // there doesn't keep the player on this screen.
    Service<IReceipts>::get().showQueue()->onComplete([](const Validation<bool>&) { leave(); });
}

void BountyMissionCombatUIPanel::loseFinishBtnClicked() { leave(); }

void ComponentSpineAnim::onAnimationEvent(const std::string& name) {
    // The names have to match the events in the animation; an event with another name changes
    // nothing.
    if (name == "MonsterDie") monster_->play(0, "dead", false);
    if (name == "MonsterSpawn") monster_->play(0, "walk", true);
    if (name == "AgentIdle") agent_->play(0, "idle", true);
    if (name == "AgentAttack") agent_->play(0, "attack", true);
}

}  // namespace Kelmar::inline Hoardkeep
