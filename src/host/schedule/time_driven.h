#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "core/callback.h"
#include "engine/scene.h"

namespace TorqStage {

using namespace TorqEngine;

enum class ComponentTimePriority { VeryEarly, Early, Normal, Late, VeryLate };
BOOST_DESCRIBE_ENUM(ComponentTimePriority, VeryEarly, Early, Normal, Late, VeryLate)

// Passes the engine's steps on to plain objects: the plain callbacks first, then the priorities from early to late.
class ComponentTimeDriven : public engine::Component {
public:
    void registerFixedTimeCallback(Procedure<> a) { fixedTime_.plain.push_back(std::move(a)); }
    void registerFrameTimeCallback(Procedure<> a) { frameTime_.plain.push_back(std::move(a)); }
    // Both return the callback that ends the registration.
    Procedure<> registerPrioritisedFixedTimeCallback(ComponentTimePriority priority, Procedure<> a);
    Procedure<> registerPrioritisedFrameTimeCallback(ComponentTimePriority priority, Procedure<> a);

    bool persistentTimer = false;  // its object stays when nobody is left

private:
    struct Callbacks {
        std::vector<Procedure<>> plain;
        std::array<std::vector<Procedure<>>, 5> prioritised;
        void run();
        bool empty() const;
    };
    void onFixedStep(float) override { fixedTime_.run(); }
    void onFrame(float) override { frameTime_.run(); }
    void onDestroyed() override { fixedTime_ = frameTime_ = {}; }
    Procedure<> add(Callbacks& callbacks, ComponentTimePriority priority, Procedure<> a);
    void checkShouldDestroy();

    Callbacks fixedTime_, frameTime_;
};

// The driver of the late kinds, stepped after ordinary components.
class ComponentLateTimeDriven final : public ComponentTimeDriven {
    int frameOrder() const override { return 100; }
};

// Owns the objects that drivers sit on, below one root that survives scene loads.
class ComponentTimeDrivenFactory : public Object {
public:
    static const Ref<ComponentTimeDrivenFactory>& instance();

    engine::Link<engine::SceneObject> addNewComponentTimerObject(const std::string& name);
    engine::Link<engine::SceneObject> getSharedComponentTimerObject(const std::string& name);
    void removeSharedComponentTimerObject(const std::string& name);

private:
    engine::Link<engine::SceneObject> root_;
    std::map<std::string, engine::Link<engine::SceneObject>> sharedComponentTimers_;
};

// A plain object that is stepped like a component. Made with `make`, since its subclass says which steps it wants.
class AbstractTimeDriven : public Object {
public:
    ~AbstractTimeDriven() override { AbstractTimeDriven::disposeTimer(); }
    void init();
    bool enabled() const { return timerObject_ && timerObject_->activeSelf(); }
    void setEnabled(bool enabled) { timerObject_->setActive(enabled); }
    void dispose();

protected:
    virtual bool needTimerObject() const { return needTimer() || needLateTimer(); }
    virtual bool enableFixedTime() const { return true; }
    virtual bool enableFrameTime() const { return false; }
    virtual bool enableLateFixedTime() const { return false; }
    virtual bool enableLateFrameTime() const { return false; }
    virtual void initTimerObject();
    virtual void registerTimerCallbacks();
    virtual void fixedTimeExecute(float /*deltaTime*/) {}
    virtual void frameExecute(float /*deltaTime*/) {}
    virtual void lateFixedTimeExecute(float /*deltaTime*/) {}
    virtual void lateFrameExecute(float /*deltaTime*/) {}
    virtual void disposeTimer();

    bool needTimer() const { return enableFixedTime() || enableFrameTime(); }
    bool needLateTimer() const { return enableLateFixedTime() || enableLateFrameTime(); }
    // A callback for one kind of step. Nothing happens while the game's time stands still, unless it is ignored.
    Procedure<> step(void (AbstractTimeDriven::*execute)(float));

    bool ignoreTimeScale = false;
    bool disposed = false;
    engine::Link<engine::SceneObject> timerObject_;
    engine::Link<ComponentTimeDriven> timer_, lateTimer_;
};

// One of many objects that share a driver and are stepped by priority.
class PrioritisedAbstractTimeDriven : public AbstractTimeDriven {
public:
    ~PrioritisedAbstractTimeDriven() override { PrioritisedAbstractTimeDriven::disposeTimer(); }

protected:
    virtual std::string priorityListId() const { return {}; }  // without one there is no driver
    virtual ComponentTimePriority priority() const { return ComponentTimePriority::Normal; }
    virtual ComponentTimePriority latePriority() const { return ComponentTimePriority::Normal; }
    virtual bool persistentTimer() const { return false; }
    bool needTimerObject() const override { return !priorityListId().empty() && AbstractTimeDriven::needTimerObject(); }
    void initTimerObject() override;
    void registerTimerCallbacks() override;
    void unregisterTimerCallbacks();
    void disposeTimer() override;

private:
    std::vector<Procedure<>> unregisterCallbacks_;
};

}  // namespace TorqStage
