#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/curve.h"
#include "engine/motion.h"
#include "engine/resources.h"

namespace engine {

// The states of an animator, their tracks and the rules between them, as content/animators/ describes them.
class AnimatorFile final : public Object {
public:
    struct Track {
        enum Property { X, Y, Turn, Scale, Alpha, Active };
        std::string path;  // of an object below
        Property property;
        Curve curve;
    };
    struct State {
        std::string name, next;
        float length = 0;
        bool loop = false, holds = false;  // `holds`: it has no end of its own
        std::vector<Track> tracks;
        std::vector<std::pair<float, std::string>> events;
    };
    struct Rule {
        std::string from, to;  // "*" for any
        std::string parameter;
        char comparison = 0;  // 0 for a flag or trigger, else < > =
        bool negated = false;
        float number = 0;
    };
    std::string start;
    std::map<std::string, State, std::less<>> states;
    std::vector<Rule> rules;

    static Ref<AnimatorFile> parse(std::string_view json);
    const State* state(std::string_view name) const;  // or none
};

// Told on the animator's own object when a state comes to one of its events.
struct AnimationListener {
    virtual ~AnimationListener() = default;
    virtual void onAnimationEvent(const std::string& name) = 0;
};

// Plays named states that move the objects below. A state without a loop always ends by being left: for its `next`, or
// for the built-in state "rest", which holds the last pose.
class Animator final : public Component, private Moving {
public:
    class State {
    public:
        bool is(std::string_view name) const { return name_ == name; }
        const std::string& name() const { return name_; }
        bool operator==(const State&) const = default;

    private:
        friend class Animator;
        std::string name_ = "rest";
        int entry_ = 0;  // a state entered again is another one
    };

    void setController(Ref<AnimatorFile> controller);
    void play(std::string_view name);
    void set(const std::string& parameter, float value) { parameters_[parameter] = value; }
    void trigger(const std::string& name) { parameters_[name] = 1, triggers_[name] = true; }
    float speed() const { return speed_; }
    void setSpeed(float speed) { speed_ = speed; }
    const State& state() const { return state_; }

private:
    void onEnabled() override;
    void move(float delta) override;
    void enter(std::string_view name);
    bool applyRules();
    void apply(const AnimatorFile::State& state);

    struct Place {  // of an object at rest
        Vector3 position;
        Vector3 scale;
    };

    Ref<AnimatorFile> controller_;
    float speed_ = 1;
    State state_;
    float time_ = 0;
    std::map<std::string, float, std::less<>> parameters_;
    std::map<std::string, bool, std::less<>> triggers_;
    std::map<std::string, Place> places_;

    BOOST_DESCRIBE_CLASS(Animator, (Component), (), (), (controller_, speed_))
};

}  // namespace engine
