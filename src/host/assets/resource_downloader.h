#pragma once

#include "engine/routine.h"
#include "futures/future.h"
#include "host/assets/asset_manifest_loader.h"

namespace TorqStage {

// Downloads bundles from a server and knows from their manifests what each of them holds. The server has them side by
// side with their ".manifest" texts, and one main bundle that lists them all. Versions that have come stay on the
// device.
class ResourceDownloaderBase : public Object {
public:
    // A file's name, what has come of it, and all its bytes; 0 when the server doesn't say.
    using DownloadProgress = Procedure<std::string, std::uint64_t, std::uint64_t>;

    void registerOnProgress(DownloadProgress action) { downloadProgress_ = std::move(action); }
    void unregisterOnProgress() { downloadProgress_ = {}; }
    // The bundles that `beginDownload` fetches; without a list it fetches all.
    void setMinimumRequiredAssets(std::vector<std::string> assets) { minReq_ = std::move(assets); }
    Ref<Future<bool>> beginDownload();       // once
    bool inited() const { return inited_; }  // the manifests have been read

protected:
    using BundleRef = Ref<engine::Bundle>;

    // Reads all manifests, to be called first. The address ends with its slash.
    Ref<Future<bool>> initAndCheckAssets(const std::string& assetUrl, const std::string& mainBundleName,
                                         bool keepOnlyMostRecent);
    Ref<Future<bool>> downloadBundle(const std::string& bundleName);
    // One after the other.
    Ref<Future<bool>> downloadMultipleBundles(const std::vector<std::string>& bundleNames);

    // As the bundle's manifest says.
    engine::Hash128 getHash(const std::string& bundleName) const {
        return engine::Hash128::parse(manifests_.at(bundleName).assetFileHash);
    }
    std::uint32_t getCrc(const std::string& bundleName) const { return manifests_.at(bundleName).crc; }
    const engine::BundleManifest& mainManifest() const { return *mainManifest_; }
    const OrderedMap<std::string, std::string>& assetName2BundleDict() const { return assetName2BundleDict_; }
    const OrderedMap<std::string, std::string>& assetPath2BundleDict() const { return assetPath2BundleDict_; }
    const OrderedMap<std::string, BundleRef>& assetBundles() const { return assetBundles_; }  // that are loaded

private:
    using Self = Ref<ResourceDownloaderBase>;

    static engine::Routine download(Self self, std::string path, Promise<BundleRef> dlPromise, bool caching);
    static engine::Routine routineQueue(Self self, std::vector<std::string> bundleNames);
    Ref<Future<Ref<engine::BundleManifest>>> getMainManifest(const std::string& mainBundleName);
    Ref<Future<AssetManifest>> getManifest(const std::string& manifestName) const;
    void add(const AssetManifest& manifest);

    Ref<engine::BundleManifest> mainManifest_;
    OrderedMap<std::string, AssetManifest> manifests_;
    OrderedMap<std::string, std::string> assetName2BundleDict_;  // the first bundle that has one of this name
    OrderedMap<std::string, std::string> assetPath2BundleDict_;
    OrderedMap<std::string, BundleRef> assetBundles_;
    OrderedMap<std::string, Promise<BundleRef>> activeDownloads_;
    std::optional<std::vector<std::string>> minReq_;
    std::string assetPath_;
    bool inited_ = false, downloadBegan_ = false;
    DownloadProgress downloadProgress_;
};

}  // namespace TorqStage
