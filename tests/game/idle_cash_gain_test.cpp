// What the player finds on coming back, after absences of all kinds.

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/engine.h"
#include "engine/web.h"
#include "game/features.h"
#include "game/menu/idle_cash_gain_ui_panel.h"
#include "online/outside_world.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/save_load_handler.h"

using namespace Kelmar;
using enum HoardkeepState;

namespace {

struct Absence {
    const char* name;
    DateTime left;         // UTC, in a place whose summer time begins on 2024-03-31 and ends on 2024-10-27, at 01:00
    TimeSpan away;         // really
    const char* duration;  // that the player reads; nothing for no offer at all
    double setBack = 0;    // hours, meanwhile
    bool online = true;
    enum { Paused, Closed, Killed } game = Paused;
};

class ComingBack : public testing::TestWithParam<Absence> {
protected:
    ComingBack() {
        setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
        tzset();
        Features::instance();
    }
    ~ComingBack() override {
        engine::Engine::reset();
        std::filesystem::remove_all(folder);
        unsetenv("TZ");
        tzset();
    }

    void open(DateTime clock) const {
        engine::Options options;
        options.headless = true;
        options.scene = "main";
        options.settings["tutorial"] = "off";
        options.data = folder;
        options.clock = clock;
        engine::Engine::start(options);
    }
    static bool reach(HoardkeepState state) {
        return engine::Engine::runUntil([state] { return DevStateMachine::instance()->currentState() == state; }, 5);
    }
    static UserProfileController& purse() { return *UserProfileController::instance(); }
    static BigInt balance() { return purse().currencyMap->at(CurrencyType::Soft0); }
    static void click(const std::string& button) {
        const auto& panel = *IdleCashGainUIPanel::instance()->map();
        panel.at(button + "." + BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
    }

    const std::string folder = testing::TempDir() + "coming-back-" + std::to_string(getpid());
};

}  // namespace

TEST_P(ComingBack, IsPaidForTheTimeThatHasPassed) {
    const Absence& absence = GetParam();
    open(absence.left);
    ASSERT_TRUE(reach(Battle));
    purse().unlockFloorWithSoftCurrency("1", 1);
    const auto worker = InventoryController::instance()->addCharacterItem("sproddle", CharacterType::Dragon);
    purse().setDragon("1", 1, worker.value()->itemID);
    const BigIntFloat rate = IdleCashController::instance()->getMultipliedWorldIdleCashRate("1");
    const BigInt before = balance();

    const TimeSpan shown = absence.away - TimeSpan::fromHours(absence.setBack);
    if (absence.game == Absence::Killed) {
        const auto saving = SaveLoadHandler::requestSaveGame(false);
        ASSERT_TRUE(engine::Engine::runUntil([&] { return saving->isCompleted(); }));
        engine::Engine::reset();
    } else if (absence.game == Absence::Closed) {
        engine::Engine::quit();
        engine::Engine::run();
    }
    if (absence.game != Absence::Paused) open(absence.left + shown);
    engine::Web::setReachable(absence.online);
    OutsideWorld::instance()->clockAhead = TimeSpan::fromHours(absence.setBack);
    if (absence.game == Absence::Paused) engine::Engine::away(shown);

    if (!absence.duration) {
        EXPECT_FALSE(reach(UI_IdleCashGain));
        EXPECT_TRUE(reach(Battle));
        EXPECT_EQ(balance(), before);
        return;
    }
    ASSERT_TRUE(reach(UI_IdleCashGain));
    EXPECT_EQ(IdleCashGainUIPanel::instance()->read<std::string>("state.duration"), absence.duration);
    click("collectButton");
    const auto seconds = static_cast<int>(absence.away.totalSeconds());
    EXPECT_GE(balance() - before, static_cast<BigInt>(rate * BigIntFloat(seconds)));
    EXPECT_LE(balance() - before, static_cast<BigInt>(rate * BigIntFloat(seconds + 2)));
    EXPECT_TRUE(reach(Battle));
}

INSTANTIATE_TEST_SUITE_P(
    Player, ComingBack,
    testing::Values(
        Absence{"AfterFourMinutes", DateTime::of(2024, 5, 1, 12), TimeSpan::fromMinutes(4), nullptr},
        Absence{"AfterFiveMinutes", DateTime::of(2024, 5, 1, 12), TimeSpan::fromMinutes(5), "5 min 0 s"},
        Absence{"AfterTwoHoursIntoSummerTime", DateTime::of(2024, 3, 31, 0), TimeSpan::fromHours(2), "2 h 0 min"},
        Absence{"AfterTwoHoursOutOfSummerTime", DateTime::of(2024, 10, 27, 0), TimeSpan::fromHours(2), "2 h 0 min"},
        Absence{"AfterFortyDays", DateTime::of(2024, 5, 1, 12), TimeSpan::fromDays(40), "40 d 0 h"},
        Absence{"WithTheClockSetBack", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), "2 h 0 min", 3},
        Absence{"WithTheClockSetBackOffline", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), nullptr, 3, false},
        Absence{"AtTheNextStart", DateTime::of(2024, 3, 30, 12), TimeSpan::fromDays(40), "40 d 0 h", 0, true,
                Absence::Closed},
        Absence{"AfterTheVeryFirstRunWasKilled", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), "2 h 0 min", 0,
                true, Absence::Killed},
        Absence{"AtTheNextStartWithTheClockSetBack", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2), "2 h 0 min",
                3, true, Absence::Closed},
        Absence{"AtTheNextStartWithTheClockSetBackOffline", DateTime::of(2024, 5, 1, 12), TimeSpan::fromHours(2),
                nullptr, 3, false, Absence::Closed}),
    [](const auto& info) { return info.param.name; });
