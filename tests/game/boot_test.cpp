// The whole game starts, and answers the device: the back key, rest, absences.

#include <gmock/gmock.h>

#include "core/json.h"
#include "engine/files.h"
#include "engine/graphic.h"
#include "engine/input.h"
#include "engine/preferences.h"
#include "engine/template_reader.h"
#include "game/boot/dev_main.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/shell/audio_controller.h"
#include "game/shell/sprite_atlas_manager.h"
#include "host/assets/asset_bundle_loader.h"
#include "online/ad_service.h"
#include "online/notifications.h"
#include "online/outside_world.h"
#include "online/server_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/auto_save_controller.h"
#include "rules/texts/localization.h"
#include "rules/texts/options_controller.h"
#include "tests/engine/running_engine.h"
#include "tests/game/whole_game.h"
#include "ui/ui_controller.h"

using namespace Kelmar;
using enum HoardkeepState;

namespace Kelmar::inline Hoardkeep {
// GoogleTest finds this by the namespace of its argument, so it has to stay in the enum's own.
// Failed comparisons then print state names.
void PrintTo(HoardkeepState state, std::ostream* out) { *out << toText(state); }
}  // namespace Kelmar::inline Hoardkeep

namespace {

// What the game asked of its services, in order.
std::string heard;
// Puts a space between entries but none in front, so a whole course of events compares with one
// string such as "ads-off ads-on".
void note(const std::string& what) { heard += (heard.empty() ? "" : " ") + what; }

struct Advertising : IAdService {
    void onApplicationPause(bool isPaused) override { note(isPaused ? "ads-off" : "ads-on"); }
};
struct Notifications : INotification {
    void sendNotification(const std::string& title, const std::string& text, TimeSpan delay) override {
        // A title or text that is empty or begins with ERROR is noted as "unreadable", which
        // matches no expected string, so a missing text fails the test.
        const bool readable =
            !title.empty() && !text.empty() && !title.starts_with("ERROR") && !text.starts_with("ERROR");
        // A delay of 7 days gives "remind-7"; one with no full day in it gives "remind-soon".
        note(!readable ? "unreadable" : delay.days() > 0 ? "remind-" + std::to_string(delay.days()) : "remind-soon");
    }
    void cancelAllNotification() override { note("forget"); }
};
struct Tower : ITowerService {
    void startAccumulateIdleCash() override { note("leave"); }
    void checkNewSession(TimeSpan away) override {
        // The cast drops fractions of a second, so the entry holds whole seconds.
        note("back-after-" + std::to_string(static_cast<int>(away.totalSeconds())));
    }
};
struct Popups : IPopups {
    void showLoading(const std::string&) override { note("connect"); }
    void hideLoading() override { note("connected"); }
};
// The fixture keeps a pointer to the installed object, so a test can flip tutorial while the game
// runs.
struct Shell : IShellService {
    bool tutorialActive() const override { return tutorial; }
    bool tutorial = false;
};

// Stands for a screen or step that the tests need.
struct Screen : TorqStage::GameFlowState<HoardkeepState> {
    explicit Screen(HoardkeepState state) : state(state) {}
    HoardkeepState gameState() const override { return state; }
    void onEnter(const Param&, HoardkeepState) override {}
    void onExit(HoardkeepState) override {}
    void physicalBackButton() override { note("back"); }
    HoardkeepState state;
};

// cleanUp() only leaves a note, which tells the tests that the back key reached this popup.
struct Popup : TorqStage::UI::PopupPanelElement {
    explicit Popup(bool blocks) : blocks(blocks) {}
    bool blockBackButton() const override { return blocks; }
    void cleanUp() override { note("clean-up"); }
    bool blocks;
};

HoardkeepState current() { return DevStateMachine::instance()->currentState(); }

// The game, started and left at the end of its boot, with screens that only answer the back key.
class Game : public RunningEngine {
protected:
    // heard is a global and outlives a test, so it is emptied here. The services are installed
    // before start(), so the game finds them from its first step.
    Game() {
        Features::instance();
        heard.clear();
        engine::Settings::set("tutorial", "off");
        Service<IAdService>::install(std::make_shared<Advertising>());
        Service<INotification>::install(std::make_shared<Notifications>());
        Service<ITowerService>::install(std::make_shared<Tower>());
        Service<IShellService>::install(shell);
    }
    // Builds the object that starts the game from JSON, here {"DevMain": {"serviceMode":
    // "Production"}}. The mode is pasted in as it is, so it must not contain quotes. The boot is
    // still under way when this returns.
    void start(const std::string& serviceMode = "Production") {
        const auto made = engine::TemplateReader("game").read(
            parseJson(R"({"DevMain": {"serviceMode": ")" + serviceMode + "\"}}"), "game");
        engine::Scene::instantiate(engine::Link<engine::SceneObject>(made));
    }
    void play(HoardkeepState screen, const std::string& serviceMode = "Production") {
        start(serviceMode);
        // Relies on the order of the enum: boot steps come before Battle, screens after it. For
        // UILoad the wait ends at UILoad; for UI_Invasion it ends at Battle, and the change of
        // screen follows below.
        ASSERT_TRUE(engine::Engine::runUntil([&] { return current() == std::min(screen, Battle); }));
        if (screen >= Battle)
            UserProfileController::instance()->gainWorldIdleCash("1", 100);  // that the player may find
        for (const HoardkeepState state : {UI_PowerSaving, UI_Invasion})
            DevStateMachine::instance()->registerState(std::make_shared<Screen>(state));
        DevStateMachine::instance()->goToStateIfNotCurrentState(screen);
        // Drops what the boot noted, so a test hears only what happens after play().
        heard.clear();
    }
    // Down and up go into separate steps, so the game sees the key held for one step before it is
    // released.
    static void press(engine::Key key) {
        engine::Input::push({.kind = engine::Input::Event::Kind::KeyDown, .key = key});
        steps(1);
        engine::Input::push({.kind = engine::Input::Event::Kind::KeyUp, .key = key});
        steps(1);
    }
    const std::shared_ptr<Shell> shell = std::make_shared<Shell>();
};

class Boot : public testing::TestWithParam<bool> {
protected:
    // Boot does not build on RunningEngine and starts the engine in the test itself, so it has to
    // reset it too, even after a failed assertion.
    ~Boot() override { engine::Engine::reset(); }
};

}  // namespace

TEST_P(Boot, GoesThroughAllItsSteps) {
    engine::Engine::start(WholeGame::options());
    // Stops as soon as DevMain exists, because loadBundle has to be set before the boot reaches
    // AssetBundleLoad.
    ASSERT_TRUE(engine::Engine::runUntil([] { return static_cast<bool>(DevMain::instance()); }));
    GameRun::instance()->loadBundle = GetParam();
    std::vector<HoardkeepState> steps;
    const auto following = DevStateMachine::instance()->onChangedStateFromTo().register_(
        [&](HoardkeepState, HoardkeepState to) { steps.push_back(to); });
    EXPECT_TRUE(engine::Engine::runUntil([] { return current() == Battle; }));
    // Both variants pass through the same ten changes. Battle stands there twice because the trip
    // to the idle earnings and back is over before runUntil sees Battle and stops.
    EXPECT_EQ(steps, (std::vector{InfoLoad, AssetBundleLoad, UILoad, AudioBankLoad, Initialization, TutorialCheck,
                                  BattleInitialization, Battle, UI_IdleCashGain, Battle}));
    EXPECT_EQ(TorqStage::AssetBundleLoader::instance()->initialized(), GetParam());
    EXPECT_TRUE(SpriteAtlasManager::instance()->getSprite("item_chest_RareChest"));
    // Warnings may occur during a boot, but nothing at level Error or above.
    for (const auto& line : engine::Log::lines()) EXPECT_LT(line.level, engine::Log::Level::Error) << line.text;
}

INSTANTIATE_TEST_SUITE_P(Game, Boot, testing::Bool(),
                         [](const auto& info) { return info.param ? "FromBundles" : "BuiltIn"; });

TEST_F(Game, TheBackKeyClosesThePopupOnTopOrLeavesTheScreen) {
    play(UI_Invasion);
    press(engine::Key::Escape);
    // std::exchange reads the notes and empties them, so the next check starts from nothing.
    EXPECT_EQ(std::exchange(heard, ""), "back");
    Popup below(false), above(true);
    below.showPanel();
    above.showPanel();
    press(engine::Key::Escape);
    EXPECT_EQ(heard, "");  // it wants an answer
    above.hidePanel();
    // With the blocking popup gone, the tutorial alone must hold the key back; the popup below
    // stays open.
    shell->tutorial = true;
    press(engine::Key::Escape);
    EXPECT_EQ(heard, "");
    shell->tutorial = false;
    press(engine::Key::Escape);
    EXPECT_EQ(std::exchange(heard, ""), "clean-up");
    // The popup's cleanUp() closes nothing itself, yet this press reaches the screen: the popup
    // was already taken out of line by the press before. One press never does both.
    press(engine::Key::Escape);
    EXPECT_EQ(heard, "back");
}

// The cases share one running game, so each sets its screen and threshold and resets the counter.
// steps(10, 60) is ten steps of a minute: a threshold of 10 is met at exactly 10 minutes, not at
// 9, and a threshold of 0 turns the saving off.
TEST_F(Game, SavesPowerWhenNobodyPlays) {
    struct Case {
        const char* what;
        HoardkeepState screen;
        int threshold, minutes;
        HoardkeepState after;
    };
    const Case cases[] = {{"in the tower", Battle, 10, 10, UI_PowerSaving},
                          {"on any screen", UI_Invasion, 5, 5, UI_PowerSaving},
                          {"not yet", Battle, 10, 9, Battle},
                          {"switched off", Battle, 0, 30, Battle},
                          {"the earnings wait", UI_IdleCashGain, 10, 30, UI_IdleCashGain}};
    play(Battle);
    DevMain& game = *DevMain::instance();
    for (const Case& each : cases) {
        DevStateMachine::instance()->goToState(each.screen);
        game.currentIdleThresholdInMinutes = each.threshold;
        game.resetIdleCounter();
        steps(each.minutes, 60);
        EXPECT_EQ(current(), each.after) << each.what;
    }
    DevStateMachine::instance()->goToState(Battle);
    game.currentIdleThresholdInMinutes = 10;
    game.resetIdleCounter();
    steps(9, 60);
    press(engine::Key::Space);  // somebody is there
    // Without the key press this would make 18 minutes and pass the threshold of 10; with it the
    // count is only about 9.
    steps(9, 60);
    EXPECT_EQ(current(), Battle);
    shell->tutorial = true;
    // The tutorial holds back the change but not the count: about 14 minutes have gathered, so a
    // single step is enough once it ends.
    steps(5, 60);
    EXPECT_EQ(current(), Battle);
    shell->tutorial = false;
    steps(1);
    EXPECT_EQ(current(), UI_PowerSaving);

    // The earnings stop the countdown, and it goes on where it stood.
    DevStateMachine::instance()->goToState(Battle);
    // No reset is needed here, as the count starts anew after power saving. 8 minutes, then 30
    // that do not count, then 1 make 9 and stay in Battle; one more makes 10.
    steps(8, 60);
    UserProfileController::instance()->gainWorldIdleCash("1", 100);
    DevStateMachine::instance()->goToState(UI_IdleCashGain);
    steps(30, 60);
    ASSERT_EQ(current(), UI_IdleCashGain);
    DevStateMachine::instance()->goToState(Battle);
    steps(1, 60);
    EXPECT_EQ(current(), Battle);
    steps(1, 60);
    EXPECT_EQ(current(), UI_PowerSaving);
}

namespace {

// One absence and what must come of it: heard is the exact list of notes, after the state on
// return. The defaults at the end let ordinary cases leave them out.
struct Absence {
    const char* name;
    HoardkeepState screen;
    int seconds;
    const char* heard;
    HoardkeepState after;
    const char* serviceMode = "Production";
    bool tutorial = false;
    const char* notifications = "True";
};
class Away : public Game, public testing::WithParamInterface<Absence> {};

}  // namespace

TEST_P(Away, IsSavedRemindedOfAndCounted) {
    const Absence& absence = GetParam();
    play(absence.screen, absence.serviceMode);
    // Installed after play(), so that only the return can show or hide the loading popup.
    Service<IPopups>::install(std::make_shared<Popups>());
    OptionsController::instance()->setPreference(OptionsController::OPTION_NOTIFICATION,
                                                 std::string(absence.notifications));
    shell->tutorial = absence.tutorial;
    // Answers at once with the local clock, and must be set before the synchronization that asks
    // it.
    ServerController::instance()->setTimeSource([] { return Future<>::success(WallClock::now()); });
    ServerController::instance()->synchronizeServerTime();
    // The planted failure serves as a probe: it is used up only if the game asks for its files. If
    // takeFailure() still finds it later, nobody looked.
    OutsideWorld::instance()->failNext(1, "GetFiles");
    engine::Engine::away(TimeSpan::fromSeconds(absence.seconds));
    EXPECT_EQ(heard, absence.heard);
    EXPECT_EQ(current(), absence.after);
    if (absence.screen < Battle) return;
    // Gives the request for the files time to go out before the probe is read.
    steps(20);
    const bool hasLooked = OutsideWorld::instance()->takeFailure("GetFiles") == 0;
    EXPECT_EQ(hasLooked, absence.seconds >= 300) << "others may have played meanwhile";
}

// The pair 299 and 300 marks the border: from 300 seconds on, the game connects and shows the
// earnings, even if the player left from another screen. In the tutorial neither happens, though
// the files are still looked for. Without reminders the old ones are cancelled all the same, and
// Development sends one early reminder in place of three.
INSTANTIATE_TEST_SUITE_P(
    Game, Away,
    testing::Values(Absence{"BeforeTheTower", UILoad, 600, "ads-off ads-on", UILoad},
                    Absence{"Shortly", Battle, 299,
                            "leave ads-off leave remind-1 remind-7 remind-28 ads-on forget back-after-299", Battle},
                    Absence{"ForFiveMinutes", UI_Invasion, 300,
                            "leave ads-off leave remind-1 remind-7 remind-28 ads-on forget connect connected "
                            "back-after-300",
                            UI_IdleCashGain},
                    Absence{"ForLong", Battle, 1200,
                            "leave ads-off leave remind-1 remind-7 remind-28 ads-on forget connect connected "
                            "back-after-1200",
                            UI_IdleCashGain},
                    Absence{"InTheTutorial", Battle, 1200,
                            "leave ads-off leave remind-1 remind-7 remind-28 ads-on forget", Battle, "Production",
                            true},
                    Absence{"WithoutReminders", Battle, 60, "leave ads-off leave ads-on forget back-after-60", Battle,
                            "Production", false, "False"},
                    Absence{"WhileTheGameIsMade", Battle, 60,
                            "leave ads-off leave remind-soon ads-on forget back-after-60", Battle, "Development"}),
    [](const auto& info) { return info.param.name; });

TEST_F(Game, TheMusicBeginsWithTheTowerAndGoesOnFromScreenToScreen) {
    play(UI_Invasion);
    // Entering Battle again must not start the music anew, so just one event has been played after
    // all these changes.
    for (const HoardkeepState state : {Battle, UI_Invasion, Battle}) DevStateMachine::instance()->goToState(state);
    EXPECT_THAT(engine::Audio::played(), testing::ElementsAre("event:/BGM/BGM1"));
    // There are three tracks and the first is already playing, so the next ones are 2 and 3, and
    // then 1 again.
    for (const int next : {2, 3, 1}) EXPECT_EQ(BGMController::instance()->goToNextBGM(), next);
    OptionsController::instance()->setPreference(OptionsController::OPTION_SOUND_VOLUME, 0.25f);
    EXPECT_EQ(engine::Audio::volume(AudioController::EFFECTBUS), 0.25f);
    EXPECT_EQ(engine::Audio::volume(AudioController::BGMBUS), 1);
}

TEST_F(Game, TextsTakeTheFontOfTheLanguageThatIsWantedLast) {
    play(Battle);
    const auto text = TorqStage::UI::UIController::instance()->uiRoot()->getInChildren<engine::Text>(true);
    const auto fontIn = [&](std::initializer_list<CustomSystemLanguage> languages) {
        // The languages follow each other without a step between them, so fonts wanted only in
        // passing must not replace the last one. Korean, Japanese, English has to end with "Main".
        for (const CustomSystemLanguage language : languages) LocalizationInfoManager::setLanguage(language, false);
        steps(3);
        return text->font()->name();
    };
    using enum CustomSystemLanguage;
    EXPECT_EQ(fontIn({Japanese}), "Main_ja");
    EXPECT_EQ(fontIn({English}), "Main");
    EXPECT_EQ(fontIn({Korean, Japanese, English}), "Main");
    EXPECT_EQ(fontIn({Japanese, Korean}), "Main_ko");
}

// Uses start() instead of play() to catch the game in mid-boot, right at the beginning and again
// at UILoad. Ten minutes would be long enough to connect and show earnings if the tower were open.
TEST_F(Game, OnlyAdvertisingHearsOfAPauseWhileTheGameStarts) {
    start();
    engine::Engine::away(TimeSpan::fromMinutes(10));
    EXPECT_EQ(std::exchange(heard, ""), "ads-off ads-on");
    ASSERT_TRUE(engine::Engine::runUntil([] { return current() == UILoad; }));
    engine::Engine::away(TimeSpan::fromMinutes(10));
    EXPECT_EQ(heard, "ads-off ads-on");
}

TEST_F(Game, IsSavedWhenThePlayerLeaves) {
    play(Battle);
    // A minute is far below the 300 seconds that bring a look at the files, and the save must be
    // there regardless.
    engine::Engine::away(TimeSpan::fromMinutes(1));
    EXPECT_TRUE(engine::Files::exists(engine::Paths::data() + "/data"));
}
