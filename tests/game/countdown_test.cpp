// Countdowns by the corrected clock.

#include "core/json.h"
#include "engine/graphic.h"
#include "engine/template_reader.h"
#include "game/features.h"
#include "game/shell/rich_text_binders.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

// One label on a canvas, bound to a timer of an hour. The label shows whole minutes, rounded down,
// so after a few steps it reads "59", and tests only need to let time pass and compare a short
// number.
class Countdown : public RunningEngine {
protected:
    // The binder's name is put into the template, so the same tests can run with another clock.
    // With the format "Custom" the label's own text, "M", is the pattern.
    explicit Countdown(const std::string& binder = "RichSynchronizedTimeTimerBinder") {
        Features::instance();
        const auto made = engine::TemplateReader("countdown")
                              .read(parseJson(R"({"rect": {}, "TorqScope": {}, "RichText": {"text": "M"}, ")" + binder +
                                              R"(": {"timerFormat": "Custom"}})"),
                                    "countdown");
        const auto canvas = engine::Scene::create("canvas");
        canvas->add<engine::Canvas>();
        label = engine::Scene::instantiate(engine::Link<engine::SceneObject>(made), canvas);
        label->get<TorqScope>()->setProperty(Ref<PropertySource>(timer.map()));
        timer.start(3600);
    }
    std::string shown() const { return label->get<engine::Text>()->text(); }

    CountdownTimer timer;
    engine::Link<engine::SceneObject> label;
};

// One way to be away for 20 minutes: whether the clock was ever synchronized before, and whether
// the label was hidden meanwhile. The expected number is the same for all: 60 - 20 minutes less a
// few steps is just under 40, shown as "39".
struct Absence {
    const char* when;
    bool synchronizedBefore, hidden;
    const char* minutesLeft;
};
struct DeviceCountdown : Countdown {
    DeviceCountdown() : Countdown("RichRealTimeTimerBinder") {}
};
class AbsenceOf20Minutes : public Countdown, public testing::WithParamInterface<Absence> {};

}  // namespace

TEST_P(AbsenceOf20Minutes, IsTakenOffWhenTheServerAnswersAgain) {
    if (GetParam().synchronizedBefore) SynchronizedTime::synchronize(WallClock::now());
    steps(2);
    if (GetParam().hidden) label->setActive(false);
    // The clock counts as not synchronized during the absence, so the label has to catch up when
    // the server's time arrives, not before.
    SynchronizedTime::setInitialized(false);
    engine::Engine::away(TimeSpan::fromMinutes(20));
    steps(2);
    SynchronizedTime::synchronize(WallClock::now());
    steps(2);
    // Changes nothing for a label that was visible. A hidden one has missed the synchronization
    // and must be right once it is shown.
    label->setActive(true);
    steps(2);
    EXPECT_EQ(shown(), GetParam().minutesLeft);
}

INSTANTIATE_TEST_SUITE_P(Countdown, AbsenceOf20Minutes,
                         testing::Values(Absence{"OnTheScreen", true, false, "39"}, Absence{"Hidden", true, true, "39"},
                                         Absence{"HiddenSinceTheStart", false, true, "39"},
                                         Absence{"OnTheScreenSinceTheStart", false, false, "39"}),
                         [](const auto& info) { return info.param.when; });

// A row of a list is made when its screen opens, long after its boost has begun.
TEST_F(Countdown, ThatIsFirstShownLateHasGoneOnFromItsStart) {
    SynchronizedTime::synchronize(WallClock::now());
    CountdownTimer early;
    // The half second covers the steps below: 10 minutes less 4 leave 6:00.5, which is still "6"
    // after two steps. The other halves in these tests serve the same end.
    early.start(600.5);
    engine::Engine::away(TimeSpan::fromMinutes(4));
    label->get<TorqScope>()->setProperty(Ref<PropertySource>(early.map()));
    steps(2);
    EXPECT_EQ(shown(), "6");
}

TEST_F(Countdown, ThatWasCorrectedOrPausedIsRightInALabelThatComesLater) {
    SynchronizedTime::synchronize(WallClock::now());
    const auto pass = [](double minutes) { engine::Engine::away(TimeSpan::fromMinutes(minutes)); };
    // Both ways arrive at 40.5 minutes before the last one passes, so the label reads "39". When
    // paused, 70.5 - 30 = 40.5 remain, the 15 minutes of the pause do not count, and start() goes
    // on from there instead of beginning anew.
    const std::pair<const char*, std::function<void(CountdownTimer&)>> changes[] = {
        {"corrected", [](CountdownTimer& late) { late.updateRemaining(40.5 * 60); }},
        {"paused",
         [&](CountdownTimer& late) {
             late.pause();
             pass(15);
             late.start();
         }},
    };
    for (const auto& [change, apply] : changes) {
        CountdownTimer late;
        late.start(70.5 * 60);
        pass(30);
        apply(late);
        pass(1);
        label->get<TorqScope>()->setProperty(Ref<PropertySource>(late.map()));
        steps(2);
        EXPECT_EQ(shown(), "39") << change;
    }
}

// The player sets the device's clock ahead, and the server sets it right.
TEST_F(Countdown, MovedClocksAndTheirCorrectionMoveNoLengthAndEveryDate) {
    SynchronizedTime::synchronize(WallClock::now());
    const TimeSpan tenMinutes = TimeSpan::fromMinutes(10);
    steps(2);
    // First 10 minutes ahead, then 20 back, with a correction by the server after each. A
    // countdown has a length and not an end date, so it stays at "59" throughout.
    for (const TimeSpan moved : {tenMinutes, -tenMinutes - tenMinutes}) {
        WallClock::move(moved);
        steps(2);
        EXPECT_EQ(shown(), "59");
        SynchronizedTime::synchronize(WallClock::now() + tenMinutes);
        steps(2);
        EXPECT_EQ(shown(), "59");
    }
    DateTimeTimer date;
    label->get<TorqScope>()->setProperty(Ref<PropertySource>(date.map()));
    // This timer runs to a date. Moving the device's clock leaves it at "30", but when the server
    // says it is ten minutes later, ten minutes less remain.
    date.start(SynchronizedTime::now() + TimeSpan::fromMinutes(30.5));
    WallClock::move(tenMinutes);
    steps(2);
    EXPECT_EQ(shown(), "30");
    SynchronizedTime::synchronize(SynchronizedTime::now() + tenMinutes);
    steps(2);
    EXPECT_EQ(shown(), "20");
    // Given a number instead of a date, the same timer counts that many seconds from now: 300.5
    // are 5 minutes and a little.
    date.start(300.5);
    steps(2);
    EXPECT_EQ(shown(), "5");
}

TEST(TimerPatterns, CountHoursThatHavePassed) {
    // Three H count all hours without starting again after a day, so 49.75 hours are 49:45:00, and
    // a single digit gets no leading zero.
    const TimerFormatter pattern("HHH:MM:SS");
    EXPECT_EQ(pattern.format(TimeSpan::fromSeconds(2 * 3600 + 34 * 60 + 5)), "2:34:05");
    EXPECT_EQ(pattern.format(TimeSpan::fromHours(49.75)), "49:45:00");
}

TEST_F(Countdown, ShowsTranslatedTimesAsTheyStand) {
    SynchronizedTime::synchronize(WallClock::now());
    // The result must not be read as a pattern again, or the M in "Min." and the letters in "HDMS"
    // would be replaced by numbers.
    timer.setTimerFormatter([](TimeSpan time) { return std::to_string(time.minutes()) + " Min. <sprite name=HDMS>"; });
    steps(2);
    EXPECT_EQ(shown(), "59 Min. <sprite name=HDMS>");
}

TEST_F(DeviceCountdown, NeedsNoServer) {
    // The warning is logged while the fixture's constructor makes the label, so it is there before
    // the first step.
    EXPECT_TRUE(engine::Log::contains("obsolete"));
    steps(2);
    engine::Engine::away(TimeSpan::fromMinutes(20));
    steps(2);
    EXPECT_EQ(shown(), "39");
}
