#pragma once

#include "core/ordered_map.h"
#include "core/process_wide.h"
#include "engine/bundle.h"
#include "engine/texture.h"
#include "futures/future_with_progress.h"
#include "host/sprite_atlas_holder.h"

namespace TorqStage {

// A scene in a bundle of its own, to be started when it is wanted.
class SceneObj final : public Object {
public:
    SceneObj(std::string sceneName, Ref<engine::Bundle> bundle)
        : sceneName_(std::move(sceneName)), bundle_(std::move(bundle)) {}

    const std::string& sceneName() const { return sceneName_; }
    const Ref<engine::Bundle>& bundle() const { return bundle_; }  // none when it isn't there
    void start();                                                  // in place of the present scene
    void unload() { bundle_->unload(); }                           // what has been started stays

private:
    std::string sceneName_;
    Ref<engine::Bundle> bundle_;
};

// Content in bundles that lie beside the game, one for each thing: "dungeon.scene", "shop.ui", "spark.effect",
// "eggs.atlas". Each is opened once; what isn't there is none.
class LocalAssetBundleLoader final : public Object {
public:
    using Template = Ref<FutureWithProgress<Ref<engine::SceneObject>>>;
    static const Ref<LocalAssetBundleLoader>& instance() { return singleton<LocalAssetBundleLoader>(); }

    Ref<FutureWithProgress<Ref<SceneObj>>> loadDungeon(const std::string& sceneName);
    Template loadUI(const std::string& uiName) { return loadTemplate(uiName + ".ui"); }
    Template loadEffect(const std::string& effectName) { return loadTemplate(effectName + ".effect"); }
    // Keeps the template that it belongs to.
    Ref<FutureWithProgress<Ref<SpriteAtlasHolder>>> loadSpriteAtlasHolder(const std::string& name);
    Ref<FutureWithProgress<Ref<engine::Texture>>> loadPNG(const std::string& name);  // not from a bundle

private:
    using BundleFuture = Ref<FutureWithProgress<Ref<engine::Bundle>>>;

    BundleFuture getAssetBundleAsync(const std::string& bundleName);
    Template loadTemplate(const std::string& bundleName);

    OrderedMap<std::string, BundleFuture> bundleCache_;
};

}  // namespace TorqStage
