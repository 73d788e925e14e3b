/*
 * Reads animation states and rules from JSON and plays them on a tree of scene objects. Each step
 * first tries the rules, then advances the clock, poses the targets from the state's curves, tells
 * listeners the events just passed, and finally loops or goes on to the next state. Every change
 * of state goes through `enter`, which counts entries, so that a step can notice when a listener
 * has played something in the middle of it.
 */
#include "engine/animator.h"

#include <algorithm>
#include <boost/json/object.hpp>
#include <charconv>
#include <cmath>
#include <set>

#include "core/json.h"
#include "core/process_wide.h"
#include "engine/graphic.h"
#include "engine/log.h"

namespace engine {
namespace {

constexpr std::string_view properties[] = {
    "x", "y", "turn", "scale", "alpha", "active"};  // as tracks call them, in the order of `Track::Property`
constexpr float unknownLength = 0.3f;  // whoever waits for a state that doesn't exist waits no longer

// Takes the condition apart. "speed > 0.5" gives the parameter "speed", the comparison '>' and the
// number 0.5, with the spaces around the sign dropped; "!grounded" gives "grounded", negated; any
// other text is the parameter's name itself.
AnimatorFile::Rule ruleOf(const boost::json::value& from) {
    std::vector<std::string> parts;
    readJson(parts, from, {});
    if (parts.size() != 3) throw FormatError("a rule is [from, to, condition]");
    AnimatorFile::Rule rule{parts[0], parts[1], parts[2]};
    if (const std::size_t at = parts[2].find_first_of("<>="); at != std::string::npos) {
        rule.comparison = parts[2][at];
        const std::string number = parts[2].substr(parts[2].find_first_not_of(" ", at + 1));
        std::from_chars(number.data(), number.data() + number.size(), rule.number);
        rule.parameter = parts[2].substr(0, parts[2].find_last_not_of(" ", at - 1) + 1);
    } else if (parts[2].starts_with('!')) {
        rule.negated = true;
        rule.parameter = parts[2].substr(1);
    }
    return rule;
}

}  // namespace

// Reads all states before it checks any name, because a state or rule may refer to a state that
// comes later. Unknown keys, unknown properties and names of missing states throw, so such
// mistakes surface on loading.
Ref<AnimatorFile> AnimatorFile::parse(std::string_view json) {
    auto file = std::make_shared<AnimatorFile>();
    const auto tree = parseJson(json);
    readJson(file->start, tree.at("start"), {});
    for (const auto& [name, from] : tree.at("states").as_object()) {
        State state;
        state.name = std::string_view(name);
        bool hasLength = false;
        for (const auto& [key, value] : from.as_object()) {
            if (key == "length") {
                readJson(state.length, value, {});
                hasLength = true;
            } else if (key == "next") {
                readJson(state.next, value, {});
            } else if (key == "loop") {
                readJson(state.loop, value, {});
            } else if (key == "events") {
                for (const auto& event : value.as_array()) {
                    state.events.emplace_back();
                    readJson(state.events.back().first, event.at(0), {});
                    readJson(state.events.back().second, event.at(1), {});
                }
            } else if (key == "tracks") {
                for (const auto& [target, curve] : value.as_object()) {
                    const std::string_view path(target);
                    const std::size_t point = path.rfind('.');
                    // The part after the last point is the property: "body.arm.x" moves x of
                    // "body.arm". Without a point, npos + 1 wraps to 0, so the whole text is the
                    // property and the path stays empty, which `apply` takes as the animator's own
                    // object. The index found is cast to the enumeration, so both orders must
                    // match.
                    const auto property = std::ranges::find(properties, path.substr(point + 1));
                    if (property == std::end(properties))
                        throw FormatError("a track cannot move \"" + std::string(path) + "\"");
                    state.tracks.push_back({std::string(path.substr(0, point == std::string_view::npos ? 0 : point)),
                                            static_cast<Track::Property>(property - properties), Curve::parse(curve)});
                }
            } else {
                throw FormatError("a state has no \"" + std::string(key) + "\"");
            }
        }
        // Without a length of its own, a state lasts as long as its longest curve. A given length
        // wins even if it is shorter.
        if (!hasLength)
            for (const Track& track : state.tracks) state.length = std::max(state.length, track.curve.length());
        // A state with no duration and no successor stays until a rule or a call of `play` ends
        // it; `move` would otherwise send it to "rest" at once.
        state.holds = state.length <= 0 && state.next.empty();
        file->states.emplace(state.name, std::move(state));
    }
    if (const auto* rules = tree.as_object().if_contains("rules"))
        for (const auto& rule : rules->as_array()) file->rules.push_back(ruleOf(rule));
    // "*" and "rest" have a meaning without being in the file, and an empty name stands for none
    // given.
    const auto known = [&](const std::string& name) {
        return name.empty() || name == "*" || name == "rest" || file->states.contains(name);
    };
    for (const auto& [name, state] : file->states)
        if (!known(state.next)) throw FormatError("there is no state \"" + state.next + "\"");
    for (const Rule& rule : file->rules)
        if (!known(rule.from) || !known(rule.to))
            throw FormatError("a rule names a state that doesn't exist: " + rule.from + ", " + rule.to);
    if (!known(file->start)) throw FormatError("there is no state \"" + file->start + "\"");
    return file;
}

const AnimatorFile::State* AnimatorFile::state(std::string_view name) const {
    const auto at = states.find(name);
    return at == states.end() ? nullptr : &at->second;
}

void Animator::setController(Ref<AnimatorFile> controller) {
    controller_ = std::move(controller);
    if (controller_) play(controller_->start);
}

void Animator::onEnabled() {
    // Starts only if nothing has been entered yet. Enabling again later goes on with the current
    // state, and a start already made by `setController` isn't repeated.
    if (state_.entry_ == 0 && controller_) enter(controller_->start);
    startMoving(*this);
}

void Animator::play(std::string_view name) {
    enter(name);
    startMoving(*this);
}

void Animator::enter(std::string_view name) {
    const AnimatorFile::State* state = controller_ ? controller_->state(name) : nullptr;
    if (!state && name != "rest") {
        static ProcessWide<std::set<std::string>> reported;
        // insert tells whether the pair of object and state name is new, so a state requested
        // again and again is reported once.
        if (reported->insert(object().name() + "/" + std::string(name)).second)
            Log::warning("There is no animation state \"" + std::string(name) + "\"", this);
    }
    // A missing state is taken over by name too; `move` then lets it run for `unknownLength` and
    // goes to "rest", so whoever waits for its end isn't stuck.
    state_.name_ = name;
    // Counts even when the same state is entered again, which the name alone wouldn't show.
    ++state_.entry_;
    time_ = 0;
    // Poses the targets for time 0 right away, rather than leaving the old pose until the next
    // step.
    if (state) apply(*state);
}

// Enters the target of the first rule that holds, in the order of the file, and reports whether
// there was one. At most one rule is used per call.
bool Animator::applyRules() {
    if (!controller_) return false;
    for (const auto& rule : controller_->rules) {
        // Rules that lead to the current state are skipped; a "*" rule whose condition stays true
        // would otherwise restart its target at every step.
        if ((rule.from != "*" && rule.from != state_.name_) || rule.to == state_.name_) continue;
        const auto at = parameters_.find(rule.parameter);
        // A parameter that was not set counts as 0, so "!grounded" holds until something sets it.
        const float value = at == parameters_.end() ? 0 : at->second;
        const bool holds = rule.comparison == '<'   ? value < rule.number
                           : rule.comparison == '>' ? value > rule.number
                           : rule.comparison == '=' ? value == rule.number
                                                    : (value != 0) != rule.negated;
        if (!holds) continue;
        // A trigger serves one change only and falls back to 0; other parameters keep their value
        // and may go on to satisfy further rules.
        if (triggers_.erase(rule.parameter) > 0) parameters_[rule.parameter] = 0;  // used up
        enter(rule.to);
        return true;
    }
    return false;
}

void Animator::move(float delta) {
    // After a rule, the new state already stands at time 0, so its clock starts with the next
    // step.
    if (applyRules() || state_.is("rest")) return;
    const AnimatorFile::State* state = controller_ ? controller_->state(state_.name()) : nullptr;
    const float before = time_;
    time_ += delta * speed_;
    if (!state) {
        if (time_ >= unknownLength) enter("rest");
        return;
    }
    const int entry = state_.entry_;
    // Comes before the events, so that listeners find the objects in the pose of the new time.
    apply(*state);
    // Tells the events of a stretch of time. False when a listener has played something else.
    const auto tell = [&](float from, float to) {
        for (const auto& [when, name] : state->events) {
            // The start of the stretch counts and its end doesn't. An event exactly at the end is
            // told by the next stretch, so adjoining steps don't tell it twice.
            if (when < from || when >= to) continue;
            // Loops over a copy, as a listener may add or remove components.
            for (const auto& component : std::vector(object().components()))
                if (auto listener = dynamic_cast<AnimationListener*>(component.get()))
                    guarded(component.get(), [&, &name = name] { listener->onAnimationEvent(name); });
            // Checked after all listeners have heard the event. The remaining events belong to a
            // state that has been left, and the caller must not touch the new state's clock.
            if (state_.entry_ != entry) return false;
        }
        return true;
    };
    if (!tell(before, time_) || state->holds || time_ < state->length) return;
    if (!state->loop) return enter(state->next.empty() ? "rest" : state->next);
    // With a length of 1, a step from 0.9 to 1.1 has told its events up to 1.1, goes back to 0.1
    // and then tells those from 0 to 0.1. The check for 0 matters, since fmod by 0 gives NaN.
    time_ = state->length > 0 ? std::fmod(time_, state->length) : 0;
    tell(0, time_);
}

void Animator::apply(const AnimatorFile::State& state) {
    for (const auto& track : state.tracks) {
        const Link<SceneObject> target =
            track.path.empty() || track.path == "." ? Link<SceneObject>(&object()) : object().find(track.path);
        if (!target) continue;
        const auto [at, isNew] = places_.try_emplace(track.path);
        // Remembers where the target stood when its path was first animated. Positions are offsets
        // from there and scales are factors of it: at 100 with a value of 5, each call gives 105
        // instead of adding up.
        if (isNew) at->second = {target->localPosition(), target->localScale()};
        const float value = track.curve.at(time_);
        if (track.property == AnimatorFile::Track::X) {
            // Changes one axis and keeps the others as they are now, so that tracks for x and y on
            // the same target work together.
            target->setLocalPosition(
                {at->second.position.x + value, target->localPosition().y, target->localPosition().z});
        } else if (track.property == AnimatorFile::Track::Y) {
            target->setLocalPosition(
                {target->localPosition().x, at->second.position.y + value, target->localPosition().z});
        } else if (track.property == AnimatorFile::Track::Turn) {
            target->setLocalAngles({0, 0, value});
        } else if (track.property == AnimatorFile::Track::Scale) {
            target->setLocalScale(at->second.scale * value);
        } else if (track.property == AnimatorFile::Track::Active) {
            target->setActive(value > 0.5f);
        } else if (const auto group = target->get<CanvasGroup>()) {
            group->setAlpha(value);
        } else if (const auto graphic = target->get<Graphic>()) {
            Colour colour = graphic->colour();
            colour.a = value;
            graphic->setColour(colour);
        }
        // Goes by index and asks for the size anew each time, because `onAnimated` may change the
        // list.
        for (std::size_t i = 0; i < target->components().size(); ++i) {
            const auto component = target->components()[i];
            if (component->created_) component->onAnimated();
        }
    }
}

}  // namespace engine
