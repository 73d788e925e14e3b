#pragma once

#include "core/process_wide.h"
#include "engine/resources.h"
#include "host/assets/asset_manifest_loader.h"
#include "host/loading.h"

namespace TorqStage {

// Loads assets and scenes from bundles: the one that holds them, with all that it needs, each of them once however many
// requests there are.
class AssetBundleLoader : public Object {
public:
    using BundleFuture = Ref<FutureWithProgress<Ref<engine::Bundle>>>;
    struct AssetManifestItem {
        std::string assetPath, assetName, assetBundle;
        std::string toString() const;
    };
    struct AssetManifestData : AssetManifestItem {
        std::optional<std::vector<std::string>> dependencies;  // none while nobody has looked
        std::string toString() const;
    };

    static const Ref<AssetBundleLoader>& instance() { return singleton<AssetBundleLoader>(); }
    bool initialized() const { return initialized_; }  // once the required bundles are there

    void initAssetManifest(const AssetManifestLoader& manifestLoader);
    Ref<FutureWithProgress<bool>> initialize(Ref<ICacheStorage> cacheStorage, const std::string& assetUrl,
                                             const std::vector<std::string>& minRequiredBundles);
    void addPrefetchBundles(const std::vector<std::string>& bundleNames);

    // Paths as the manifests list them, without their ending. Without `cacheBundle` the bundles are unloaded
    // afterwards; the asset stays usable. None when the asset is of another kind.
    template <class T>
    Ref<FutureWithProgress<Ref<T>>> loadAssetAsync(const std::string& assetPath, bool cacheBundle) {
        return loadAllRequiredBundles(assetPath)->flatmap(attempt([this, assetPath, cacheBundle](bool) {
            const AssetManifestItem item = assetManifest_.at(assetPath);
            return futureOf(assetBundles_.at(item.assetBundle)->loadAsync<T>(item.assetPath))
                ->map([this, item, cacheBundle](const Ref<T>& asset) {
                    if (!cacheBundle) release(item.assetBundle, true);
                    return asset;
                });
        }));
    }
    Ref<FutureWithProgress<bool>> loadSceneAsync(const std::string& scenePath, bool additive, bool cacheBundle);
    // Fails for one that is not loaded. What was loaded from it stays.
    void unloadBundle(const std::string& bundleName, bool unloadDependencies);
    void flush();  // running loads go on and stay shared

private:
    std::string getFullBundlePath(const std::string& name) const;
    BundleFuture loadBundle(const std::string& name);
    // Passes over what is not loaded: several requests may let go of the same bundles.
    void release(const std::string& bundleName, bool withDependencies);
    Ref<FutureWithProgress<bool>> loadAllRequiredBundles(const std::string& assetPath);

    OrderedMap<std::string, AssetManifestItem> assetManifest_;
    OrderedMap<std::string, std::string> assetBundleVersions_;
    OrderedMap<std::string, std::vector<std::string>> assetBundleDependencies_;
    OrderedMap<std::string, Ref<engine::Bundle>> assetBundles_;
    OrderedMap<std::string, BundleFuture> loadAssetBundleFutures_;
    Ref<ICacheStorage> cacheStorage_;
    std::string assetPath_;
    bool initialized_ = false;
};

}  // namespace TorqStage
