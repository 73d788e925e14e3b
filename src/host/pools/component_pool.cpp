#include "host/pools/component_pool.h"

namespace TorqStage {

engine::Link<engine::SceneObject> detail::makeHolder(const std::string& name) {
    const auto holder = engine::Scene::create(name);
    engine::Scene::keep(holder);
    return holder;
}

void detail::park(engine::SceneObject& object, const engine::Link<engine::SceneObject>& holder) {
    object.setActive(false);
    if (holder) object.setParent(holder, true);
}

BasicSceneObjectPool::BasicSceneObjectPool(const Ref<engine::SceneObject>& source, int initSize)
    : parent_(detail::makeHolder(source->name() + "Pool")) {
    createFn = [source, parent = parent_] {
        return engine::Scene::instantiate(engine::Link<engine::SceneObject>(source), parent);
    };
    const auto clear = detail::reporting([](const engine::Link<engine::SceneObject>& object) {
        if (const auto part = object->get<PoolSceneObject>()) part->clear();
    });
    deactivateFn = [clear, parent = parent_](const engine::Link<engine::SceneObject>& object) {
        clear(object);
        detail::park(*object, parent);
    };
    setAutoActivate(true);
    onPoolDispose = [](const engine::Link<engine::SceneObject>& object) { engine::Scene::destroy(object); };
    preload(initSize);
}

void BasicSceneObjectPool::setAutoActivate(bool activate) {
    activateFn = [activate](const engine::Link<engine::SceneObject>& object) { object->setActive(activate); };
}

void BasicSceneObjectPool::dispose() {
    ObjectPool::dispose();
    engine::Scene::destroy(parent_);
}

void MaxCappedSceneObjectPool::push(engine::Link<engine::SceneObject> object) {
    if (currentCount_ > 0) --currentCount_;
    ObjectPool::push(std::move(object));
}

engine::Link<engine::SceneObject> MaxCappedSceneObjectPool::pop() {
    if (currentCount_ >= maxCap_) return {};
    ++currentCount_;
    return ObjectPool::pop();
}

}  // namespace TorqStage
