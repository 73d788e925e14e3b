/*
 * Feeds random input into the running game through script verbs, and adds verbs that open panels,
 * kill the process and log its memory. A verb hands the script a function that is called again
 * until it returns true and keeps its progress in captured variables. The verbs taps and home
 * share one hand, so its queue and its counts of touched objects carry over between them. The hand
 * picks a gesture, queues its events and releases one per call, which gives the game a frame to
 * react to each.
 */
#include "tests/monkey/hand.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <ctime>
#include <deque>
#include <fstream>
#include <map>
#include <set>

#include "core/process_wide.h"
#include "core/random.h"
#include "engine/camera.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/script.h"
#include "engine/time.h"
#include "engine/widgets.h"
#include "engine/window.h"
#include "game/features.h"
#include "rules/flow/dev_state_machine.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Input;
using engine::SceneObject;
using engine::Time;
using Kind = Input::Event::Kind;

constexpr double patience = 180;    // seconds that a way home may take
constexpr double longestFrame = 3;  // seconds of work

template <class T>
bool handles(const SceneObject& object) {
    return std::ranges::any_of(object.components(), [](const auto& component) {
        return component->enabled() && dynamic_cast<const T*>(component.get());
    });
}

class Hand {
public:
    // Once a frame.
    void play() {
        // Comes first because the paths below return early, and a frame left out would be added to
        // the next measurement.
        watchTheTime();
        if (!events_.empty()) {
            Input::push(events_.front());
            return events_.pop_front();
        }
        if (Time::unscaled() < next_) return;
        // Counted from the choice, not from the last event: a long press can outlast the pause,
        // and the next gesture then follows at once.
        next_ = Time::unscaled() + random_.between(0.02f, 0.7f);
        // Of 100 draws 8 tap twice, 72 tap once, 8 drag, 4 turn the wheel, 5 go back and 3 type.
        const auto choice = random_.below(100);
        if (choice < 80) return tap(choice < 8 ? 2 : 1);
        if (choice < 88) return drag();
        if (choice < 92) return add({Kind::Wheel, {0, random_.between(-5.0f, 5.0f)}}, "turns the wheel");
        if (choice < 97) return goBack();
        static constexpr const char* texts[] = {"Anna",   "",     "0", "-99999999999999999999", "<sprite name=x>",
                                                "龍龍龍", "\"'\\"};
        events_.push_back({Kind::Typed, {}, 0, engine::Key::None, texts[random_.below(std::size(texts))]});
        add({Kind::KeyDown, {}, 0, engine::Key::Return}, "types");
        events_.push_back({Kind::KeyUp, {}, 0, engine::Key::Return});
    }

    void goBack() {
        add({Kind::KeyDown, {}, 0, engine::Key::Escape}, "goes back");
        events_.push_back({Kind::KeyUp, {}, 0, engine::Key::Escape});
    }

private:
    struct Target {
        std::string name;
        Vector2 place;
    };

    // Logs when the event is queued, with the state of that moment. The other events of a gesture
    // go straight into the queue, so a gesture leaves one line.
    void add(Input::Event event, const std::string& what) {
        engine::Log::info("The hand " + what + " in " + toText(DevStateMachine::instance()->currentState()));
        events_.push_back(std::move(event));
    }

    // Mostly one tap, sometimes two as fast as they come, now and then a long press.
    void tap(int times) {
        const auto target = choose<engine::PressHandler>().value_or(anywhere());
        add({Kind::Move, target.place}, (times > 1 ? "taps twice on " : "taps on ") + target.name);
        const bool stays = random_.below(20) == 0;
        for (int i = 0; i < times; ++i) {
            events_.push_back({Kind::Down, target.place});
            // Sixty moves on the spot hold the finger down for sixty frames; a count of 0 inserts
            // nothing.
            events_.insert(events_.end(), stays ? 60 : 0, {Kind::Move, target.place});
            events_.push_back({Kind::Up, target.place});
        }
    }

    // Now and then with a second finger, which goes the other way.
    void drag() {
        const auto target = choose<engine::DragHandler>();
        if (!target) return;
        const Vector2 way{random_.between(-0.5f, 0.5f) * engine::Window::size().x,
                          random_.between(-0.8f, 0.8f) * engine::Window::size().y};
        std::vector<Vector2> ways{way};
        if (random_.below(4) == 0) ways.push_back(way * -1);
        add({Kind::Move, target->place}, "drags " + target->name);
        // Two fingers take turns, one event a frame: with the first move, a drag lasts 1 + 10 = 11
        // frames with one finger and 1 + 20 = 21 with two.
        const auto all = [&](Kind kind, float part) {
            for (int finger = 0; const Vector2& each : ways)
                events_.push_back({kind, target->place + each * part, finger++});
        };
        all(Kind::Down, 0);
        for (int i = 1; i <= 8; ++i) all(Kind::Move, static_cast<float>(i) / 8);
        all(Kind::Up, 1);
    }

    Target anywhere() {
        const Vector2 window = engine::Window::size();
        return {"no target", {window.x * random_.fraction(), window.y * random_.fraction()}};
    }

    // Of everything that a finger reaches, something that it has touched least.
    template <class Handler>
    std::optional<Target> choose() {
        std::vector<std::pair<int, const SceneObject*>> found;
        const auto look = [&](const auto& self, const SceneObject& object) -> void {
            if (!object.active()) return;
            // Counts go by path: objects with the same path share one, taps and drags add to the
            // same one, and a new path starts at 0.
            if (handles<Handler>(object)) found.emplace_back(touched_[object.path()], &object);
            for (const auto& child : object.children()) self(self, *child);
        };
        for (const auto& object : engine::Scene::top()) look(look, *object);
        // The stable sort compares the counts alone and so keeps the shuffled order among equals;
        // without the shuffle the first in the scene would win each tie.
        random_.shuffle(found);
        std::ranges::stable_sort(found, {}, &std::pair<int, const SceneObject*>::first);
        for (const auto& [times, object] : found) {
            const auto place = reach(*object);
            if (!place) continue;
            // Counted once a point was reachable, so a covered object keeps its place at the front
            // for later.
            ++touched_[object->path()];
            return Target{object->path(), *place};
        }
        return {};
    }

    std::optional<Vector2> reach(const SceneObject& object) {
        Vector2 place;
        if (const auto* rect = object.rect()) {
            const auto corners = rect->corners();
            const Vector2 size = corners[2] - corners[0];
            place = corners[0] + Vector2{size.x * random_.between(0.1f, 0.9f), size.y * random_.between(0.1f, 0.9f)};
        } else if (const auto cameras = engine::Camera::all(); !cameras.empty()) {
            place = Vector2(cameras.back()->toScreen(object.position()));
        }
        const Vector2 window = engine::Window::size();
        if (!Area{0, 0, window.x, window.y}.contains(place)) return {};
        // The hit may be a child, such as the label of a button, so its parents are tried too. If
        // the object is not among them, something else takes the touch there.
        for (auto hit = engine::EventSystem::hit(place); hit; hit = hit->parent())
            if (hit.get() == &object) return place;
        return {};
    }

    // Work, not waiting: others may need the processor too.
    void watchTheTime() {
        const std::clock_t now = std::clock();
        // clock() counts the processor time of the whole process. exchange() stores the new
        // reading and gives back that of the previous call; the first call has none, so its result
        // is ignored below.
        const double worked = static_cast<double>(now - std::exchange(lastFrame_, now)) / CLOCKS_PER_SEC;
        if (frames_++ > 0 && worked > longestFrame) engine::Log::error(fmt::format("A frame took {:.1f} s", worked));
    }

    Random random_{"Hand"};
    std::deque<Input::Event> events_;  // one a frame
    double next_ = 0;
    // The script ends the program, nobody else.
    std::map<std::string, int> touched_{{"UIRoot/confirmation_exit_popup_panel/frame/yesButton", 1 << 30}};
    std::clock_t lastFrame_ = 0;
    int frames_ = 0;
};

Hand& hand() {
    static ProcessWide<Hand> current;
    return *current;
}

bool isHome() {
    return DevStateMachine::instance()->currentState() == HoardkeepState::Battle &&
           TorqStage::UI::UIController::instance()->popupUIStack.empty();
}

// The end is fixed when the verb starts. The hand plays before the clock is checked, so even "taps
// 0" plays one frame, and events left in the queue wait for the next verb that uses the hand.
engine::Script::Waiting taps(std::string_view seconds) {
    return [end = Time::unscaled() + std::stod(std::string(seconds))] {
        hand().play();
        return Time::unscaled() >= end;
    };
}

engine::Script::Waiting home(std::string_view) {
    return [start = Time::unscaled(), back = Time::unscaled()]() mutable {
        if (isHome()) return true;
        if (Time::unscaled() > start + patience)
            throw Error("no way leads home from " + toText(DevStateMachine::instance()->currentState()));
        // The first press comes almost at once, later ones two seconds apart, with random play in
        // between.
        if (Time::unscaled() > back) {
            hand().goBack();
            back = Time::unscaled() + 2;
        }
        hand().play();
        return false;
    };
}

// Opens each panel that is closed for a moment.
engine::Script::Waiting tour(std::string_view) {
    return [next = std::size_t(0), open = static_cast<TorqStage::UI::UIPanelElement*>(nullptr), end = 0.0]() mutable {
        if (Time::unscaled() < end) return false;
        // Hides the last panel before looking for the next, also when none is left. exchange()
        // clears the pointer, so a panel is hidden once.
        if (open) std::exchange(open, nullptr)->hidePanel();
        const auto& panels = Features::instance()->allPanels();
        while (next < panels.size() && panels[next].model().enabled()) ++next;
        if (next == panels.size()) return true;
        open = &panels[next++].model();
        open->showPanel();
        end = Time::unscaled() + 0.3;
        return false;
    };
}

}  // namespace

void addHandVerbs() {
    engine::Script::add("taps", taps);
    engine::Script::add("home", home);
    engine::Script::add("tour", tour);
    engine::Script::add("kill", [](std::string_view) -> engine::Script::Waiting {
        engine::Log::info("Killed");
        // SIGKILL cannot be caught, so no destructor or exit handler runs; the return below just
        // satisfies the type.
        std::raise(SIGKILL);
        return {};
    });
    engine::Script::add("memory", [](std::string_view) -> engine::Script::Waiting {
        std::ifstream statistics("/proc/self/statm");
        long whole = 0, inUse = 0, files = 0;  // pages of the program and its content can be read again at any time
        statistics >> whole >> inUse >> files;
        // With 5000 pages in use, 1000 of them from files, and 4096 bytes a page, 4000 * 4096 >>
        // 10 = 16000 kB. If the file cannot be opened, the counts stay 0 and so does the result.
        engine::Log::info(fmt::format("Memory: {} kB", (inUse - files) * sysconf(_SC_PAGESIZE) >> 10));
        return [] { return true; };
    });
}

}  // namespace Kelmar::inline Hoardkeep
