/*
 * Runs a text file of commands that play the program as a user would and check what it shows.
 * Script::open queues the lines. Script::step takes them in order: a verb parses its arguments and
 * returns a Waiting, which is polled once a step until it gives true, and then the next line
 * starts within the same step. Commands that need an object go through whenFound or whenInReach,
 * which retry for a limited time. An exception ends the script: it is logged with its line, and
 * the engine quits with 1.
 */
#include "engine/script.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <deque>
#include <map>

#include "core/process_wide.h"
#include "engine/camera.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/graphic.h"
#include "engine/gui.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "engine/web.h"
#include "engine/widgets.h"
#include "engine/window.h"

namespace engine {
namespace {

using Kind = Input::Event::Kind;
// Seconds of unscaled time that a command may wait for its object or button before the script
// fails.
constexpr double patience = 10;

// The script being run. `waiting` is the command in progress and empty between two; `line` and
// `text` are kept for the message if it fails.
struct State {
    std::string file;
    std::deque<std::pair<int, std::string>> lines;
    Script::Waiting waiting;
    int line = 0;
    std::string text;
};
ProcessWide<State> state;

std::map<std::string, Script::Verb, std::less<>>& verbs() {
    // Made on first use and never freed, so verbs can be added during static initialisation and
    // looked up until the very end.
    static auto* all = new std::map<std::string, Script::Verb, std::less<>>;
    return *all;
}

std::vector<std::string> words(std::string_view text) {
    std::vector<std::string> all;
    while (true) {
        // A search without result becomes the length, which leaves the text empty. Runs of blanks
        // count as one: "a  b " gives "a" and "b".
        text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
        if (text.empty()) return all;
        const std::size_t end = std::min(text.find(' '), text.size());
        all.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
    }
}

float numberIn(const std::string& text) {
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) throw ArgumentError("\"" + text + "\" is no number");
    return number;
}

Vector2 middleOf(const SceneObject& object) {
    if (const Rect* rect = object.rect()) {
        const auto corners = rect->corners();
        return (corners[0] + corners[2]) / 2;
    }
    const auto cameras = Camera::all();
    return cameras.empty() ? Vector2{} : Vector2(cameras.back()->toScreen(object.position()));
}

// Waits until the object is there and nothing hinders, then calls `use` with it.
Script::Waiting whenFound(std::string name, std::function<Script::Waiting(SceneObject&)> use,
                          std::function<std::string(SceneObject&)> hindrance = {}) {
    return [name, use, hindrance, start = Time::unscaled(), next = Script::Waiting()]() mutable {
        // Once `use` has been called, its result takes over and the object is not looked for
        // again. That result is first polled in the same call that found the object.
        if (next) return next();
        // An ambiguous name makes Script::find throw, which ends the script without waiting. A
        // name that fits nothing, or a hindrance, is looked at again on each poll until patience
        // runs out.
        const auto object = Script::find(name);
        const std::string fault = !object     ? "there is no visible object \"" + name + "\""
                                  : hindrance ? hindrance(*object)
                                              : "";
        if (fault.empty()) {
            next = use(*object);
            return next();
        }
        if (Time::unscaled() - start > patience) throw Error(fault);
        return false;
    };
}

// The same, once a finger on its middle reaches it, something on it or the button that it belongs to.
Script::Waiting whenInReach(std::string name, std::function<Script::Waiting(SceneObject&)> use) {
    const auto hindrance = [](SceneObject& object) -> std::string {
        const Vector2 middle = middleOf(object), window = Window::size();
        const bool inside = Area{0, 0, window.x, window.y}.contains(middle);
        const auto hit = inside ? EventSystem::hit(middle) : Link<SceneObject>();
        // A hit on a part of the object counts as a hit on it, so this walks up from what was hit.
        for (auto each = hit; each; each = each->parent())
            if (each == &object) return {};
        if (!hit) return "it is out of reach";
        const auto taker = EventSystem::takerOf(&object);  // nobody for a mere mark, which lets fingers through
        // A label in a button passes when the button's face is hit instead, as both lead to the
        // same taker.
        return !taker || taker == EventSystem::takerOf(hit) ? "" : hit->path() + " lies over it";
    };
    return whenFound(std::move(name), std::move(use), hindrance);
}

// One input event a frame.
Script::Waiting gesture(std::vector<Input::Event> events) {
    return [events, next = std::size_t{0}]() mutable {
        // The end is told one poll after the last event, so a tap of three events ends on the
        // fourth poll and the program has a frame to take in the last.
        if (next >= events.size()) return true;
        Input::push(events[next++]);
        return false;
    };
}

Script::Waiting pause(double seconds) {
    // The time runs from this call, not from the first poll. The small allowance keeps a rounding
    // error from costing another frame.
    return [end = Time::unscaled() + seconds] { return Time::unscaled() >= end - 1e-6; };
}

Script::Waiting at(std::function<void()> once) {
    // Done in the same poll, so a row of such commands runs within one step.
    return [once] { return once(), true; };
}

void dumpInto(std::string& out, const SceneObject& object, int depth) {
    if (!object.active()) return;
    out += std::string(static_cast<std::size_t>(depth) * 2, ' ') + object.name();
    if (const auto text = object.get<Text>(); text && !text->text().empty()) out += " \"" + text->text() + "\"";
    if (const auto toggle = object.get<Toggle>()) out += toggle->on() ? " [x]" : " [ ]";
    if (const auto slider = object.get<Slider>()) out += fmt::format(" value={}", slider->value());
    if (const auto field = object.get<InputField>()) out += fmt::format(" text={}", field->text());
    if (const auto selectable = object.get<Selectable>(); selectable && !selectable->usable()) out += " off";
    out += '\n';
    for (const auto& child : object.children()) dumpInto(out, *child, depth + 1);
}

void addBuiltIn() {
    // emplace leaves a verb of that name alone if there is one, unlike Script::add, which replaces
    // it.
    const auto add = [](const char* verb, Script::Verb meaning) { verbs().emplace(verb, std::move(meaning)); };
    add("click", [](std::string_view arguments) {
        // The finger stays on a thing that is still moving.
        return whenInReach(std::string(arguments), [](SceneObject& object) -> Script::Waiting {
            return [at = Link<SceneObject>(&object), middle = Vector2(), step = 0]() mutable {
                constexpr Kind steps[] = {Kind::Move, Kind::Down, Kind::Up};
                if (step == std::size(steps)) return true;
                // Measured anew for each event. Should the object be gone after the press, the
                // last place serves, and the finger is still lifted.
                if (at) middle = middleOf(*at);
                Input::push({steps[step++], middle});
                return false;
            };
        });
    });
    // twice P S: a second tap at the same place S seconds after the first, whatever lies there by then.
    add("twice", [](std::string_view arguments) {
        const auto parts = words(arguments);
        return whenInReach(parts.at(0), [seconds = numberIn(parts.at(1))](SceneObject& object) -> Script::Waiting {
            const Vector2 middle = middleOf(object);
            const Script::Waiting tap = gesture({{Kind::Move, middle}, {Kind::Down, middle}, {Kind::Up, middle}});
            // Copies of one gesture, each with its own counter, so the second tap starts again
            // from the first event.
            return [first = tap, rest = Script::Waiting(), second = tap, seconds]() mutable {
                // The pause is made only when the first tap is over, since it counts from its
                // making. After that `first` is not polled any more.
                if (!rest && first()) rest = pause(seconds);
                return rest && rest() && second();
            };
        });
    });
    add("hold", [](std::string_view arguments) {
        const auto parts = words(arguments);
        return whenInReach(parts.at(0), [seconds = numberIn(parts.at(1))](SceneObject& object) -> Script::Waiting {
            const Vector2 middle = middleOf(object);
            // Pressed in the very poll that finds the object in reach. The release comes at the
            // same place even if the object moves meanwhile.
            Input::push({Kind::Down, middle});
            return [middle, wait = pause(seconds), up = false]() mutable {
                if (up) return true;
                if (wait()) {
                    Input::push({Kind::Up, middle});
                    up = true;
                }
                return false;
            };
        });
    });
    add("drag", [](std::string_view arguments) {
        const auto parts = words(arguments);
        const Vector2 by{numberIn(parts.at(1)), numberIn(parts.at(2))};
        return whenInReach(parts.at(0), [by](SceneObject& object) {
            const Vector2 from = middleOf(object);
            // Distances are scaled to the window: at a factor of 2, 100 become 200 pixels, in ten
            // moves of 20. The last move is already at the place of the release.
            const float factor = Canvas::factor();
            std::vector<Input::Event> events{{Kind::Down, from}};
            for (int i = 1; i <= 10; ++i)
                events.push_back({Kind::Move, from + by * (factor * static_cast<float>(i) / 10)});
            events.push_back({Kind::Up, from + by * factor});
            return gesture(std::move(events));
        });
    });
    add("type", [](std::string_view text) { return gesture({{Kind::Typed, {}, 0, Key::None, std::string(text)}}); });
    add("key", [](std::string_view name) {
        const Key key = name == "back"    ? Key::Escape
                        : name == "enter" ? Key::Return
                        : name == "erase" ? Key::Backspace
                                          : Key::None;
        if (key == Key::None) throw ArgumentError("there is no key \"" + std::string(name) + "\"");
        return gesture({{Kind::KeyDown, {}, 0, key}, {Kind::KeyUp, {}, 0, key}});
    });
    add("gui", [](std::string_view label) -> Script::Waiting {
        return [label = std::string(label), start = Time::unscaled(), pressed = false]() mutable {
            if (pressed) return true;
            // These buttons are known by their label and not as objects, so they need a wait of
            // their own. `pressed` puts the end one poll after the press.
            if (Gui::shown(label)) {
                Gui::press(label);
                pressed = true;
            } else if (Time::unscaled() - start > patience) {
                throw Error("there is no button \"" + label + "\"");
            }
            return false;
        };
    });
    add("wait", [](std::string_view seconds) { return pause(numberIn(std::string(seconds))); });
    add("until",
        [](std::string_view name) { return whenFound(std::string(name), [](SceneObject&) { return at([] {}); }); });
    add("away", [](std::string_view seconds) {
        return at([time = numberIn(std::string(seconds))] { Engine::away(TimeSpan::fromSeconds(time)); });
    });
    add("clock", [](std::string_view seconds) {
        return at([time = numberIn(std::string(seconds))] { WallClock::move(TimeSpan::fromSeconds(time)); });
    });
    add("window", [](std::string_view size) {
        return at([size = Options::parseSize(std::string(size))] { Engine::resize(size); });
    });
    // Everything but "off" switches it on, an empty argument too.
    add("network", [](std::string_view state) { return at([on = state != "off"] { Web::setReachable(on); }); });
    add("expect", [](std::string_view arguments) {
        // A name that holds blanks stands in quotes.
        const bool quoted = arguments.starts_with('"');
        if (quoted) arguments.remove_prefix(1);
        // In `"my row" Hello you` the closing quote is at 6 once the first is gone, and the wanted
        // text starts at 8, past quote and blank. It keeps its inner blanks and is empty if
        // nothing follows.
        const std::size_t end = std::min(arguments.find(quoted ? '"' : ' '), arguments.size());
        const std::string wanted(arguments.substr(std::min(end + (quoted ? 2 : 1), arguments.size())));
        return whenFound(std::string(arguments.substr(0, end)), [wanted](SceneObject& object) {
            // Compared once, as soon as the object is there; a text that comes later needs a
            // `wait` before. The reference holds because this runs in the very call that found the
            // object.
            return at([&object, wanted] {
                const std::string shown = Script::textOf(object);
                if (shown != wanted) throw Error(object.path() + " shows \"" + shown + "\"");
            });
        });
    });
    add("expect-log", [](std::string_view text) {
        return at([text = std::string(text)] {
            if (!Log::contains(text)) throw Error("no line of the log holds \"" + text + "\"");
        });
    });
    add("dump", [](std::string_view name) -> Script::Waiting {
        if (name.empty()) return at([] { std::fputs(Script::dump().c_str(), stdout); });
        return whenFound(std::string(name), [](SceneObject& object) {
            return at([&object] { std::fputs(Script::dump(&object).c_str(), stdout); });
        });
    });
    add("shot", [](std::string_view file) { return at([file = std::string(file)] { Window::shoot(file); }); });
    add("quit", [](std::string_view) { return at([] { Engine::quit(); }); });
}

}  // namespace

void Script::add(const std::string& verb, Verb meaning) { verbs().insert_or_assign(verb, std::move(meaning)); }

Link<SceneObject> Script::find(std::string_view name) {
    const std::vector<std::shared_ptr<SceneObject>>* within = &Scene::top();
    while (true) {
        // "row[2]/button": first the row, then the button below it.
        const std::size_t open = name.find('['), close = name.find(']', open);
        const bool counted = close != std::string_view::npos;
        // The slash in front makes whole names match: "/row" fits "/list/row" but not "/arrow". A
        // part of a path such as "list/row" works as well.
        const std::string wanted = "/" + std::string(name.substr(0, counted ? open : name.size()));
        std::vector<SceneObject*> found;
        const auto look = [&](const auto& self, const std::vector<std::shared_ptr<SceneObject>>& objects,
                              const std::string& above) -> void {
            for (const auto& object : objects) {
                if (!object->active()) continue;
                const std::string path = above + "/" + object->name();
                if (path.ends_with(wanted)) found.push_back(object.get());
                self(self, object->children(), path);
            }
        };
        look(look, *within, "");
        // Several matches are an error unless a number picks one, counted from 0 in depth-first
        // order.
        if (!counted && found.size() > 1)
            throw Error("\"" + wanted.substr(1) + "\" fits " + std::to_string(found.size()) + " objects");
        const auto index =
            counted ? static_cast<std::size_t>(numberIn(std::string(name.substr(open + 1, close - open - 1)))) : 0;
        // A row that is not there yet is no error, so that whenFound can wait for it.
        if (index >= found.size()) return {};
        // Drops "]" and the slash after it: of "row[2]/button" remains "button", sought among the
        // children of that row.
        name.remove_prefix(counted ? std::min(close + 2, name.size()) : name.size());
        if (name.empty()) return found[index];
        within = &found[index]->children();
    }
}

std::string Script::textOf(const SceneObject& object) {
    // A field answers with its own text, before any text object below it. Failing both, a picture
    // answers with the name of its sprite.
    if (const auto field = object.get<InputField>()) return field->text();
    if (const auto text = object.getInChildren<Text>()) return text->text();
    const auto picture = object.get<SpriteRenderer>();
    return picture && picture->sprite() ? picture->sprite()->name : "";
}

std::string Script::dump(const Link<SceneObject>& from) {
    std::string out;
    if (from)
        dumpInto(out, *from, 0);
    else
        for (const auto& object : Scene::top()) dumpInto(out, *object, 0);
    return out;
}

void Script::open(const std::string& file) {
    if (verbs().find("click") == verbs().end()) addBuiltIn();
    *state = {};
    state->file = file;
    const std::string text = Files::read(file);
    int number = 0;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        std::string line = text.substr(start, end - start);
        start = end + 1;
        // Empty lines and remarks count too, so the number is the one in the file.
        ++number;
        while (!line.empty() && (line.back() == ' ' || line.back() == '\r')) line.pop_back();
        // Blanks in front are not cut: "#" and the verb must stand at the very start of a line.
        if (!line.empty() && line[0] != '#') state->lines.emplace_back(number, line);
    }
}

void Script::step() {
    try {
        while (true) {
            if (state->waiting) {
                if (!state->waiting()) return;
                state->waiting = {};
            }
            if (state->lines.empty()) {
                const Options& options = Engine::options();
                if (!state->file.empty() && options.headless && options.frames < 0)
                    Engine::quit();  // nothing else would end it
                return;
            }
            std::tie(state->line, state->text) = state->lines.front();
            state->lines.pop_front();
            const std::size_t space = std::min(state->text.find(' '), state->text.size());
            const auto verb = verbs().find(std::string_view(state->text).substr(0, space));
            if (verb == verbs().end()) throw ArgumentError("there is no such verb");
            // The arguments are a view into state->text, which stays until the next line is taken.
            // An empty result counts as done.
            state->waiting =
                verb->second(std::string_view(state->text).substr(std::min(space + 1, state->text.size())));
        }
    } catch (const std::exception&) {
        Log::error(fmt::format("{}:{}: {}: {}", state->file, state->line, state->text, Exception::current().message()));
        state->lines.clear();
        state->waiting = {};
        Engine::quit(1);
    }
}

}  // namespace engine
