#pragma once

#include "core/process_wide.h"
#include "engine/texture.h"
#include "host/assets/asset_bundle_loader.h"

namespace TorqStage {

// The one entry to all assets, by their path below the resources. They come from the bundles once those are there, from
// the built-in resources before; callers never see which. What is alive or still loading is shared, never loaded twice.
class AssetManager : public Object {
public:
    static const Ref<AssetManager>& instance() { return singleton<AssetManager>(); }

    template <class T>
    Ref<FutureWithProgress<Ref<T>>> loadAssetAsync(const std::string& assetPath, bool showLoading = false,
                                                   bool cacheAsset = true, bool cacheBundle = true) {
        if (const auto cached = find(assetPath)) return cached->flatmap(attempt(&cast<T>));
        const auto& bundles = AssetBundleLoader::instance();
        const auto load = bundles->initialized()
                              ? bundles->loadAssetAsync<T>("Assets/Resources/" + assetPath, cacheBundle)
                              : futureOf(engine::Resources::loadAsync<T>(assetPath));
        if (cacheAsset) keep(assetPath, load->map([](const Ref<T>& asset) { return Ref<Object>(asset); }));
        if (showLoading) count(load);
        return load;
    }
    // Fails with "Asset \"{0}\" does not exist." where `loadAssetAsync` would succeed with none.
    template <class T>
    Ref<FutureWithProgress<Ref<T>>> requireAssetAsync(const std::string& assetPath) {
        return loadAssetAsync<T>(assetPath)->flatmap(attempt([assetPath](const Ref<T>& asset) {
            if (!asset) throw ArgumentError("Asset \"" + assetPath + "\" does not exist.");
            return asset;
        }));
    }
    Ref<FutureWithProgress<bool>> loadSceneAsync(const std::string& scenePath, bool additive, bool showLoading,
                                                 bool cacheBundle);

    // Shows a panel, or hides it, around the loads that ask for `showLoading`.
    void setMinLoadingUI(Procedure<bool> show) { minLoadingUI_ = std::move(show); }

    void flush();  // forgets assets that nobody holds
    void unloadBundle(const std::string& bundleName, bool unloadDependencies);
    void flushBundles();  // and all that nobody holds

private:
    using AssetFuture = Ref<FutureWithProgress<Ref<Object>>>;
    // A load while it runs, then its asset for as long as somebody else holds that.
    struct Entry {
        AssetFuture loading;
        std::weak_ptr<Object> asset;
        Ref<Object> kept;  // until the next flush, or it would be decoded at each request

        AssetFuture valid() const;  // none once the asset has gone
    };
    template <class T>
    static Ref<T> cast(const Ref<Object>& asset) {
        const Ref<T> wanted = as<T>(asset);
        if (asset && !wanted) throw TypeCastError(asset->toString() + " is no " + typeName<T>());
        return wanted;
    }
    AssetFuture find(const std::string& assetPath) const;
    void keep(const std::string& assetPath, const AssetFuture& loading);
    template <class T>
    void count(const Ref<FutureWithProgress<T>>& load) {
        if (++loadingCount_ == 1 && minLoadingUI_) minLoadingUI_(true);
        load->onComplete([this](const auto&) {
            if (--loadingCount_ == 0 && minLoadingUI_) minLoadingUI_(false);
        });
    }

    OrderedMap<std::string, Entry> assetCache_;
    int loadingCount_ = 0;
    Procedure<bool> minLoadingUI_;
};

// Templates, scenes and pictures that lie beside the game.
class LocalResourceLoader {
public:
    static Ref<engine::SceneObject> loadTemplate(const std::string& path) {
        return engine::Resources::load<engine::SceneObject>(path);
    }
    static Ref<FutureWithProgress<Ref<engine::SceneObject>>> loadTemplateAsync(const std::string& path);
    static Ref<FutureWithProgress<bool>> loadSceneAsync(const std::string& sceneName, bool additive);
    // A picture that cannot be fetched is the one of "404".
    static Ref<FutureWithProgress<Ref<engine::Texture>>> loadLocalPNG(const std::string& name);
    static Ref<FutureWithProgress<Ref<engine::Texture>>> loadWebPNG(const std::string& url);
};

}  // namespace TorqStage
