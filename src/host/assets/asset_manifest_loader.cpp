#include "host/assets/asset_manifest_loader.h"

#include "core/extensions/string_extension_methods.h"
#include "engine/log.h"
#include "host/loading.h"

namespace TorqStage {

Ref<engine::BundleManifest> AssetManifestLoader::manifestIn(const Ref<engine::Bundle>& mainBundle) {
    if (!mainBundle) throw FormatError("The main bundle cannot be read");
    const auto manifest = mainBundle->load<engine::BundleManifest>("assetbundlemanifest");
    mainBundle->unload();
    if (!manifest) throw FormatError("The main bundle has no manifest");
    return manifest;
}

Ref<FutureWithProgress<Ref<engine::BundleManifest>>> AssetManifestLoader::getMainManifest(
    const Ref<IAssetStorage>& assetStorage, const std::string& mainBundleName) {
    if (mainManifest_) return FutureWithProgress<>::success(mainManifest_);
    return assetStorage->getContent(mainBundleName, "")
        ->flatmap([](const FileBytes& bytes) { return futureOf(engine::Bundle::decode(bytes)); })
        ->flatmap(attempt(&manifestIn));
}

Ref<FutureWithProgress<bool>> AssetManifestLoader::initialize(const Ref<IAssetStorage>& assetStorage,
                                                              const std::string& mainBundleName) {
    manifests_.clear();
    assetPath2BundleDict_.clear();
    bundleVersions_.clear();
    const auto self = refTo(this);
    return getMainManifest(assetStorage, mainBundleName)
        ->flatmap(attempt([self, assetStorage](const Ref<engine::BundleManifest>& main) {
            engine::Log::info(main->name());
            engine::Log::info(StringExtensionMethods::join(main->bundles(), ", "));
            self->mainManifest_ = main;
            std::vector<Ref<FutureWithProgress<AssetManifest>>> all;
            for (const std::string& name : main->bundles())
                all.push_back(
                    assetStorage->getContent(name + ".manifest", "")->flatmap(attempt([name](const FileBytes& bytes) {
                        AssetManifest manifest = AssetManifest::fromText(bytes);
                        manifest.bundleName = name;
                        return manifest;
                    })));
            return FutureWithProgress<>::sequence(all);
        }))
        ->flatmap(attempt([self](const std::vector<AssetManifest>& manifests) {
            for (const AssetManifest& manifest : manifests) {
                self->manifests_.add(manifest.bundleName, manifest);
                self->bundleVersions_.add(manifest.bundleName, 0);
                for (const std::string& path : manifest.assetPaths)
                    self->assetPath2BundleDict_.add(path, manifest.bundleName);
            }
            return true;
        }));
}

std::vector<std::string> AssetManifestLoader::getAllAssetBundleNames() const {
    std::vector<std::string> names;
    for (const auto& [name, manifest] : manifests_) names.push_back(name);
    return names;
}

}  // namespace TorqStage
