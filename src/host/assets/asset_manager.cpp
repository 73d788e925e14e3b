/*
 * Caches assets by path and chooses where scenes come from: the bundles once these are
 * initialized, local resources before that. A cache entry first holds the running load, which
 * later requests share, and then the asset twice, as a weak reference and as `kept`, which keeps
 * it alive. `flush` gives up the second and so leaves only what others still use.
 */
#include "host/assets/asset_manager.h"

#include "engine/files.h"
#include "engine/scene.h"
#include "engine/web.h"

namespace TorqStage {

AssetManager::AssetFuture AssetManager::Entry::valid() const {
    if (loading) return loading;
    const Ref<Object> alive = asset.lock();
    const auto* object = dynamic_cast<const engine::Entity*>(alive.get());
    // A destroyed entity counts as gone even while references to it remain. The empty future tells
    // the caller to load again.
    if (!alive || (object && object->destroyed())) return {};
    return FutureWithProgress<>::success(alive);
}

AssetManager::AssetFuture AssetManager::find(const std::string& assetPath) const {
    const Entry* entry = assetCache_.find(assetPath);
    return entry ? entry->valid() : AssetFuture();
}

void AssetManager::keep(const std::string& assetPath, const AssetFuture& loading) {
    // The entry is stored before the callback is attached, so even a load that completes at once
    // finds it. The callback captures a plain pointer, used only for comparison, and so does not
    // keep the future alive itself.
    assetCache_.set(assetPath, Entry{loading, {}});
    loading->onComplete([this, assetPath, loading = loading.get()](const Validation<Ref<Object>>& outcome) {
        Entry* entry = assetCache_.find(assetPath);
        // The path may have been removed or given a newer load meanwhile; this outcome is then
        // ignored.
        if (!entry || entry->loading.get() != loading) return;
        // Keeps the future alive until the callback ends, as the entry may hold the last
        // reference. After a failure the entry has no asset, and `find` gives an empty future.
        const auto finished = std::exchange(entry->loading, {});
        if (!outcome.hasException()) entry->asset = entry->kept = outcome.value();
    });
}

Ref<FutureWithProgress<bool>> AssetManager::loadSceneAsync(const std::string& scenePath, bool additive,
                                                           bool showLoading, bool cacheBundle) {
    const auto& bundles = AssetBundleLoader::instance();
    const auto load = bundles->initialized() ? bundles->loadSceneAsync("Assets/" + scenePath, additive, cacheBundle)
                                             : LocalResourceLoader::loadSceneAsync(scenePath, additive);
    if (showLoading) count(load);
    return load;
}

void AssetManager::flush() {
    std::vector<std::string> gone;
    for (auto&& [path, entry] : assetCache_) {
        // Must come before `valid()`, which would otherwise find each asset alive through the
        // cache's own reference. Entries still loading stay.
        entry.kept = {};
        if (!entry.valid()) gone.push_back(path);
    }
    for (const std::string& path : gone) assetCache_.remove(path);
}

void AssetManager::unloadBundle(const std::string& bundleName, bool unloadDependencies) {
    AssetBundleLoader::instance()->unloadBundle(bundleName, unloadDependencies);
}

void AssetManager::flushBundles() {
    if (!AssetBundleLoader::instance()->initialized()) return;
    flush();  // or what only the cache holds would outlive its bundle
    AssetBundleLoader::instance()->flush();
}

Ref<FutureWithProgress<Ref<engine::SceneObject>>> LocalResourceLoader::loadTemplateAsync(const std::string& path) {
    return futureOf(engine::Resources::loadAsync<engine::SceneObject>(path));
}

Ref<FutureWithProgress<bool>> LocalResourceLoader::loadSceneAsync(const std::string& sceneName, bool additive) {
    return futureOf(engine::Scene::load(sceneName, additive), [](engine::Operation&) { return true; });
}

Ref<FutureWithProgress<Ref<engine::Texture>>> LocalResourceLoader::loadLocalPNG(const std::string& name) {
    return loadWebPNG("file://" + engine::Paths::inside(engine::Paths::content() + "/images", name));
}

Ref<FutureWithProgress<Ref<engine::Texture>>> LocalResourceLoader::loadWebPNG(const std::string& url) {
    return futureOf(engine::UrlLoader::start(url), [](engine::UrlLoader& loader) {
        auto texture = std::make_shared<engine::Texture>(2, 2);
        // A failed request and unreadable bytes both end in the substitute picture, so the caller
        // gets a texture and not an error.
        if (!loader.errorText().empty() || !texture->load(loader.bytes()))
            texture->load(engine::Files::read(engine::Paths::content() + "/images/404.png"));
        return Ref<engine::Texture>(texture);
    });
}

}  // namespace TorqStage
