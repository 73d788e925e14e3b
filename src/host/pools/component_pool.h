#pragma once

#include <algorithm>

#include "core/ordered_map.h"
#include "core/pools/object_pool.h"
#include "core/process_wide.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "host/pools/poolable_component.h"

namespace TorqStage {

using namespace TorqEngine;

namespace detail {
// Runs a step that belongs to the object. One that fails in it is pooled, or handed out, all the same.
template <class F>
auto reporting(F step) {
    return [step](const auto& object) {
        try {
            step(object);
        } catch (...) {
            engine::Log::exception(Exception::current());
        }
    };
}
engine::Link<engine::SceneObject> makeHolder(const std::string& name);
// Out of sight, where the next scene finds it.
void park(engine::SceneObject& object, const engine::Link<engine::SceneObject>& holder);
}  // namespace detail

// Actors and effects that appear again and again. Idle ones rest below an object with the pool's name.
template <class T>
class ComponentPool : public ObjectPool<engine::Link<T>> {
    using Base = ObjectPool<engine::Link<T>>;

public:
    // Of copies of a template, which know their way back.
    explicit ComponentPool(const Ref<engine::SceneObject>& source) : ComponentPool(source->name() + "Pool", {}) {
        this->createFn = [this, source] {
            const auto copy = engine::Scene::instantiate(engine::Link<engine::SceneObject>(source));
            const auto component = copy->template getOrAdd<T>();
            component->assignPool(this);
            return component;
        };
    }
    ComponentPool(const std::string& poolName, Function<engine::Link<T>> generator)
        : root_(detail::makeHolder(poolName)) {
        this->createFn = std::move(generator);
        const auto clear = detail::reporting([](const engine::Link<T>& component) { component->clear(); });
        this->deactivateFn = [this, clear](const engine::Link<T>& component) {
            component->setInPool(true);
            clear(component);
            detail::park(component->object(), root_);
        };
        this->activateFn = detail::reporting([](const engine::Link<T>& component) {
            component->setInPool(false);
            component->object().setParent({}, true);
            component->start();
        });
        this->onPoolDispose = [](const engine::Link<T>& component) {
            if (component) engine::Scene::destroy(engine::Link<engine::SceneObject>(&component->object()));
        };
    }
    void dispose() override {
        Base::dispose();
        engine::Scene::destroy(root_);
    }

private:
    engine::Link<engine::SceneObject> root_;
};

// The pools of one kind of actor, one for each look.
template <class K, class T>
class CharacterControllerAssetsPool : public Object {
public:
    static const Ref<CharacterControllerAssetsPool>& instance() { return singleton<CharacterControllerAssetsPool>(); }

    void initialize(const K& assetName, const Ref<engine::SceneObject>& asset, int initialSize) {
        if (!isAssetLoaded(assetName)) {
            const auto pool = std::make_shared<ComponentPool<T>>(asset);
            // Some moments need far more than usual; but whoever comes and goes is never made anew each time.
            pool->keepAtMost(std::max(initialSize, 1));
            eventPools_.set(assetName, pool);
        }
        preload(assetName, initialSize);
    }
    bool isAssetLoaded(const K& assetName) const { return eventPools_.contains(assetName); }
    engine::Link<T> getControllerInstance(const K& assetName) { return eventPools_.at(assetName)->pop(); }
    void preload(const K& assetName, int size) { eventPools_.at(assetName)->preload(size); }
    void flush(const K& assetName) { eventPools_.at(assetName)->flush(); }
    void flush() {
        for (const auto& [assetName, pool] : eventPools_) pool->flush();
    }

private:
    OrderedMap<K, Ref<ComponentPool<T>>> eventPools_;
};

// Copies of a template that only appear and vanish, such as effects. They stay below the pool's holder. One that has a
// `PoolSceneObject` is tidied up by it.
class BasicSceneObjectPool : public ObjectPool<engine::Link<engine::SceneObject>> {
public:
    explicit BasicSceneObjectPool(const Ref<engine::SceneObject>& source, int initSize = 0);
    const engine::Link<engine::SceneObject>& parent() const { return parent_; }  // of the idle copies
    void setAutoActivate(bool activate);  // off, a copy stays hidden until whoever took it shows it
    void dispose() override;

private:
    engine::Link<engine::SceneObject> parent_;
};

// The same with a limit on the copies that are out; at the limit `pop` gives none.
class MaxCappedSceneObjectPool final : public BasicSceneObjectPool {
public:
    MaxCappedSceneObjectPool(const Ref<engine::SceneObject>& source, int maxCap)
        : BasicSceneObjectPool(source, maxCap), maxCap_(maxCap) {}
    void push(engine::Link<engine::SceneObject> object) override;
    engine::Link<engine::SceneObject> pop() override;
    int currentCount() const { return currentCount_; }

private:
    int maxCap_, currentCount_ = 0;
};

}  // namespace TorqStage
