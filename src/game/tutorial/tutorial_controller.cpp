/*
 * Leads the player through the tutorial, one state for each step. A step brings the game to the
 * screen it needs, shows its hint and waits for the event named in `goal_`; then it records the
 * progress and goes to the step with the next number. The controller starts and stops the machine,
 * and turns taps into events for the steps in which the guide only talks. The steps and the check
 * state reach it through `instance_`, which `onCreated` sets.
 */
#include "game/tutorial/tutorial_controller.h"

#include "core/scheduling/scheduler.h"
#include "engine/input.h"
#include "game/tower/camera_controller.h"
#include "rules/account/analytics_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/auto_save_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ProcessWide<engine::Link<TutorialController>> instance_;

}  // namespace

// A step

void TutorialState::_onEnter(const TutorialStateID* prevState, const Value&) {
    // The first step has no predecessor, so `prevState` may be null.
    engine::Log::info("prevState: " + (prevState ? toText(prevState->step()) : "") +
                      ", tutorialUIState: " + toText(hint_));
    goToMainState();
    // Shown before the listener below is registered, because that one repeats `shownHint_`.
    showHint(hint_);
    registrations += DevStateMachine::instance()->onChangedStateFromTo().register_(
        [this](HoardkeepState from, HoardkeepState to) { onMainStateMachineChangedStateFromTo(from, to); });
    // A step without a goal registers nothing here and has to be moved on by its own code.
    if (!goal_.empty())
        registrations += HoardkeepEventManager::instance()->registerEvent(goal_, [this] { onReachGoal(); });
    // Last, so that a step which reaches its goal at once is already heard.
    begin();
}

void TutorialState::clear() {
    State::clear();
    // A listener left behind would let a later event push on a step that is over.
    registrations.unregister();
}

void TutorialState::goToMainState() { DevStateMachine::instance()->goToStateIfNotCurrentState(mainGameState_); }

bool TutorialState::isShown() const { return DevStateMachine::instance()->currentState() == mainGameState_; }

// The two states don't matter: `showHint` looks up the current one itself.
void TutorialState::onMainStateMachineChangedStateFromTo(HoardkeepState, HoardkeepState) { showHint(shownHint_); }

void TutorialState::onReachGoal() {
    if (watched_ != TutorialID::None) flagWatchedTutorial(watched_);
    // Relies on the steps being numbered without gaps, 4 being followed by 5.
    goToTutorialState(static_cast<TutorialID>(id_.id + 1));
}

void TutorialState::showHint(TutorialUIState hint) {
    // Remembered even while another screen hides it, so that it comes back when the player
    // returns.
    shownHint_ = hint;
    TutorialUIPanel::instance()->showTutorial(isShown() ? hint : TutorialUIState::None);
}

void TutorialState::later(float seconds, Procedure<> act) {
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(seconds, [self = engine::Link(this), act] {
        // By then the step may be gone or over, and its action would disturb the next one.
        if (self && self->inState()) act();
    });
}

void TutorialState::flagWatchedTutorial(TutorialID progress) {
    UserProfileController::instance()->updateTutorialProgress(progress);
    AnalyticsController::instance()->sendTutorialEvent(progress);
}

void TutorialState::goToTutorialState(TutorialID step) { TutorialController::instance()->goTo(step); }

// All of them

const engine::Link<TutorialController>& TutorialController::instance() { return *instance_; }
bool TutorialController::isActive() { return *instance_ && (*instance_)->stateMachine_->currentState(); }
TutorialID TutorialController::currentStateId() {
    // `isActive` guards the pointers: before the guide is created, and while no step runs, the
    // answer is `None`.
    return isActive() ? (*instance_)->stateMachine_->currentState()->state().step() : TutorialID::None;
}

void TutorialController::onCreated() {
    *instance_ = this;
    stateMachine_ = object().get<TutorialStateMachine>();
}

void TutorialController::start(TutorialID step) {
    startTutorialState_ = step;
    // The panel comes first, since entering a step already writes its hint there.
    TutorialUIPanel::instance()->showPanel();
    stateMachine_->start();
}

void TutorialController::goTo(TutorialID step) {
    engine::Link<TutorialState> state;
    // A number without a state is ignored, and the current step stays.
    if (stateMachine_->tryGetState(static_cast<int>(step), state)) stateMachine_->forceGoToState(state->state());
}

// While the guide talks, any tap is an answer.
void TutorialController::onFrame(float) {
    if (!engine::Input::pointerDown()) return;
    // Read once for both tests. If the event moves the guide from the first line to the second,
    // the same tap doesn't answer that one too.
    const TutorialID step = currentStateId();
    const auto& events = HoardkeepEventManager::instance();
    if (step == TutorialID::A2_StartingLineOne) events->triggerEvent(HoardkeepTutorialEventID::onDialogOneClicked);
    if (step == TutorialID::A3_StartingLineTwo) events->triggerEvent(HoardkeepTutorialEventID::onDialogTwoClicked);
}

void TutorialController::stop() {
    stateMachine_->clear();
    TutorialUIPanel::instance()->hidePanel();
}

void TutorialController::tutorialCleanUp() {
    // The guide and his panel go first, before the game moves to the screen with the idle cash.
    stop();
    auto& profile = *UserProfileController::instance();
    profile.startAccumulateIdleCash(profile.mapID());  // the tower has earned by itself until now
    DevStateMachine::instance()->goToState(HoardkeepState::UI_IdleCashGain);
    profile.fireEndTutorial();
    // Saved after the changes to the profile above, so that they are part of it.
    AutoSaveController::instance()->saveLocal();
    CameraController::instance()->setCameraToDestination(Direction::Upward);
}

}  // namespace Kelmar::inline Hoardkeep
