/*
 * Records the engine's calls to a component in one string that all instances share, so the order
 * of calls across several objects can be compared as text. The fixture registers the component
 * type and empties the record and both filters. A test then makes objects through `make`, lets the
 * engine run and reads the record with `take`, which empties it for the next step.
 */
#pragma once

#include "engine/components.h"
#include "engine/input.h"
#include "tests/engine/running_engine.h"

// Writes down what the engine calls, under its object's name: "a.created a.enabled".
class Witness : public engine::Component {
public:
    static std::string take() { return std::exchange(heard, {}); }
    static inline std::string heard;
    static inline std::string throwsIn;                                   // the callback that fails
    static inline std::string only;                                       // notes these alone, when set
    static inline std::function<void(Witness&, const std::string&)> act;  // what the test does in it
    int order = 0;

protected:
    void note(const std::string& what) {
        // The filter looks for the callback's name inside `only`, so "created quit" lets both
        // through. It limits the record alone: `act` and `throwsIn` below still apply to what it
        // leaves out.
        if (only.empty() || only.find(what) != std::string::npos)
            heard += (heard.empty() ? "" : " ") + object().name() + "." + what;
        if (act) act(*this, what);
        // Thrown last, so the failing callback is already on record and `act` has run.
        if (throwsIn == what) throw engine::Error("failed in " + what);
    }
    void onCreated() override { note("created"); }
    void onEnabled() override { note("enabled"); }
    void onStarted() override { note("started"); }
    void onFixedStep(float) override { note("fixed"); }
    void onFrame(float) override { note("frame"); }
    void onGui() override { note("gui"); }
    // An object that is still active means the component alone was switched off; otherwise the
    // object itself went inactive.
    void onDisabled() override { note(object().active() ? "disabled" : "hidden"); }
    void onDestroyed() override { note("destroyed"); }
    void onFocus(bool focus) override { note(focus ? "focused" : "unfocused"); }
    void onPause(bool pause) override { note(pause ? "paused" : "resumed"); }
    void onQuit() override { note("quit"); }
    int frameOrder() const override { return order; }
    BOOST_DESCRIBE_CLASS(Witness, (engine::Component), (), (), (order))
};

class Witnessed : public RunningEngine {
protected:
    Witnessed() {
        engine::Components::add<Witness>();
        Witness::heard = Witness::throwsIn = Witness::only = {};
    }
    ~Witnessed() override { Witness::act = {}; }  // it knows the test's own variables
    static engine::Link<engine::SceneObject> make(const std::string& name,
                                                  const engine::Link<engine::SceneObject>& parent = {}) {
        const auto object = engine::Scene::create(name, parent);
        object->add<Witness>();
        return object;
    }
};
