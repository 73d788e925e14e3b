#include "host/assets/local_asset_bundle_loader.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "engine/files.h"
#include "engine/scene.h"
#include "host/assets/asset_manager.h"

namespace TorqStage {

void SceneObj::start() {
    const auto scene = bundle_->load<engine::SceneFile>("Assets/Resources/scenes/" + sceneName_ + ".scene");
    if (!scene) throw ArgumentError("The bundle has no scene " + sceneName_);
    engine::Scene::load(scene, false);
}

Ref<FutureWithProgress<Ref<SceneObj>>> LocalAssetBundleLoader::loadDungeon(const std::string& sceneName) {
    return getAssetBundleAsync(sceneName + ".scene")->map([sceneName](const Ref<engine::Bundle>& bundle) {
        return make<SceneObj>(sceneName, bundle);
    });
}

Ref<FutureWithProgress<Ref<SpriteAtlasHolder>>> LocalAssetBundleLoader::loadSpriteAtlasHolder(const std::string& name) {
    return loadTemplate(name + ".atlas")->map([](const Ref<engine::SceneObject>& source) {
        const auto holder = source ? source->get<SpriteAtlasHolder>() : engine::Link<SpriteAtlasHolder>();
        return holder ? Ref<SpriteAtlasHolder>(source, holder.get()) : Ref<SpriteAtlasHolder>();
    });
}

Ref<FutureWithProgress<Ref<engine::Texture>>> LocalAssetBundleLoader::loadPNG(const std::string& name) {
    return LocalResourceLoader::loadLocalPNG(name);
}

LocalAssetBundleLoader::BundleFuture LocalAssetBundleLoader::getAssetBundleAsync(const std::string& bundleName) {
    const std::string path =
        engine::Paths::inside(engine::Paths::content() + "/AssetBundles", boost::to_lower_copy(bundleName));
    if (!bundleCache_.contains(path)) bundleCache_.add(path, futureOf(engine::Bundle::open(path)));
    return bundleCache_.at(path);
}

LocalAssetBundleLoader::Template LocalAssetBundleLoader::loadTemplate(const std::string& bundleName) {
    return getAssetBundleAsync(bundleName)->flatmap(attempt([](const Ref<engine::Bundle>& bundle) {
        return bundle ? bundle->first<engine::SceneObject>() : Ref<engine::SceneObject>();
    }));
}

}  // namespace TorqStage
