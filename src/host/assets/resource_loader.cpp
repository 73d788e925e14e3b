#include "host/assets/resource_loader.h"

#include <algorithm>

#include "engine/bundle_cache.h"

namespace TorqStage {
namespace {

bool isLoaded(const OrderedMap<std::string, std::string>& index, const std::string& asset,
              const OrderedMap<std::string, Ref<engine::Bundle>>& loaded) {
    const std::string* bundle = index.find(asset);
    if (!bundle) throw InvalidOperationError("No record of asset \"" + asset + "\" in manifests!");
    return loaded.contains(*bundle);
}

const std::string& bundleOf(const OrderedMap<std::string, std::string>& index, const std::string& asset) {
    if (const std::string* bundle = index.find(asset)) return *bundle;
    throw InvalidOperationError("Asset does not exist!");
}

}  // namespace

bool ResourceCache::hasAssetbundleByName(const std::string& assetName) const {
    return isLoaded(assetName2BundleDict(), assetName, assetBundles());
}
bool ResourceCache::hasAssetbundleByPath(const std::string& assetPath) const {
    return isLoaded(assetPath2BundleDict(), assetPath, assetBundles());
}

const std::string& ResourceCache::getBundleNameByName(const std::string& assetName) const {
    return bundleOf(assetName2BundleDict(), assetName);
}
const std::string& ResourceCache::getBundleNameByPath(const std::string& path) const {
    return bundleOf(assetPath2BundleDict(), path);
}

std::vector<std::string> ResourceCache::bundlesOf(const std::string& assetName) const {
    std::vector<std::string> bundles{getBundleNameByName(assetName)};
    if (!checkDependencies()) return bundles;
    const bool all = dependencyOption == DependencyOption::RECURSIVE_DEPENDENCIES;
    const auto needed = mainManifest().dependencies(bundles.front(), all);
    bundles.insert(bundles.end(), needed.begin(), needed.end());
    return bundles;
}

BundleCacheStatus ResourceCache::checkCacheByAsset(const std::string& assetName) const {
    return checkCacheByBundle(bundlesOf(assetName));
}

BundleCacheStatus ResourceCache::checkCacheByBundle(const std::vector<std::string>& bundleNames) const {
    BundleCacheStatus worst{};
    for (const std::string& name : bundleNames) {
        const BundleCacheStatus status = checkCacheByBundle(name);
        if (worst == BundleCacheStatus() || status < worst) worst = status;
    }
    return worst;
}

BundleCacheStatus ResourceCache::checkCacheByBundle(const std::string& bundleName) const {
    if (isBundleLoaded(bundleName)) return BundleCacheStatus::LOADED;
    const auto wanted = getHash(bundleName);
    const auto kept = engine::BundleCache::versions(bundleName);
    if (kept.empty()) return BundleCacheStatus::BUNDLE_MISSING;
    const bool there = std::find(kept.begin(), kept.end(), wanted) != kept.end();
    return there ? BundleCacheStatus::UP_TO_DATE : BundleCacheStatus::OUTDATED;
}

Ref<Future<bool>> ResourceCache::downloadMissingBundle(const std::string& assetName) {
    std::vector<std::string> missing = bundlesOf(assetName);
    std::erase_if(missing, [this](const std::string& name) { return isBundleLoaded(name); });
    return downloadMultipleBundles(missing);
}

Ref<Future<bool>> ResourceLoader::initAndCheckAssets(const std::string& assetUrl, const std::string& mainBundleName,
                                                     bool keepOnlyMostRecent, DependencyOption option) {
    dependencyOption = option;
    return ResourceDownloaderBase::initAndCheckAssets(assetUrl, mainBundleName, keepOnlyMostRecent);
}

Ref<Object> ResourceLoader::load(const std::string& bundleName, const std::string& assetName,
                                 const std::string& ending) const {
    const auto& bundle = assetBundles().at(bundleName);
    for (const std::string& name : bundle->names())
        if (name.ends_with(ending) && engine::AssetFile{name, {}}.stem() == assetName)
            if (const auto asset = bundle->load<Object>(name)) return asset;
    return {};
}

}  // namespace TorqStage
