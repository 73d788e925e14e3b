#pragma once

#include "game/tutorial/tutorial_ui_panel.h"
#include "host/state/component_state_machine.h"
#include "rules/flow/hoardkeep_state.h"
#include "rules/flow/tutorial_id.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A step is known by the progress that it stands for: `None` begins, `TotalTutorialNum` cleans up.
class TutorialStateID final : public TorqStage::StateID {
public:
    explicit TutorialStateID(TutorialID step) : StateID(static_cast<int>(step)) {}
    TutorialID step() const { return static_cast<TutorialID>(id); }
};

// One of the first steps of a new player. It leads to its screen, shows its hint there and waits for its goal, an event
// of the game. On any other screen its hint is hidden.
class TutorialState : public TorqStage::State<TutorialStateID> {
public:
    const TutorialStateID& state() const override { return id_; }
    void clear() override;

protected:
    // When the goal is reached, `watched` is saved as the player's progress, if there is any.
    TutorialState(TutorialID step, HoardkeepState mainGameState, TutorialUIState hint, const char* goal = "",
                  TutorialID watched = TutorialID::None)
        : id_(step), mainGameState_(mainGameState), hint_(hint), goal_(goal), watched_(watched) {}

    virtual void begin() {}  // once its hint is shown
    virtual void goToMainState();
    virtual bool isShown() const;  // the screen that the hint is about
    virtual void onMainStateMachineChangedStateFromTo(HoardkeepState from, HoardkeepState to);
    virtual void onReachGoal();  // goes on to the next step

    void showHint(TutorialUIState hint);
    TutorialUIState shownHint() const { return shownHint_; }
    void later(float seconds, Procedure<> act);  // unless the step has been left by then
    static void flagWatchedTutorial(TutorialID progress);
    static void goToTutorialState(TutorialID step);

    RegistrationGroup registrations;  // until the step is left

private:
    void _onEnter(const TutorialStateID* prevState, const Value& param) override;
    void _onExit(const TutorialStateID&) override { registrations.unregister(); }
    void _update(float) override {}

    const TutorialStateID id_;
    const HoardkeepState mainGameState_;
    const TutorialUIState hint_;
    const std::string goal_;
    const TutorialID watched_;
    TutorialUIState shownHint_{};

    BOOST_DESCRIBE_CLASS(TutorialState, (TorqStage::StateBase), (), (), ())
};

class TutorialStateMachine final : public TorqStage::ComponentStateMachine<TutorialStateID, TutorialState> {
    BOOST_DESCRIBE_CLASS(TutorialStateMachine, (engine::Component), (), (), ())
};

// Leads a new player through the first steps, from the empty tower to the first level of a dragon. It comes with the
// guide's panel, which is only loaded for whoever has steps before him.
class TutorialController final : public engine::Component {
public:
    static const engine::Link<TutorialController>& instance();
    static bool isActive();
    static TutorialID currentStateId();  // none unless it is active

    void start(TutorialID step);
    void goTo(TutorialID step);
    TutorialID startTutorialState() const { return startTutorialState_; }
    void stop();             // in the middle, because the game begins anew
    void tutorialCleanUp();  // the player knows everything

private:
    void onCreated() override;
    void onFrame(float delta) override;

    engine::Link<TutorialStateMachine> stateMachine_;
    TutorialID startTutorialState_ = TutorialID::None;

    BOOST_DESCRIBE_CLASS(TutorialController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
