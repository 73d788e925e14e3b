// What the player finds on coming back, after absences of all kinds.

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/engine.h"
#include "engine/web.h"
#include "game/menu/idle_cash_gain_ui_panel.h"
#include "game/tutorial/tutorial_controller.h"
#include "online/ad_service.h"
#include "online/outside_world.h"
#include "online/server_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/save_load_handler.h"
#include "tests/game/whole_game.h"

using namespace Kelmar;
using enum HoardkeepState;

namespace {

// One row of the table below. The fields with defaults come last, so a case that changes the way
// the game ended has to spell out the clock and the connection before it.
struct Absence {
    const char* name;
    DateTime left;         // UTC, in a place whose summer time begins on 2024-03-31 and ends on 2024-10-27, at 01:00
    TimeSpan away;         // really
    const char* duration;  // that the player reads; nothing for no offer at all
    double setBack = 0;    // hours, meanwhile
    bool online = true;
    // Paused keeps the game in memory, Closed lets it quit in order, and Killed tears it down
    // right after a save.
    enum { Paused, Closed, Killed } game = Paused;
};

// A player with one dragon at work.
class Player : public testing::Test {
protected:
    // The engine goes first, since the folder is where the running game keeps its data.
    ~Player() override {
        engine::Engine::reset();
        std::filesystem::remove_all(folder);
    }

    // Each start uses the same folder, so a second call finds what the run before it has saved.
    // The clock is given from outside and need not agree with the time that has really passed.
    void open(DateTime clock) const {
        engine::Options options = WholeGame::options();
        options.data = folder;
        options.clock = clock;
        options.settings["tutorial"] = guided ? "on" : "off";
        engine::Engine::start(options);
    }
    // Brings a new player to the tower with one dragon on the first floor. An assertion that fails
    // in here leaves only this method, not the test that called it.
    void beginAt(DateTime clock) {
        open(clock);
        ASSERT_TRUE(reach(Battle));
        purse().unlockFloorWithSoftCurrency("1", 1);
        const auto worker = InventoryController::instance()->addCharacterItem("sproddle", CharacterType::Dragon);
        purse().setDragon("1", 1, worker.value()->itemID);
        // The rate is read last, when the dragon is already at work, because expectGain measures
        // every payment against it.
        rate = IdleCashController::instance()->getMultipliedWorldIdleCashRate("1");
    }
    // Quitting is requested before the loop runs, so that run comes back once the game has ended
    // in its own way.
    static void close() {
        engine::Engine::quit();
        engine::Engine::run();
    }
    // Waits until the save is complete and then drops the engine without quitting, so whatever the
    // game does on an orderly exit doesn't happen.
    static void saveAndKill() {
        const auto saving = SaveLoadHandler::requestSaveGame(false);
        ASSERT_TRUE(engine::Engine::runUntil([&] { return saving->isCompleted(); }));
        engine::Engine::reset();
    }
    // Gives up after a limit of 5 and returns false. A test that expects a state not to come
    // therefore waits for the whole limit.
    static bool reach(HoardkeepState state) {
        return engine::Engine::runUntil([state] { return DevStateMachine::instance()->currentState() == state; }, 5);
    }
    static UserProfileController& purse() { return *UserProfileController::instance(); }
    static BigInt balance() { return purse().currencyMap->at(CurrencyType::Soft0); }
    static void click(const std::string& button) {
        const auto& panel = *IdleCashGainUIPanel::instance()->map();
        panel.at(button + "." + BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
    }
    static std::string duration() { return IdleCashGainUIPanel::instance()->read<std::string>("state.duration"); }
    // The balance has to be read before the absence. For 7200 seconds the gain must lie between
    // the rate times 7200 and the rate times 7204, both cut down to whole coins, so an absence
    // paid twice falls far outside.
    void expectGain(const BigInt& before, double seconds) const {
        const auto worth = [this](double time) {
            return static_cast<BigInt>(rate * BigIntFloat(static_cast<int>(time)));
        };
        EXPECT_GE(balance() - before, worth(seconds));
        EXPECT_LE(balance() - before, worth(seconds + 4));
    }

    // The process number keeps test programs that run side by side out of each other's folders.
    const std::string folder = testing::TempDir() + "coming-back-" + std::to_string(getpid());
    BigIntFloat rate;
    bool guided = false;  // through the first steps, if some are left
};

class ComingBack : public Player, public testing::WithParamInterface<Absence> {
protected:
    ComingBack() {
        // An hour ahead of UTC, and two from the last Sunday of March to the last Sunday of
        // October. The changes come at 02:00 and 03:00 local time, which is 01:00 UTC for both.
        // The C library takes up the new value with tzset.
        setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
        tzset();
    }
    ~ComingBack() override {
        unsetenv("TZ");
        tzset();
    }
};

// Films begin and end when the test says so.
struct Films : IAdService {
    // Hands out the future of the promise held at the moment; the test resolves that promise and
    // puts a new one in its place for the next film.
    Ref<Future<bool>> showRewardedAd(const std::string&) override { return film.future(); }
    Promise<bool> film;
};

}  // namespace

// Lets the player leave, moves the device's clock and the real time apart if the case says so, and
// compares the offer with the real time. The balance is taken before leaving, so it also shows
// that nothing was paid without an offer.
TEST_P(ComingBack, IsPaidForTheTimeThatHasPassed) {
    const Absence& absence = GetParam();
    beginAt(absence.left);
    const BigInt before = balance();

    // What the device's own clock makes of the absence. Two hours away with the clock set back by
    // three gives minus one hour, so a player who left at 12:00 starts again at 11:00.
    const TimeSpan shown = absence.away - TimeSpan::fromHours(absence.setBack);
    if (absence.game == Absence::Killed) {
        saveAndKill();
    } else if (absence.game == Absence::Closed) {
        close();
    }
    if (absence.game != Absence::Paused) open(absence.left + shown);
    engine::Web::setReachable(absence.online);
    // The world outside is ahead by as much as the device was set back. In the example it has
    // 14:00 while the device shows 11:00.
    OutsideWorld::instance()->clockAhead = TimeSpan::fromHours(absence.setBack);
    if (absence.game == Absence::Paused) {
        // The clock is changed first and the time away is added to it afterwards, which ends at
        // the same reading as a new start would.
        WallClock::move(TimeSpan::fromHours(-absence.setBack));
        engine::Engine::away(absence.away);
    }

    // The first check has to let its limit run out before it can tell that no offer came. The
    // balance must then still be the old one.
    if (!absence.duration) {
        EXPECT_FALSE(reach(UI_IdleCashGain));
        EXPECT_TRUE(reach(Battle));
        EXPECT_EQ(balance(), before);
        return;
    }
    ASSERT_TRUE(reach(UI_IdleCashGain));
    EXPECT_EQ(duration(), absence.duration);
    click("collectButton");
    // Payment follows the real absence and not the one that the device shows.
    expectGain(before, absence.away.totalSeconds());
    EXPECT_TRUE(reach(Battle));
}

// Five minutes are the first absence worth an offer. In the two summer time cases the local clock
// moves on by three hours and by one, though two have passed. A paused game knows its absence even
// offline, but a closed one with its clock set back needs the server; without it there is no
// offer.
INSTANTIATE_TEST_SUITE_P(
    Player, ComingBack,
    testing::Values(
        Absence{"AfterFourMinutes", DateTime::of(2024, 5, 1, 12), TimeSpan::fromMinutes(4), nullptr},
        Absence{"AfterFiveMinutes", DateTime::of(2024, 5, 1, 12), TimeSpan::fromMinutes(5), "5 min 0 s"},
        Absence{"AfterTwoHoursIntoSummerTime", DateTime::of(2024, 3, 31, 0), TimeSpan::fromHours(2), "2 h 0 min"},
        Absence{"AfterTwoHoursOutOfSummerTime", DateTime::of(2024, 10, 27, 0), TimeSpan::fromHours(2), "2 h 0 min"},
        Absence{"AfterFortyDays", DateTime::of(2024, 5, 1, 12), TimeSpan::fromDays(40), "40 d 0 h"},
        Absence{"WithTheClockSetBack", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), "2 h 0 min", 3},
        Absence{"WithTheClockSetBackOffline", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), "2 h 0 min", 3,
                false},
        Absence{"AtTheNextStart", DateTime::of(2024, 3, 30, 12), TimeSpan::fromDays(40), "40 d 0 h", 0, true,
                Absence::Closed},
        Absence{"AfterTheVeryFirstRunWasKilled", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), "2 h 0 min", 0,
                true, Absence::Killed},
        Absence{"AtTheNextStartWithTheClockSetBack", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), "2 h 0 min",
                3, true, Absence::Closed},
        Absence{"AtTheNextStartWithTheClockSetBackOffline", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2),
                nullptr, 3, false, Absence::Closed}),
    [](const auto& info) { return info.param.name; });

TEST_F(Player, IsPaidOnceWhateverLeadsAwayFromTheWelcome) {
    beginAt(DateTime::of(2024, 5, 1, 12));
    const auto films = std::make_shared<Films>();
    Service<IAdService>::install(films);
    const auto collect = [] { click("collectButton"); };
    // Leaves the welcome by a change of state, without a button being pressed. The money must come
    // all the same.
    const auto calledAway = [] { IdleCashGainState::instance()->goToState(Battle); };
    const auto watch = [&](bool toItsEnd) {
        click("watchAdButton");
        const auto& collectable = IdleCashGainUIPanel::instance()->map()->at("collectButton.interactable");
        EXPECT_FALSE(collectable.get<bool>());  // or the film would be seen for nothing
        // A fresh promise is put in place before the old one is resolved, so the next film has its
        // own. The button must come back whether or not the film was seen to its end.
        std::exchange(films->film, {}).resolve(toItsEnd);
        EXPECT_TRUE(IdleCashGainUIPanel::instance()->map()->at("collectButton.interactable").get<bool>());
    };
    // The factor says how many times the two hours are paid: 14400 seconds' worth after a whole
    // film, 7200 after one that was left early.
    const std::tuple<const char*, double, Procedure<>> ways[] = {
        {"collected", 1, collect},
        {"called away", 1, calledAway},
        {"doubled", 2, [&] { watch(true), collect(); }},
        {"doubled, then called away", 2, [&] { watch(true), calledAway(); }},
        {"the film was left early", 1, [&] { watch(false), collect(); }},
    };
    // All ways are tried in one running game, so the balance is read anew each time, and something
    // left over from one round would show up in the next.
    for (const auto& [way, factor, go] : ways) {
        SCOPED_TRACE(way);
        const BigInt before = balance();
        engine::Engine::away(TimeSpan::fromHours(2));
        ASSERT_TRUE(reach(UI_IdleCashGain));
        go();
        ASSERT_TRUE(reach(Battle));
        expectGain(before, 7200 * factor);
    }
}

TEST_F(Player, IsNotPaidAgainForHoursOfPlayAfterACrash) {
    const DateTime start = DateTime::of(2024, 5, 1, 12);
    beginAt(start);
    WallClock::advance(TimeSpan::fromHours(5));
    saveAndKill();
    // Five hours were played and half an hour was spent away, so only the half hour may be
    // offered.
    open(start + TimeSpan::fromHours(5.5));
    ASSERT_TRUE(reach(UI_IdleCashGain));
    EXPECT_EQ(duration(), "30 min 0 s");

    // Nor for those that the welcome stayed open: behind it the tower goes on.
    const BigInt before = balance();
    WallClock::advance(TimeSpan::fromHours(5));
    saveAndKill();
    open(start + TimeSpan::fromHours(11));
    ASSERT_TRUE(reach(UI_IdleCashGain));
    click("collectButton");
    // The first half hour was never collected and is still owed after the second crash. Opened at
    // 5.5 hours, left at 10.5 and opened again at 11, the game owes another half hour, and
    // together that makes 3600 seconds.
    expectGain(before, 3600);
}

// The server takes its time, and the player looks at something else meanwhile, or gives up.
TEST_F(Player, IsPaidForAnAbsenceThatWasInterruptedBeforeTheWelcome) {
    const DateTime start = DateTime::of(2024, 5, 1, 12);
    for (const bool givesUp : {false, true}) {
        // The second round must not find the save of the first.
        std::filesystem::remove_all(folder);
        beginAt(start);
        std::vector<Promise<DateTime>> answers;
        // Every question about the time is kept and left unanswered, so the game can't settle the
        // first absence yet.
        ServerController::instance()->setTimeSource([&] { return answers.emplace_back().future(); });
        engine::Engine::away(TimeSpan::fromHours(8));
        // The condition is never met, so the game simply runs for the whole limit, waiting for its
        // answer, before it is interrupted a second time.
        engine::Engine::runUntil([] { return false; }, 3);
        engine::Engine::away(TimeSpan::fromSeconds(10));
        if (givesUp) {
            saveAndKill();
            // 8.01 hours are 8 hours and 36 seconds, which still reads as 8 h 0 min.
            open(start + TimeSpan::fromHours(8.01));
        } else {
            // The game may have asked more than once, so each open question gets its answer.
            for (const auto& answer : answers) answer.resolve(WallClock::now());
        }
        ASSERT_TRUE(reach(UI_IdleCashGain));
        EXPECT_EQ(duration(), "8 h 0 min");
        // The time source refers to the answers of this round, so the engine has to be gone before
        // they are.
        engine::Engine::reset();
    }
}

TEST_F(Player, IsPaidAfterTheFirstStepsForAllAbsencesInThem) {
    DateTime clock = DateTime::of(2024, 5, 1, 12);
    beginAt(clock);
    purse().updateTutorialProgress(TutorialID::T6_AttachTower);
    // From here on open starts the game with the tutorial on. The very first run had it off, to
    // reach the tower directly.
    guided = true;
    const auto comeBackAfter = [&](double hours) {
        // The clock is the test's own record of the time, and each new start is set by it.
        open(clock = clock + TimeSpan::fromHours(hours));
        ASSERT_TRUE(engine::Engine::runUntil([] { return TutorialController::isActive(); }, 5));
    };
    const auto playAnHour = [&] {
        ASSERT_TRUE(reach(Battle));
        WallClock::advance(TimeSpan::fromHours(1));
        clock = clock + TimeSpan::fromHours(1);
    };
    close();
    comeBackAfter(2);
    playAnHour();
    saveAndKill();
    comeBackAfter(3);
    saveAndKill();
    comeBackAfter(0);
    playAnHour();
    // The game stays in memory from here on and isn't opened again, so the record of the clock
    // needn't include this absence.
    engine::Engine::away(TimeSpan::fromHours(4));
    playAnHour();
    engine::Engine::away(TimeSpan::fromMinutes(4));  // not worth a welcome
    playAnHour();
    const BigInt before = balance();
    TutorialController::instance()->tutorialCleanUp();
    ASSERT_TRUE(reach(UI_IdleCashGain));
    click("collectButton");
    ASSERT_TRUE(reach(Battle));
    // Absences of 2, 3, 0 and 4 hours make 9. The hours of play don't count, nor do the four
    // minutes, whose 240 seconds would exceed the allowance of four.
    expectGain(before, 9 * 3600);
}
