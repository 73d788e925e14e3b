#pragma once

#include "core/ordered_map.h"
#include "engine/bundle_manifest.h"
#include "host/assets/asset_manifest.h"
#include "host/storage/asset_storage.h"

namespace TorqStage {

// Learns once, at boot, which bundles there are, what each holds and what it needs.
class AssetManifestLoader : public Object {
public:
    // Reads the main bundle and then every bundle's text manifest. True when all tables are filled.
    Ref<FutureWithProgress<bool>> initialize(const Ref<IAssetStorage>& assetStorage, const std::string& mainBundleName);

    engine::Hash128 getHash(const std::string& bundleName) const {
        return engine::Hash128::parse(manifests_.at(bundleName).assetFileHash);
    }
    std::vector<std::string> getAllDependencies(const std::string& bundleName) const {
        return mainManifest_->dependencies(bundleName, true);
    }
    std::vector<std::string> getAllAssetBundleNames() const;
    // Counts, from 0, how often a bundle has been reported as updated.
    int getAssetBundleVersion(const std::string& bundleName) const { return bundleVersions_.at(bundleName); }
    void updateAssetBundleVersions(const std::vector<std::string>& updatedBundles) {
        for (const std::string& name : updatedBundles) ++bundleVersions_.at(name);
    }
    // Asset path, with its ending, to the bundle that holds it.
    const OrderedMap<std::string, std::string>& assetPath2BundleDict() const { return assetPath2BundleDict_; }

    // What the main bundle is there for. Lets go of the bundle.
    static Ref<engine::BundleManifest> manifestIn(const Ref<engine::Bundle>& mainBundle);

private:
    Ref<FutureWithProgress<Ref<engine::BundleManifest>>> getMainManifest(const Ref<IAssetStorage>& assetStorage,
                                                                         const std::string& mainBundleName);

    OrderedMap<std::string, AssetManifest> manifests_;
    Ref<engine::BundleManifest> mainManifest_;  // kept over later calls
    OrderedMap<std::string, std::string> assetPath2BundleDict_;
    OrderedMap<std::string, int> bundleVersions_;
};

}  // namespace TorqStage
