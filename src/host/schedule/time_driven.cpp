#include "host/schedule/time_driven.h"

#include <algorithm>

#include "core/process_wide.h"
#include "core/type_name.h"
#include "engine/time.h"

namespace TorqStage {

void ComponentTimeDriven::Callbacks::run() {
    // By index against the live length: callbacks come and go while they run.
    const auto all = [](std::vector<Procedure<>>& list) {
        for (std::size_t i = 0; i < list.size(); ++i)
            if (const auto call = list[i]) call();
    };
    all(plain);
    for (auto& list : prioritised) all(list);
}

bool ComponentTimeDriven::Callbacks::empty() const {
    return plain.empty() &&
           std::all_of(prioritised.begin(), prioritised.end(), [](const auto& list) { return list.empty(); });
}

Procedure<> ComponentTimeDriven::registerPrioritisedFixedTimeCallback(ComponentTimePriority priority, Procedure<> a) {
    return add(fixedTime_, priority, std::move(a));
}

Procedure<> ComponentTimeDriven::registerPrioritisedFrameTimeCallback(ComponentTimePriority priority, Procedure<> a) {
    return add(frameTime_, priority, std::move(a));
}

Procedure<> ComponentTimeDriven::add(Callbacks& callbacks, ComponentTimePriority priority, Procedure<> a) {
    auto& list = callbacks.prioritised[static_cast<std::size_t>(priority)];
    list.push_back(a);
    return [self = engine::Link<ComponentTimeDriven>(this), &list, a] {
        if (!self) return;
        if (const auto at = std::find(list.begin(), list.end(), a); at != list.end()) list.erase(at);
        self->checkShouldDestroy();
    };
}

void ComponentTimeDriven::checkShouldDestroy() {
    // The late driver sits on the same object.
    for (const auto& driver : object().getAll<ComponentTimeDriven>())
        if (driver->persistentTimer || !driver->fixedTime_.empty() || !driver->frameTime_.empty()) return;
    ComponentTimeDrivenFactory::instance()->removeSharedComponentTimerObject(object().name());
}

const Ref<ComponentTimeDrivenFactory>& ComponentTimeDrivenFactory::instance() {
    return singleton<ComponentTimeDrivenFactory>();
}

engine::Link<engine::SceneObject> ComponentTimeDrivenFactory::addNewComponentTimerObject(const std::string& name) {
    if (!root_) {
        root_ = engine::Scene::create("ComponentTimeDriven");
        engine::Scene::keep(root_);
    }
    return engine::Scene::create(name, root_);
}

engine::Link<engine::SceneObject> ComponentTimeDrivenFactory::getSharedComponentTimerObject(const std::string& name) {
    auto& shared = sharedComponentTimers_[name];
    if (!shared) {
        shared = addNewComponentTimerObject(name);
        shared->add<ComponentTimeDriven>();  // the first to be found: a late driver is one too
    }
    return shared;
}

void ComponentTimeDrivenFactory::removeSharedComponentTimerObject(const std::string& name) {
    const auto at = sharedComponentTimers_.find(name);
    if (at == sharedComponentTimers_.end()) return;
    engine::Scene::destroy(at->second);
    sharedComponentTimers_.erase(at);
}

void AbstractTimeDriven::init() {
    initTimerObject();
    registerTimerCallbacks();
}

void AbstractTimeDriven::initTimerObject() {
    if (!needTimerObject()) return;
    timerObject_ = ComponentTimeDrivenFactory::instance()->addNewComponentTimerObject(shortTypeName(typeid(*this)));
    if (needTimer()) timer_ = timerObject_->add<ComponentTimeDriven>();
    if (needLateTimer()) lateTimer_ = timerObject_->add<ComponentLateTimeDriven>();
}

Procedure<> AbstractTimeDriven::step(void (AbstractTimeDriven::*execute)(float)) {
    return [this, execute] {
        if (!ignoreTimeScale && engine::Time::scale() <= 0) return;
        const auto pin = weak_from_this().lock();
        (this->*execute)(engine::Time::delta());
    };
}

void AbstractTimeDriven::registerTimerCallbacks() {
    if (enableFixedTime()) timer_->registerFixedTimeCallback(step(&AbstractTimeDriven::fixedTimeExecute));
    if (enableFrameTime()) timer_->registerFrameTimeCallback(step(&AbstractTimeDriven::frameExecute));
    if (enableLateFixedTime()) lateTimer_->registerFixedTimeCallback(step(&AbstractTimeDriven::lateFixedTimeExecute));
    if (enableLateFrameTime()) lateTimer_->registerFrameTimeCallback(step(&AbstractTimeDriven::lateFrameExecute));
}

void AbstractTimeDriven::dispose() {
    if (!std::exchange(disposed, true)) disposeTimer();
}

void AbstractTimeDriven::disposeTimer() {
    engine::Scene::destroy(timerObject_);
    timerObject_ = {};
    timer_ = lateTimer_ = {};
}

void PrioritisedAbstractTimeDriven::initTimerObject() {
    if (!needTimerObject()) return;
    timerObject_ = ComponentTimeDrivenFactory::instance()->getSharedComponentTimerObject(priorityListId());
    if (needTimer()) (timer_ = timerObject_->getOrAdd<ComponentTimeDriven>())->persistentTimer = persistentTimer();
    if (needLateTimer())
        (lateTimer_ = timerObject_->getOrAdd<ComponentLateTimeDriven>())->persistentTimer = persistentTimer();
}

void PrioritisedAbstractTimeDriven::registerTimerCallbacks() {
    if (!needTimerObject() || !unregisterCallbacks_.empty()) return;
    auto& all = unregisterCallbacks_;
    if (enableFixedTime())
        all.push_back(timer_->registerPrioritisedFixedTimeCallback(
            priority(), step(&PrioritisedAbstractTimeDriven::fixedTimeExecute)));
    if (enableFrameTime())
        all.push_back(timer_->registerPrioritisedFrameTimeCallback(priority(),
                                                                   step(&PrioritisedAbstractTimeDriven::frameExecute)));
    if (enableLateFixedTime())
        all.push_back(lateTimer_->registerPrioritisedFixedTimeCallback(
            latePriority(), step(&PrioritisedAbstractTimeDriven::lateFixedTimeExecute)));
    if (enableLateFrameTime())
        all.push_back(lateTimer_->registerPrioritisedFrameTimeCallback(
            latePriority(), step(&PrioritisedAbstractTimeDriven::lateFrameExecute)));
}

void PrioritisedAbstractTimeDriven::unregisterTimerCallbacks() {
    for (const auto& unregister : std::exchange(unregisterCallbacks_, {})) unregister();
}

void PrioritisedAbstractTimeDriven::disposeTimer() {
    unregisterTimerCallbacks();
    timerObject_ = {};  // shared: it ends with its last registration
    timer_ = lateTimer_ = {};
}

}  // namespace TorqStage
