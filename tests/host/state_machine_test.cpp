/*
 * Drives two kinds of state machine: one keyed by an enum, with plain state objects, and one keyed
 * by numbered ids, whose states are components of a scene object. The states write their entries
 * and exits to one shared history, which both fixtures clear before they build a machine, so a
 * test can compare the exact order. Callbacks planted in a state let a test ask for another
 * change, or throw, in the middle of a change.
 */
#include <gmock/gmock.h>

#include "engine/components.h"
#include "host/state/component_state_machine.h"
#include "host/state/game_state_machine.h"
#include "tests/engine/running_engine.h"

namespace TorqStage {
namespace {

using testing::ElementsAre;

std::vector<std::string> history;

// None is what the first entry gets as its origin. Missing has a name but is never registered, so
// it serves as the unknown target.
enum class Screen { None, Tower, Shop, Gacha, Missing };
BOOST_DESCRIBE_ENUM(Screen, None, Tower, Shop, Gacha, Missing)

struct TestScreen : GameFlowState<Screen> {
    explicit TestScreen(Screen screen) : screen(screen) {}
    Screen gameState() const override { return screen; }
    void onEnter(const Param&, Screen from) override {
        history.push_back("enter " + toText(screen) + " from " + toText(from));
        // The exchange empties the member before the callback runs, so a callback fires once even
        // if it leads back into the same state.
        if (entering) std::exchange(entering, {})();
    }
    void onExit(Screen to) override {
        history.push_back("leave " + toText(screen) + " to " + toText(to));
        if (leaving) std::exchange(leaving, {})();
    }
    Screen screen;
    std::function<void()> entering, leaving;
};

struct Screens {
    Screens() {
        history.clear();
        for (const Screen screen : {Screen::Tower, Screen::Shop, Screen::Gacha}) {
            states[screen] = std::make_shared<TestScreen>(screen);
            // The three states join the same group, and shared data is kept per group. The map
            // beside the machine keeps the concrete type, through which tests plant their
            // callbacks.
            machine.registerState(states[screen], "default");
        }
    }
    GameStateMachine<Screen> machine;
    std::map<Screen, std::shared_ptr<TestScreen>> states;
};

TEST(GameStateMachine, TheLastRequestOfAnEntryRunsAfterIt) {
    Screens screens;
    screens.states[Screen::Tower]->entering = [&] {
        // Both requests arrive while Tower is still being entered. They wait until that entry is
        // over, and the later one replaces the earlier: Shop does not appear in the history.
        screens.machine.changeState(Screen::Shop);
        screens.machine.changeState(Screen::Gacha);
    };
    screens.machine.changeState(Screen::Tower);
    EXPECT_THAT(history, ElementsAre("enter Tower from None", "leave Tower to Gacha", "enter Gacha from Tower"));
    // An unknown target is logged and does not throw.
    screens.machine.changeState(Screen::Missing);
    EXPECT_TRUE(engine::Log::contains("Cannot Change State - State Not Found: Missing"));
}

TEST(GameStateMachine, ARefusedRequestStillLetsTheChangeEnd) {
    Screens screens;
    screens.machine.changeState(Screen::Tower);
    // Unlike a request made during an entry, one made during an exit is refused. The error comes
    // out of the outer changeState, but after Shop has become the current state, and the next
    // request works as usual.
    screens.states[Screen::Tower]->leaving = [&] { screens.machine.changeState(Screen::Gacha); };
    EXPECT_THROW(screens.machine.changeState(Screen::Shop), NotSupportedError);
    EXPECT_EQ(screens.machine.currentGameState()->gameState(), Screen::Shop);
    screens.machine.changeState(Screen::Gacha);
    EXPECT_EQ(history.back(), "enter Gacha from Shop");
    // Tower is no longer current, so its request is logged and Gacha stays.
    screens.states[Screen::Tower]->goToStateIfCurrentState(Screen::Shop);
    EXPECT_TRUE(engine::Log::contains("Wrong state! To: Shop CurrentState: Gacha"));
}

TEST(GameStateMachine, TheFirstErrorOfAChangeIsThrown) {
    Screens screens;
    screens.machine.changeState(Screen::Tower);
    // Both halves of the change fail. Neither type derives from the other, so the expectation can
    // tell which error came out: the one from leaving, with Shop entered all the same.
    screens.states[Screen::Tower]->leaving = [] { throw std::runtime_error("leaving"); };
    screens.states[Screen::Shop]->entering = [] { throw std::logic_error("entering"); };
    EXPECT_THROW(screens.machine.changeState(Screen::Shop), std::runtime_error);
    EXPECT_EQ(screens.machine.currentGameState()->gameState(), Screen::Shop);
}

TEST(GameStateMachine, StatesOfAGroupShareValues) {
    Screens screens;
    // The value is set through Shop and read through Tower, which works because both are in the
    // same group.
    screens.states[Screen::Shop]->setSharedData("chest", 3);
    int chest = 0;
    EXPECT_TRUE(screens.states[Screen::Tower]->tryGetSharedDataAs("chest", chest));
    EXPECT_EQ(chest, 3);
    EXPECT_FALSE(screens.states[Screen::Tower]->tryGetSharedDataAs("egg", chest));
    screens.machine.clearSharedData("default");
    EXPECT_FALSE(screens.states[Screen::Tower]->tryGetSharedDataAs("chest", chest));
}

struct EggStateID : StateID {
    using StateID::StateID;
    static const EggStateID Idle, Damage, Die;
};
// The ids leave a gap at 2, which the tests use as an id without a state.
const EggStateID EggStateID::Idle(0), EggStateID::Damage(1), EggStateID::Die(3);

struct EggState : State<EggStateID> {
    void _onEnter(const EggStateID* from, const Value&) override {
        // There is no previous state on the first entry after a start, so the pointer is null
        // then.
        history.push_back("enter " + std::to_string(stateId()) + " from " + (from ? std::to_string(from->id) : "none"));
        if (entering) std::exchange(entering, {})();
    }
    void _onExit(const EggStateID&) override { history.push_back("leave " + std::to_string(stateId())); }
    void _update(float delta) override { updated += delta; }
    bool _isReady(const Value&) override { return ready; }
    void execute(const Value&) override { history.push_back("execute"); }
    std::function<void()> entering;
    float updated = 0;
    bool ready = true;
};
struct Idle : EggState {
    const EggStateID& state() const override { return EggStateID::Idle; }
};
struct Damage : EggState {
    const EggStateID& state() const override { return EggStateID::Damage; }
};
struct Die : EggState {
    const EggStateID& state() const override { return EggStateID::Die; }
};
struct EggStateMachine : ComponentStateMachine<EggStateID, EggState> {};

class EggTest : public RunningEngine {
protected:
    EggTest() {
        history.clear();
        // Die is added first, yet start() enters Idle: the id 0 decides, not the order of the
        // components.
        die = egg->add<Die>();
        idle = egg->add<Idle>();
        damage = egg->add<Damage>();
        machine = egg->add<EggStateMachine>();
        machine->start();
    }
    engine::Link<engine::SceneObject> egg = engine::Scene::create("egg");
    engine::Link<Idle> idle;
    engine::Link<Damage> damage;
    engine::Link<Die> die;
    engine::Link<EggStateMachine> machine;
};

TEST_F(EggTest, OnlyTheCurrentStateIsStepped) {
    // Three states give a size of 4, the highest id 3 plus one, so the gap at 2 is counted too.
    EXPECT_EQ(machine->allStates().size(), 4u);
    EXPECT_THAT(history, ElementsAre("enter 0 from none"));
    idle->setTimeScale(2);
    steps(4);
    // The sum of the steps handed to the state has to agree with the state's own timer, with the
    // time scale in both.
    EXPECT_NEAR(idle->updated, idle->stateTimerFrame(), 1e-5);
    EXPECT_GE(idle->stateTimerFrame(), 0.59f);
    EXPECT_EQ(damage->updated, 0);
    machine->pause();
    const float before = idle->updated;
    steps(2);
    EXPECT_EQ(idle->updated, before);
}

TEST_F(EggTest, GuardedChangesSayNoWithoutATrace) {
    die->ready = false;
    EXPECT_FALSE(machine->tryGoToState(EggStateID::Die));
    // Id 2 lies in the gap between known ids and 7 lies beyond the last one. Both are answered
    // with false.
    EXPECT_FALSE(machine->tryGoToState(EggStateID(2)));
    EXPECT_FALSE(machine->tryGoToState(EggStateID(7)));
    // The ban belongs to the current state and names the id of the next one: 1 is Damage.
    idle->bannedSerialStates.push_back(1);
    EXPECT_FALSE(machine->tryGoToState(EggStateID::Damage));
    egg->setActive(false);
    EXPECT_FALSE(machine->tryGoToState(EggStateID::Idle));
    // The object has to be active again here, so that the following error is due to the unknown id
    // and not to the inactive object.
    egg->setActive(true);
    EXPECT_THROW(machine->forceGoToState(EggStateID(2)), KeyNotFoundError);
    // The single entry is the one from start(): no refused change has left or entered a state.
    EXPECT_EQ(history.size(), 1u);
    // Idle is already current, so it is executed instead of being entered again.
    EXPECT_TRUE(machine->goToOrExecute(EggStateID::Idle));
    EXPECT_EQ(history.back(), "execute");
}

TEST_F(EggTest, AFailingEntryKeepsTheNewStateAndLaterRequestsRun) {
    damage->entering = [&] {
        // This request waits for the entry of Damage to end. The error thrown after it is logged
        // and does not discard it, so the machine ends up in Die, while the outer call still
        // returns true.
        machine->tryGoToState(EggStateID::Die);
        throw Error("no picture");
    };
    EXPECT_TRUE(machine->tryGoToState(EggStateID::Damage));
    EXPECT_TRUE(engine::Log::contains("no picture"));
    EXPECT_EQ(machine->currentState(), engine::Link<EggState>(die));
    machine->clear();
    EXPECT_FALSE(machine->currentState());
    // After clear() the machine starts as if new, with no previous state.
    machine->start();
    EXPECT_EQ(history.back(), "enter 0 from none");
}

TEST_F(EggTest, TheTimeSinceAnEntryKeepsItsMoment) {
    // Time passes first, so that the moment of entry is not zero. Two seconds after the entry the
    // scale is set to 2, and the result is 2 * 2 = 4: the scale counts for the whole time since
    // the entry.
    engine::Engine::step(10);
    machine->tryGoToState(EggStateID::Damage);
    engine::Engine::step(2);
    damage->setTimeScale(2);
    EXPECT_NEAR(damage->timeSinceLastEnter(), 4, 1e-4);
}

}  // namespace
}  // namespace TorqStage
