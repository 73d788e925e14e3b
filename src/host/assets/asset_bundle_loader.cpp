/*
 * Finds the bundle of an asset or scene through the manifest, fetches it with its dependencies and
 * hands out what it holds. `initAssetManifest` fills the tables of paths, versions and
 * dependencies, and `initialize` sets the storage and base path that every fetch needs, so both
 * come before the first request for an asset. A request then runs through `loadAllRequiredBundles`
 * and `loadBundle`. Two maps carry the shared state: `loadAssetBundleFutures_` lets requests join
 * one load, and `assetBundles_` holds the decoded bundles; unloading has to clear both.
 */
#include "host/assets/asset_bundle_loader.h"

#include "core/extensions/string_extension_methods.h"
#include "core/format_text.h"
#include "engine/log.h"
#include "engine/scene.h"

namespace TorqStage {
namespace {

// Only a point after the last slash begins an ending: "ui/a.png" becomes "ui/a", while "v1.2/a"
// stays whole, since its point belongs to a folder.
std::string withoutEnding(const std::string& path) {
    const std::size_t point = path.rfind('.'), slash = path.rfind('/');
    return point == std::string::npos || (slash != std::string::npos && point < slash) ? path : path.substr(0, point);
}

// Without a slash `rfind` gives `npos`, and adding 1 wraps it to 0, so the whole path is taken.
// "Assets/ui/Main.scene" gives "Main".
std::string fileName(const std::string& path) { return withoutEnding(path.substr(path.rfind('/') + 1)); }

}  // namespace

std::string AssetBundleLoader::AssetManifestItem::toString() const {
    return formatText("[AssetManifestItem: assetPath={0}, assetName={1}, assetBundle={2}]", assetPath, assetName,
                      assetBundle);
}

std::string AssetBundleLoader::AssetManifestData::toString() const {
    return formatText("[AssetManifestData: assetPath={0}, assetName={1}, assetBundle={2}, dependencies={3}]", assetPath,
                      assetName, assetBundle,
                      dependencies ? StringExtensionMethods::join(*dependencies, ", ") : "NULL");
}

void AssetBundleLoader::initAssetManifest(const AssetManifestLoader& manifestLoader) {
    assetManifest_.clear();
    assetBundleVersions_.clear();
    assetBundleDependencies_.clear();
    for (const auto& [path, bundle] : manifestLoader.assetPath2BundleDict()) {
        const AssetManifestItem item{path, fileName(path), bundle};
        const std::string key = withoutEnding(path);
        if (const AssetManifestItem* there = assetManifest_.find(key)) {
            // Paths that differ only in their ending: the first keeps the short name, each is found by its whole one.
            engine::Log::warning("Asset duplicated!");
            engine::Log::info(path + " " + there->toString());
            // Copied because `there` points into the map that is about to grow. After "ui/a.png"
            // and "ui/a.mat" the map has "ui/a" and "ui/a.png" for the first and "ui/a.mat" for
            // the second; a third one finds the first's whole path present and adds only its own.
            const AssetManifestItem first = *there;
            if (!assetManifest_.contains(first.assetPath)) assetManifest_.add(first.assetPath, first);
            assetManifest_.add(path, item);
        } else {
            assetManifest_.add(key, item);
        }
        // Many paths share a bundle; its version and dependencies are entered once and together,
        // so a bundle known to one table is known to the other.
        if (assetBundleVersions_.contains(bundle)) continue;
        assetBundleVersions_.add(bundle, manifestLoader.getHash(bundle).toString());
        assetBundleDependencies_.add(bundle, manifestLoader.getAllDependencies(bundle));
    }
}

Ref<FutureWithProgress<bool>> AssetBundleLoader::initialize(Ref<ICacheStorage> cacheStorage,
                                                            const std::string& assetUrl,
                                                            const std::vector<std::string>& minRequiredBundles) {
    cacheStorage_ = std::move(cacheStorage);
    assetPath_ = assetUrl;
    engine::Log::info("Asset path: " + assetPath_);
    if (minRequiredBundles.empty()) {
        initialized_ = true;
        return FutureWithProgress<>::success(true);
    }
    engine::Log::info("Download start");
    std::vector<BundleFuture> loads;
    for (const std::string& name : minRequiredBundles) loads.push_back(loadBundle(name));
    // All loads have been started by now. Until they are done `initialized_` is not set here, and
    // `AssetManager` goes on using local resources.
    return FutureWithProgress<>::sequence(loads)->map([this](const auto&) { return initialized_ = true; });
}

// Room in the cache is checked once for the whole list, not per bundle. A name without a version
// is passed over and the rest go on; the results are not kept in this class.
void AssetBundleLoader::addPrefetchBundles(const std::vector<std::string>& bundleNames) {
    if (bundleNames.empty() || cacheStorage_->cacheFull()) return;
    for (const std::string& name : bundleNames) {
        const std::string* version = assetBundleVersions_.find(name);
        if (!version) {
            engine::Log::warning("Asset bundle does not exist: " + name);
            continue;
        }
        engine::Log::info("Start prefetch bundle: " + name);
        cacheStorage_->prefetch(getFullBundlePath(name), *version);
    }
}

// Puts exactly one slash between if the base has at most one at its end: "data" and "data/" both
// give "data/ui" for "ui".
std::string AssetBundleLoader::getFullBundlePath(const std::string& name) const {
    return assetPath_ + (assetPath_.ends_with('/') ? "" : "/") + name;
}

// Running and successful loads are shared, while a failed one is started anew and replaced in the
// map. A bundle that the manifest does not list is still requested, with an empty version.
AssetBundleLoader::BundleFuture AssetBundleLoader::loadBundle(const std::string& name) {
    if (const BundleFuture* shared = loadAssetBundleFutures_.find(name); shared && !(*shared)->isFailure())
        return *shared;
    engine::Log::info("Loading new bundle: " + name);
    const std::string* version = assetBundleVersions_.find(name);
    const PromiseWithProgress<FileBytes> file;
    cacheStorage_->getFile(getFullBundlePath(name), version ? *version : "")
        ->onSuccess([file](const GetResult& result) { file.completeWith(result.file); });
    const BundleFuture load =
        file.futureWithProgress()
            ->flatmap([](const FileBytes& bytes) { return futureOf(engine::Bundle::decode(bytes)); })
            ->flatmap(attempt([this, name](const Ref<engine::Bundle>& bundle) {
                engine::Log::info("Load bundle finished.");
                // Decoding may yield no bundle. Throwing here keeps the empty result out of
                // `assetBundles_`.
                if (!bundle) {
                    engine::Log::error("Bundle NOT found: " + name);
                    throw Error("Bundle NOT found: " + name);
                }
                engine::Log::info("Return loaded bundle: " + name);
                // Has to happen before the future yields its result, because `loadAssetAsync` then
                // looks the bundle up in `assetBundles_` with `at`.
                assetBundles_.set(name, bundle);
                return bundle;
            }));
    loadAssetBundleFutures_.set(name, load);
    return load;
}

Ref<FutureWithProgress<bool>> AssetBundleLoader::loadAllRequiredBundles(const std::string& assetPath) {
    const AssetManifestItem* item = assetManifest_.find(assetPath);
    if (!item) return FutureWithProgress<>::failure<bool>("Asset \"" + assetPath + "\" does not exist.");
    std::vector<std::string> names{item->assetBundle};
    // The entry exists for every bundle named in the manifest. For "ui" with the dependencies
    // "fonts" and "base", all three are loaded, the asset's own first.
    const auto& more = assetBundleDependencies_.at(item->assetBundle);
    names.insert(names.end(), more.begin(), more.end());
    std::vector<Ref<FutureWithProgress<bool>>> loads;
    for (const std::string& name : names)
        loads.push_back(assetBundles_.contains(name) ? FutureWithProgress<>::success(true)
                                                     : loadBundle(name)->map([](const auto&) { return true; }));
    return FutureWithProgress<>::sequence(loads)->map([](const auto&) { return true; });
}

Ref<FutureWithProgress<bool>> AssetBundleLoader::loadSceneAsync(const std::string& scenePath, bool additive,
                                                                bool cacheBundle) {
    return loadAllRequiredBundles(scenePath)->flatmap(attempt([this, scenePath, additive, cacheBundle](bool) {
        return futureOf(engine::Scene::load(fileName(scenePath), additive),
                        [this, scenePath, cacheBundle](engine::Operation&) {
                            // Lets go of the scene's own bundle only; its dependencies stay
                            // loaded, unlike in `loadAssetAsync`.
                            if (!cacheBundle) release(assetManifest_.at(scenePath).assetBundle, false);
                            return true;
                        });
    }));
}

void AssetBundleLoader::unloadBundle(const std::string& bundleName, bool unloadDependencies) {
    if (!assetBundles_.contains(bundleName)) throw KeyNotFoundError("The bundle " + bundleName + " is not loaded");
    release(bundleName, unloadDependencies);
}

void AssetBundleLoader::release(const std::string& bundleName, bool withDependencies) {
    std::vector<std::string> names{bundleName};
    if (const auto* more = withDependencies ? assetBundleDependencies_.find(bundleName) : nullptr)
        names.insert(names.end(), more->begin(), more->end());
    for (const std::string& name : names) {
        Ref<engine::Bundle>* bundle = assetBundles_.find(name);
        if (!bundle) continue;
        (*bundle)->unload();
        // Both entries have to go. If the future stayed, the next `loadBundle` would hand out the
        // bundle that has just been unloaded.
        assetBundles_.remove(name);
        loadAssetBundleFutures_.remove(name);
        engine::Log::info("Bundle unloaded: " + name);
    }
}

void AssetBundleLoader::flush() {
    for (const auto& [name, bundle] : assetBundles_) bundle->unload();
    assetBundles_.clear();
    engine::Resources::unloadUnused();
    // Walks over a copy, because entries are removed on the way. Completed loads would hand out
    // unloaded bundles; running ones stay and enter their bundle into `assetBundles_` when they
    // finish.
    for (const auto& [name, load] : OrderedMap(loadAssetBundleFutures_))
        if (load->isCompleted()) loadAssetBundleFutures_.remove(name);
    engine::Log::info("All bundles unloaded");
}

}  // namespace TorqStage
