#include "engine/engine.h"

#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <thread>

#include "core/executor.h"
#include "core/process_wide.h"
#include "core/random.h"
#include "engine/audio.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/graphic.h"
#include "engine/gui.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/motion.h"
#include "engine/preferences.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/script.h"
#include "engine/time.h"
#include "engine/web.h"
#include "engine/window.h"

namespace engine {
namespace {

using SteadyClock = std::chrono::steady_clock;

// In seconds, sleep included. The game's clock may be moved, and so may the system's.
double uptime() {
    timespec since{};
    clock_gettime(CLOCK_BOOTTIME, &since);
    return static_cast<double>(since.tv_sec) + static_cast<double>(since.tv_nsec) / 1e9;
}

// From the moment the system started the process: much may happen before its first line runs.
long millisecondsSinceLaunch() {
    std::ifstream file("/proc/self/stat");
    std::string field;
    std::getline(file, field, ')');  // the name may hold blanks
    for (int i = 0; i < 20; ++i) file >> field;
    return static_cast<long>(uptime() * 1000) - std::atol(field.c_str()) * 1000 / sysconf(_SC_CLK_TCK);
}

constexpr double sleepGap = 5;  // between two frames: the machine slept

Executor& tasks() {
    static auto* made = new Executor;
    return *made;
}

struct State {
    Options options;
    int lock = -1;
    std::string temporaryData;
    bool playing = false, second = false, quitting = false, paused = false, focused = true;
    bool seen = false;  // something has been drawn in the window
    int exitCode = 0;

    ~State() {
        if (lock >= 0) ::close(lock);
        std::error_code ignored;
        if (!temporaryData.empty()) std::filesystem::remove_all(temporaryData, ignored);
    }
};
ProcessWide<State> state;
std::atomic<int> backgrounds = 0;

// Two games over one folder would save over each other. The system takes the lock back however the program ends.
bool lockData() {
    state->lock = ::open((Paths::data() + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (state->lock < 0 || ::flock(state->lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return true;
    ::close(std::exchange(state->lock, -1));
    return false;
}

const std::string& makeTemporaryData() {
    std::string pattern = std::filesystem::temp_directory_path().string() + "/hoardkeep-XXXXXX";
    if (!mkdtemp(pattern.data()))
        throw FileError("Cannot make the folder", pattern, std::error_code(errno, std::generic_category()));
    return state->temporaryData = pattern;
}

std::string programFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path().string(); }

std::string playersFolder() {
    const char* base = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    return (base && *base ? std::string(base) : std::string(home ? home : ".") + "/.local/share") + "/hoardkeep";
}

void setPaused(bool pause) {
    if (state->paused == pause) return;
    state->paused = pause;
    Loop::pause(pause);
    if (!pause) return;
    guarded(nullptr, [] { Preferences::save(); });
    malloc_trim(0);  // nobody waits now: free memory among what is in use goes back to the machine
}

void setFocused(bool focus) {
    if (state->focused == focus) return;
    state->focused = focus;
    Loop::focus(focus);
}

}  // namespace

Background::Background() { ++backgrounds; }
Background::~Background() { --backgrounds; }

void Engine::start(const Options& options) {
    mallopt(M_ARENA_MAX, 1);  // other threads work now and then: heaps of their own would mostly lie empty
    if (!state->options.data.empty()) reset();  // also after a start that has failed
    Options& current = state->options = options;
    if (current.content.empty()) current.content = programFolder() + "/content";
    if (current.data.empty()) current.data = current.headless ? makeTemporaryData() : playersFolder();
    Paths::set(current.content, current.data);
    Files::makeFolder(current.data);
    state->second = !lockData();
    if (state->second && current.headless) throw Error("Hoardkeep is running already.");
    if (state->second) current.data = makeTemporaryData();
    Log::open(current.data + "/log.txt");
    Settings::load();
    for (const auto& [key, value] : current.settings) Settings::set(key, value);
    Preferences::load();
    Paths::set(current.content, current.data);  // a second game writes elsewhere from now on
    Random::seed(current.seed       ? *current.seed
                 : current.headless ? 1
                                    : static_cast<std::uint64_t>(WallClock::now().ticks));
    if (current.headless)
        WallClock::set(current.clock.value_or(WallClock::now()));
    else if (current.clock)
        WallClock::advance(*current.clock - WallClock::now());
    Device::identify(current.headless, current.language);
    registerEngineClasses();
    Window::open(current.window, current.headless);
    Device::fitScreen(Window::size());
    Audio::open(current.headless);
    Web::setReachable(!current.offline);
    Resources::open(Paths::streaming() + "/AssetBundles/main");
    SpriteAtlas::bind(Resources::load<SpriteAtlas>("Atlas/basic"));
    state->playing = true;
    if (!current.script.empty()) Script::open(current.script);
    if (current.scene.empty()) return;
    const Ref<Operation> scene = Scene::load(current.scene, false);
    scene->whenDone([scene] {
        if (!scene->error()) return;
        quit(1);
        scene->error().rethrow();
    });
}

bool Engine::isPlaying() { return state->playing; }
bool Engine::isSecond() { return state->second; }
const Options& Engine::options() { return state->options; }

void Engine::quit(int code) {
    state->quitting = true;
    state->exitCode = std::max(state->exitCode, code);
}

void Engine::fitWindow() {
    Device::fitScreen(Window::size());
    Canvas::fitAll();
}

void Engine::resize(Vector2 window) {
    Window::resize(window);
    if (state->options.headless) fitWindow();  // a real window tells when it has changed
}

void Engine::post(Procedure<> task) { tasks().submit(std::move(task)); }

void Engine::step(float delta) {
    if (state->options.headless && (backgrounds > 0 || Web::busy())) {
        const auto start = SteadyClock::now();
        const auto waited = [&] { return SteadyClock::now() - start; };
        while (backgrounds > 0 && waited() < std::chrono::seconds(10))
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        while (Web::busy() && !Web::wait(1) && waited() < std::chrono::milliseconds(20)) {
        }
    }
    if (state->options.headless) WallClock::advance(TimeSpan::fromSeconds(delta));
    frame(delta);
}

void Engine::followWindow() {
    for (const Window::Change change : Window::poll()) {
        switch (change) {
            case Window::Change::Focused:
            case Window::Change::Restored:
                setPaused(false);
                setFocused(true);
                break;
            case Window::Change::Unfocused:
                setFocused(false);
                break;
            case Window::Change::Minimised:
                setFocused(false);
                setPaused(true);
                break;
            case Window::Change::Resized:
                fitWindow();
                break;
            case Window::Change::Closed:
                quit();
                break;
        }
    }
}

void Engine::frame(float delta) {
    Time::beginFrame(delta);
    // Events
    if (!state->options.headless) followWindow();
    Script::step();
    Input::beginFrame();
    // Arrivals
    guarded(nullptr, [] { tasks().run(); });
    Web::receive();
    Arrivals::run(state->options.headless);
    // Steps
    Loop::fixedSteps();
    Loop::frameSteps();
    Routines::step();
    Motion::step(Time::delta());
    // Picture
    Loop::startWaiting();
    Layout::run();
    Gui::begin();
    Loop::guiSteps();
    if (!state->options.headless) {
        Window::show();
        if (!state->seen && (state->seen = !Canvas::all().empty()))
            Log::info("The first picture came after " + std::to_string(millisecondsSinceLaunch()) + " ms");
    }
    // Remains
    Loop::remains();
    Audio::update();
    Preferences::writeChanges();
    if (Time::frame() % 600 == 0) Files::writeUnwritten();  // every 10 s
}

bool Engine::runUntil(const std::function<bool()>& done, float seconds) {
    const double end = Time::unscaled() + seconds;
    while (!done()) {
        if (Time::unscaled() >= end) return false;
        step(state->options.frameLength);
    }
    return true;
}

int Engine::run() {
    double last = uptime();
    while (!state->quitting && (state->options.frames < 0 || Time::frame() < state->options.frames)) {
        if (state->options.headless) {
            step(state->options.frameLength);
            continue;
        }
        // A minimised window gets no frames, only its events.
        while (state->paused && !state->quitting) {
            Audio::rest();
            followWindow();
            Web::wait(0);  // or replies would come too late
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            last = uptime() - state->options.frameLength;
        }
        if (!Arrivals::waiting())  // nobody wants to wait longer for what is being loaded
            std::this_thread::sleep_for(
                std::chrono::duration<double>(last + (state->focused ? 0.0166 : 0.0333) - uptime()));
        double delta = uptime() - last;
        last += delta;
        if (delta > sleepGap) {
            // It fell asleep after the last frame: whoever plays has been away since.
            const TimeSpan asleep = TimeSpan::fromSeconds(delta);
            WallClock::advance(-asleep);
            away(asleep);
            delta = state->options.frameLength;
        }
        frame(static_cast<float>(delta));
    }
    const int code = state->exitCode;
    end();
    return code;
}

void Engine::away(TimeSpan time) {
    setFocused(false);
    setPaused(true);
    WallClock::advance(time);
    setPaused(false);
    setFocused(true);
}

void Engine::end() {
    if (!state->playing) return;
    setFocused(false);
    setPaused(true);
    state->playing = false;
    Loop::quit();
    reset();
}

void Engine::reset() {
    state->playing = false;
    Scene::destroyAll(true);
    Loop::remains();
    tasks().clear();
    resetProcess();
    Time::reset();
    WallClock::followSystem();
    Log::reset();
}

}  // namespace engine
