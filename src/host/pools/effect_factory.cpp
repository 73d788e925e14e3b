#include "host/pools/effect_factory.h"

#include "core/scheduling/scheduler.h"
#include "events/dispatch.h"
#include "host/assets/asset_manager.h"

namespace TorqStage {

using engine::Link;
using engine::SceneObject;

EffectObject::EffectObject(Link<SceneObject> sceneObject, Procedure<> onCancel)
    : sceneObject_(std::move(sceneObject)), onCancel_(std::move(onCancel)) {}

void EffectObject::cancel() {
    ProcedureUtil::dispatchAndClear(onCancel_);
    sceneObject_ = {};
}

Ref<FutureWithProgress<Value>> EffectFactory::initEffectPool(const std::string& effectName, int size, bool capped) {
    if (effectPools_.contains(effectName)) return FutureWithProgress<>::success(Value(true));
    const auto makePool = [effectName, size, capped, parent = parentSceneObject_](const Ref<SceneObject>& source) {
        return Future<>::exceptionToFailure([&] {
            if (!source) throw Error("There is no effect \"" + effectName + "\"");
            const Pool pool =
                capped ? Pool(make<MaxCappedSceneObjectPool>(source, size)) : make<BasicSceneObjectPool>(source, size);
            pool->parent()->setParent(parent);
            return Future<>::success(pool);
        });
    };
    const auto pool = LocalResourceLoader::loadTemplateAsync(effectName)->flatmap(makePool);
    pool->onFailure(&LogUtil::logException);
    effectPools_.set(effectName, pool);
    return Future<>::asAny(pool);
}

EffectFactory::Emission EffectFactory::emitEffectAtTransform(const std::string& effectName, float duration,
                                                             Vector3 localPosition, const Quaternion& localRotation,
                                                             const Link<SceneObject>& attachTo) {
    return emitEffect(effectName, duration, [=](SceneObject& copy) {
        copy.setParent(&*attachTo);  // fails when that has gone
        copy.setLocalPosition(localPosition);
        copy.setLocalRotation(localRotation);
    });
}

EffectFactory::Emission EffectFactory::emitEffectToWorld(const std::string& effectName, float duration,
                                                         Vector3 position, const Quaternion& rotation) {
    return emitEffect(effectName, duration, [=](SceneObject& copy) {
        copy.setPosition(position);
        copy.setRotation(rotation);
    });
}

EffectFactory::Emission EffectFactory::emitEffect(const std::string& effectName, float duration,
                                                  std::function<void(SceneObject&)> place) {
    if (!effectPools_.contains(effectName)) initEffectPool(effectName, 5);
    return effectPools_.at(effectName)->flatmap([=](const Pool& pool) {
        return Future<>::exceptionToFailure([&] {
            const Link<SceneObject> copy = pool->pop();
            if (!copy) throw Error("Effect [" + effectName + "] has been max capped");
            const auto effect = make<EffectObject>(copy, [pool, copy] {
                if (!copy || copy->activeSelf()) pool->push(copy);  // one that has gone frees its place
            });
            try {
                place(*copy);
            } catch (...) {
                effect->cancel();
                throw;
            }
            if (duration > 0)
                SchedulerFactory::getScheduler()->addFixTimeSchedule(duration, [effect] { effect->cancel(); });
            return Future<>::success(effect);
        });
    });
}

}  // namespace TorqStage
