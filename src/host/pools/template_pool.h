#pragma once

#include "host/pools/component_pool.h"

namespace TorqStage {

// Objects known by one of their components. They stay below the pool's parent, where the next scene finds them.
template <class T>
class SceneObjectPool : public ObjectPool<engine::Link<T>> {
    using Base = ObjectPool<engine::Link<T>>;

public:
    using Copy = engine::Link<T>;
    using Parent = engine::Link<engine::SceneObject>;

    SceneObjectPool(Function<Copy> generator, int initSize)
        : SceneObjectPool(detail::makeHolder("SceneObjectPool"), std::move(generator), initSize) {}
    SceneObjectPool(const Parent& parent, Function<Copy> generator, int initSize)
        : SceneObjectPool(
              parent, std::move(generator), [](const Copy&) {}, initSize) {}
    SceneObjectPool(const Parent& parent, Function<Copy> generator, Procedure<Copy> clearAction, int initSize)
        : parent_(parent) {
        engine::Scene::keep(parent);
        this->createFn = std::move(generator);
        this->deactivateFn = [parent, clear = detail::reporting(std::move(clearAction))](const Copy& copy) {
            clear(copy);
            detail::park(copy->object(), parent);
        };
        this->onPoolDispose = [](const Copy& copy) {
            if (copy) engine::Scene::destroy(engine::Link<engine::SceneObject>(&copy->object()));
        };
        setAutoActivate(true);
        this->preload(initSize);
    }
    // Off, a copy stays hidden until whoever took it shows it.
    void setAutoActivate(bool activate) {
        this->activateFn = [activate](const Copy& copy) {
            if (activate) copy->object().setActive(true);
        };
    }
    void dispose() override {
        Base::dispose();
        engine::Scene::destroy(parent_);
    }

private:
    Parent parent_;
};

// The same for components that tidy themselves up.
template <class T>
class GeneratorSceneObjectPool : public SceneObjectPool<T> {
    using Base = SceneObjectPool<T>;

public:
    using typename Base::Copy, typename Base::Parent;

    GeneratorSceneObjectPool(Function<Copy> generator, int initSize)
        : GeneratorSceneObjectPool(detail::makeHolder("SceneObjectPool"), std::move(generator), initSize) {}
    GeneratorSceneObjectPool(const Parent& parent, Function<Copy> generator, int initSize)
        : Base(
              parent, std::move(generator), [](const Copy& copy) { copy->clear(); }, initSize) {}
};

// Copies of a template, which get the component when they have none.
template <class T>
class CustomSceneObjectPool : public GeneratorSceneObjectPool<T> {
public:
    CustomSceneObjectPool(const engine::Link<engine::SceneObject>& root, const Ref<engine::SceneObject>& source,
                          int initSize)
        : GeneratorSceneObjectPool<T>(
              root,
              [source] {
                  const auto copy = engine::Scene::instantiate(engine::Link<engine::SceneObject>(source));
                  return copy->template getOrAdd<T>();
              },
              initSize) {}
};

}  // namespace TorqStage
