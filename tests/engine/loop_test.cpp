/*
 * Checks what one engine step does and in which order, and how the engine behaves around its loop:
 * clocks, routines, posted tasks, the data folder, the log and the window. Most cases call steps
 * with a chosen delta, so that time is exact, and read what a Witness or a string has gathered.
 * Those that need Engine::run steer it from Witness::act and end it with Engine::quit. A replaced
 * clock_gettime and the counter slept let a case pretend that the machine was asleep.
 */
#include <SDL.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <ctime>
#include <filesystem>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/graphic.h"
#include "engine/routine.h"
#include "engine/time.h"
#include "engine/window.h"
#include "tests/engine/witness.h"

using namespace engine;

namespace {

// Atomic because clock_gettime may be called from more than one thread.
std::atomic<long> slept;  // seconds, by the machine

// The routine keeps a reference and not a copy, so the string must live until the routine has
// ended or been stopped.
Routine countdown(std::string& heard) {
    heard += "3";
    co_yield Wait::frame();
    heard += "2";
    co_yield Wait::seconds(0.25f);
    heard += "1";
}

// It yields first, so the error comes in a later step and not while the routine is being started.
Routine failing() {
    co_yield Wait::frame();
    throw Error("the fuse is wet");
}

// Waiting on a routine also passes on its error: what fuse throws comes out of the co_yield, which
// is why that line stands inside the try.
Routine launch(std::string& heard) {
    const Routine count = countdown(heard);
    co_yield Wait::on(count);
    heard += "!";
    const Routine fuse = failing();
    try {
        co_yield Wait::on(fuse);
    } catch (const Error& error) {
        heard += error.message();
    }
}

}  // namespace

// Stands before the system's clock, which goes on while the machine sleeps.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
    // RTLD_NEXT finds the definition behind this one, the system's own. Calling clock_gettime by
    // name here would call itself without end.
    static const auto real = reinterpret_cast<int (*)(clockid_t, timespec*)>(dlsym(RTLD_NEXT, "clock_gettime"));
    const int outcome = real(clock, time);
    // Only this clock is moved, as on Linux CLOCK_BOOTTIME counts the time in suspend and
    // CLOCK_MONOTONIC does not.
    if (clock == CLOCK_BOOTTIME) time->tv_sec += slept;
    return outcome;
}

TEST_F(Witnessed, AFrameRunsItsPhasesInOrder) {
    const auto a = make("a");
    steps(1);
    Witness::take();
    Engine::post([] { Witness::heard += "task"; });
    const auto load = std::make_shared<Load<SceneObject>>();
    // Finishing waits for the arrivals phase of the next step, after the posted tasks and before
    // the fixed steps. The load is therefore not yet done below.
    Arrivals::add([load] { load->finishWith({}); });
    load->whenDone([] { Witness::heard += " load"; });
    EXPECT_FALSE(load->done());
    steps(1, 0.05f);
    EXPECT_EQ(Witness::take(), "task load a.fixed a.fixed a.frame a.gui");
}

TEST_F(Witnessed, FixedStepsFollowScaledTime) {
    make("a");
    Witness::only = "fixed";
    // What is left of a frame carries over: 0.01 gives no step, another 0.01 makes 0.02 and gives
    // one. Scaled, 0.5 * 0.08 = 0.04 gives two, and a scale of 0 gives none.
    const std::tuple<float, float, int> cases[] = {
        {1, 0.01f, 0}, {1, 0.01f, 1}, {1, 0.1f, 5}, {0.5f, 0.08f, 2}, {0, 1, 0}};  // scale, frame, steps
    steps(1, 0.02f);
    for (const auto& [scale, delta, count] : cases) {
        Witness::take();
        Time::setScale(scale);
        steps(1, delta);
        const std::string heard = Witness::take();
        EXPECT_EQ(std::count(heard.begin(), heard.end(), '.'), count) << scale << " " << delta;
    }
}

TEST_F(Witnessed, RoutinesWaitForFramesTimesAndEachOther) {
    const auto a = make("a");
    std::string heard;
    a->get<Witness>()->run(launch(heard));
    EXPECT_EQ(heard, "3");
    steps(1);
    EXPECT_EQ(heard, "32");
    // The wait of 0.25 seconds has seen only 0.2 by now; the third step of 0.1 ends it.
    steps(2);
    EXPECT_EQ(heard, "32");
    steps(4);
    EXPECT_EQ(heard, "321!the fuse is wet");
    heard.clear();
    a->get<Witness>()->run(countdown(heard));
    a->setActive(false);
    a->setActive(true);
    steps(9);
    EXPECT_EQ(heard, "3");  // it ended with the object's activity
}

TEST_F(Witnessed, TasksBehindOneThatFailsRunInTheNextFrame) {
    std::string heard;
    Engine::post([&] {
        heard += "a";
        Engine::post([&] { heard += "d"; });
    });
    Engine::post([] { throw Error("no"); });
    Engine::post([&] { heard += "c"; });
    // The error ends the tasks of this frame only. c keeps its place, and d, posted while a ran,
    // stands behind it.
    steps(1);
    EXPECT_EQ(heard, "a");
    steps(1);
    EXPECT_EQ(heard, "acd");
}

TEST_F(RunningEngine, TheClocksKeepTimeAfterDays) {
    // At 180,000 seconds neighbouring floats lie 1/64 apart, so sixty additions of 1/60 would each
    // round to 1/64 and give 0.9375 instead of 1.
    steps(60, 3000);  // two days, where a float would run wrong
    const double before = Time::now();
    for (int i = 0; i < 60; ++i) steps(1, 1.0f / 60);
    EXPECT_NEAR(Time::now() - before, 1, 1e-6);
}

TEST_F(RunningEngine, TwoGamesDontSaveOverEachOther) {
    Options options;
    options.headless = true;
    options.data = ownFolder();
    Files::makeFolder(options.data);
    // A flock belongs to the opened file and not to the process, so this second opening can play
    // the other game. Closing it gives the lock back.
    const int other = ::open((options.data + "/lock").c_str(), O_RDWR | O_CREAT, 0644);
    ASSERT_EQ(::flock(other, LOCK_EX | LOCK_NB), 0);
    EXPECT_THROW(Engine::start(options), Error);
    ::close(other);
    EXPECT_NO_THROW(Engine::start(options));
}

TEST_F(RunningEngine, ALogThatGoesOnForDaysKeepsItsEnd) {
    Options options;
    options.headless = true;
    options.data = ownFolder();
    Engine::start(options);
    testing::internal::CaptureStderr();
    // 100 lines of 100,000 letters make 10 million bytes. The two files together must hold less
    // than that, but not lose everything older at the change from one to the other.
    for (int i = 0; i < 100; ++i) Log::info(std::string(100'000, 'a'));
    testing::internal::GetCapturedStderr();
    const auto size = [&](const char* file) { return Files::read(options.data + file).size(); };
    EXPECT_GT(size("/log.txt") + size("/log.txt.before"), 4'000'000u);
    EXPECT_LT(size("/log.txt") + size("/log.txt.before"), 9'000'000u);
}

TEST_F(Witnessed, AMachineThatSleepsPausesTheGame) {
    startInAWindow();
    make("a");
    std::vector<TimeSpan> times;  // of the pause and of its end
    Witness::act = [&](Witness&, const std::string& what) {
        // The sleep is noticed only afterwards, yet the clock must show the time before it during
        // paused and the time after it during resumed.
        if (what == "paused" || what == "resumed") times.push_back(WallClock::passed());
        if (what == "frame" && slept == 0)
            slept = 3600;
        else if (what == "frame")
            Engine::quit();
    };
    Engine::run();
    EXPECT_THAT(Witness::take(), testing::HasSubstr("a.gui a.unfocused a.paused a.resumed a.focused"));
    EXPECT_NEAR((times.at(1) - times.at(0)).totalSeconds(), 3600, 1);
}

TEST_F(Witnessed, AWindowMayComeBackInAnotherSize) {
    startInAWindow();
    make("a");
    const auto canvas = Scene::create("canvas")->add<Canvas>();
    const auto happens = [](Uint8 what) {
        SDL_Event event{SDL_WINDOWEVENT};
        // SDL copies the event into its queue, so a local one will do.
        event.window.event = what;
        SDL_PushEvent(&event);
    };
    Witness::act = [&](Witness&, const std::string& what) {
        if (what == "frame") happens(SDL_WINDOWEVENT_MINIMIZED);
        if (what == "paused") {
            // The size changes while the game is paused, and the canvas must have followed by the
            // time of quit.
            Engine::resize({270, 480});
            happens(SDL_WINDOWEVENT_RESTORED);
        }
        if (what == "resumed") Engine::quit();
        if (what == "quit") EXPECT_EQ(canvas->object().localScale().x, 0.25f);
    };
    Engine::run();
}

TEST_F(RunningEngine, TheDesktopDecidesAboutTheWindowsShapeAndTheScreenBehindIt) {
    startInAWindow();
    SDL_SetWindowSize(SDL_GetWindowFromID(1), 900, 600);  // as tiling does
    SDL_Event event{SDL_WINDOWEVENT};
    event.window.event = SDL_WINDOWEVENT_RESIZED;
    SDL_PushEvent(&event);
    Device::current().keepAwake = true;
    steps(2);
    EXPECT_EQ(Window::size().x, 900);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());  // this window never gets the focus
}
