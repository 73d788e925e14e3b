#pragma once

#include "futures/future_with_progress.h"
#include "host/pools/component_pool.h"

namespace TorqStage {

// An effect that is playing: a copy that goes back to its pool when it is cancelled.
class EffectObject final : public Object {
public:
    explicit EffectObject(engine::Link<engine::SceneObject> sceneObject, Procedure<> onCancel = {});

    const engine::Link<engine::SceneObject>& sceneObject() const { return sceneObject_; }  // none once it has ended
    void cancel();

private:
    engine::Link<engine::SceneObject> sceneObject_;
    Procedure<> onCancel_;
};

// Plays short effects anywhere in the scene. An effect's name is the path of its template; its copies are made once and
// used again. With a duration an effect ends by itself, so many seconds later.
class EffectFactory final : public Object {
public:
    using Emission = Ref<Future<Ref<EffectObject>>>;

    static const Ref<EffectFactory>& instance() { return singleton<EffectFactory>(); }
    EffectFactory() : parentSceneObject_(detail::makeHolder("EffectFactoryPool")) {}
    static void preload() { instance(); }  // ahead of the first effect

    // Makes `size` copies ahead; `capped`, there are never more. The first call for a name decides.
    Ref<FutureWithProgress<Value>> initEffectPool(const std::string& effectName, int size, bool capped = false);
    Emission emitEffectAtTransform(const std::string& effectName, float duration, Vector3 localPosition,
                                   const Quaternion& localRotation, const engine::Link<engine::SceneObject>& attachTo);
    Emission emitEffectToWorld(const std::string& effectName, float duration, Vector3 position,
                               const Quaternion& rotation);

private:
    using Pool = Ref<BasicSceneObjectPool>;

    Emission emitEffect(const std::string& effectName, float duration, std::function<void(engine::SceneObject&)> place);

    OrderedMap<std::string, Ref<FutureWithProgress<Pool>>> effectPools_;
    engine::Link<engine::SceneObject> parentSceneObject_;
};

}  // namespace TorqStage
