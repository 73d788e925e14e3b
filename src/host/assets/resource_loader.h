#pragma once

#include "events/smart_event.h"
#include "host/assets/resource_downloader.h"

namespace TorqStage {

// How a bundle stands, from the worst to the best.
enum class BundleCacheStatus { BUNDLE_MISSING = 1, OUTDATED = 2, UP_TO_DATE = 4, LOADED = 8 };
BOOST_DESCRIBE_ENUM(BundleCacheStatus, BUNDLE_MISSING, OUTDATED, UP_TO_DATE, LOADED)

// Which of the bundles that a bundle needs are looked after along with it.
enum class DependencyOption { DONT_GET_DEPENDENCIES, DIRECT_DEPENDENCIES_ONLY, RECURSIVE_DEPENDENCIES };
BOOST_DESCRIBE_ENUM(DependencyOption, DONT_GET_DEPENDENCIES, DIRECT_DEPENDENCIES_ONLY, RECURSIVE_DEPENDENCIES)

// Knows how the bundles stand that an asset needs, and fetches those that are missing. Assets go by their names,
// without folder and ending; an unknown one is an error at once.
class ResourceCache : public ResourceDownloaderBase {
protected:
    bool hasAssetbundleByName(const std::string& assetName) const;
    bool hasAssetbundleByPath(const std::string& assetPath) const;
    const std::string& getBundleNameByName(const std::string& assetName) const;
    const std::string& getBundleNameByPath(const std::string& path) const;
    BundleCacheStatus checkCacheByAsset(const std::string& assetName) const;
    BundleCacheStatus checkCacheByBundle(const std::string& bundleName) const;
    // The worst of them; none of the members without any bundle.
    BundleCacheStatus checkCacheByBundle(const std::vector<std::string>& bundleNames) const;
    bool isBundleLoaded(const std::string& bundleName) const { return assetBundles().contains(bundleName); }
    bool isAssetLoaded(const std::string& assetName) const { return isBundleLoaded(getBundleNameByName(assetName)); }
    Ref<Future<bool>> downloadMissingBundle(const std::string& assetName);

    DependencyOption dependencyOption = DependencyOption::DONT_GET_DEPENDENCIES;
    bool checkDependencies() const { return dependencyOption != DependencyOption::DONT_GET_DEPENDENCIES; }

private:
    // The asset's bundle, then what that needs.
    std::vector<std::string> bundlesOf(const std::string& assetName) const;
};

// Hands out assets of bundles that lie on a server, and fetches those first. `AssetManager` is the one for what comes
// with the game.
class ResourceLoader final : public ResourceCache {
public:
    Ref<Future<bool>> initAndCheckAssets(const std::string& assetUrl, const std::string& mainBundleName,
                                         bool keepOnlyMostRecent, DependencyOption option);

    // From a bundle that is loaded. None when it has no asset of that name and kind.
    template <class T>
    Ref<T> loadAsset(const std::string& assetName) const {
        return fromSpecificBundle<T>(getBundleNameByName(assetName), assetName);
    }
    template <class T>
    Ref<T> fromSpecificBundle(const std::string& bundleName, const std::string& assetName) const {
        return as<T>(load(bundleName, assetName, engine::AssetKinds::endingOf(typeid(T))));
    }
    // Fetches what is missing. `outResult` is how things stood before.
    template <class T>
    Ref<Future<Ref<T>>> loadAssetAsync(const std::string& assetName, BundleCacheStatus& outResult) {
        outResult = checkCacheByAsset(assetName);
        if (outResult == BundleCacheStatus::LOADED) return Future<>::success(loadAsset<T>(assetName));
        const bool waits = outResult != BundleCacheStatus::UP_TO_DATE;
        if (waits && counter_++ == 0) onDownloadStart.fire();
        const auto download = downloadMissingBundle(assetName);
        const auto asset = download->flatmap([self = refTo(this), assetName](bool) {
            return Validation<Ref<T>>([&] { return self->template loadAsset<T>(assetName); });
        });
        if (waits)
            download->onComplete([self = refTo(this)](const Validation<bool>&) {
                if (--self->counter_ == 0) self->onAllDownloadsCompleted.fire();
            });
        return asset;
    }
    template <class T>
    Ref<Future<Ref<T>>> loadAssetAsync(const std::string& assetName) {
        BundleCacheStatus status;
        return loadAssetAsync<T>(assetName, status);
    }

    // When the first load has to wait, and when the last one no longer does.
    SmartEvent<> onDownloadStart{this};
    SmartEvent<> onAllDownloadsCompleted{this};

private:
    Ref<Object> load(const std::string& bundleName, const std::string& assetName, const std::string& ending) const;

    int counter_ = 0;  // loads that wait for a download
};

using IResourceLoader = ResourceLoader;

}  // namespace TorqStage
