#include "host/assets/resource_downloader.h"

#include "core/extensions/action_extension.h"
#include "core/parse.h"
#include "engine/bundle_cache.h"
#include "engine/log.h"
#include "engine/web.h"
#include "host/executor.h"
#include "host/loading.h"

namespace TorqStage {
namespace {

using engine::Log;
using engine::Wait;
using engine::WebRequest;

// Five attempts, with 1, 2, 4 and 8 seconds between them.
engine::Routine fetchManifest(std::string url, std::string bundleName, Promise<AssetManifest> promise,
                              std::shared_ptr<float> pause, std::shared_ptr<RetrySupport> retry) {
    const auto request = std::make_shared<WebRequest>(url);
    co_yield Wait::on(request->send());
    const Validation<AssetManifest> outcome([&] {
        if (!request->errorText().empty()) throw Error(request->errorText());
        AssetManifest manifest = AssetManifest::fromText(request->bytes());
        manifest.bundleName = bundleName;
        return manifest;
    });
    if (!outcome.hasException() || *pause > 8) {
        promise.completeWith(outcome);
    } else {
        retry->requestRetry(*pause);
        *pause *= 2;
    }
}

}  // namespace

Ref<Future<bool>> ResourceDownloaderBase::initAndCheckAssets(const std::string& assetUrl,
                                                             const std::string& mainBundleName,
                                                             bool keepOnlyMostRecent) {
    assetPath_ = assetUrl;
    Log::info("Checking for asset updates");
    const auto self = refTo(this);
    return getMainManifest(mainBundleName)
        ->flatmap(attempt([self](const Ref<engine::BundleManifest>& main) {
            self->mainManifest_ = main;
            std::vector<Ref<Future<AssetManifest>>> manifests;
            for (const std::string& name : main->bundles()) manifests.push_back(self->getManifest(name));
            return Future<>::sequence(manifests);
        }))
        ->flatmap([self, keepOnlyMostRecent](const std::vector<AssetManifest>& manifests) {
            return Validation<bool>([&] {
                for (const AssetManifest& manifest : manifests) {
                    self->add(manifest);
                    if (keepOnlyMostRecent)
                        engine::BundleCache::keepOnly(manifest.bundleName, self->getHash(manifest.bundleName));
                }
                return self->inited_ = true;
            });
        });
}

Ref<Future<Ref<engine::BundleManifest>>> ResourceDownloaderBase::getMainManifest(const std::string& mainBundleName) {
    if (mainManifest_) return Future<>::success(mainManifest_);
    const Promise<BundleRef> promise;
    RoutineExecutor::instance()->execute(download(refTo(this), assetPath_ + mainBundleName, promise, false));
    return promise.future()->flatmap([](const BundleRef& bundle) {
        return Validation<Ref<engine::BundleManifest>>([&] { return AssetManifestLoader::manifestIn(bundle); });
    });
}

Ref<Future<AssetManifest>> ResourceDownloaderBase::getManifest(const std::string& manifestName) const {
    const Promise<AssetManifest> promise;
    const auto attempt = [url = assetPath_ + manifestName + ".manifest", manifestName, promise,
                          pause = std::make_shared<float>(1.0f)](const std::shared_ptr<RetrySupport>& retry) {
        return fetchManifest(url, manifestName, promise, pause, retry);
    };
    RoutineExecutor::instance()->executeWithRetry(attempt);
    return promise.future();
}

void ResourceDownloaderBase::add(const AssetManifest& manifest) {
    manifests_.add(manifest.bundleName, manifest);
    for (const std::string& name : manifest.assetNames)
        if (!assetName2BundleDict_.contains(name)) assetName2BundleDict_.add(name, manifest.bundleName);
    for (const std::string& path : manifest.assetPaths) assetPath2BundleDict_.add(path, manifest.bundleName);
}

engine::Routine ResourceDownloaderBase::download(Self self, std::string path, Promise<BundleRef> dlPromise,
                                                 bool caching) {
    Log::info("Downloading bundle: " + path);
    const auto head = std::make_shared<WebRequest>(path);
    head->method = "HEAD";
    co_yield Wait::on(head->send());
    const auto totalBytes = static_cast<std::uint64_t>(parseInteger(head->replyHeader("Content-Length")).value_or(0));
    const std::string name = path.substr(path.rfind('/') + 1);
    const auto request = std::make_shared<WebRequest>(path);
    Ref<engine::Load<engine::Bundle>> load;
    try {
        const auto hash = caching ? self->getHash(name) : engine::Hash128();
        load = engine::BundleCache::fetch(path, hash, request);
    } catch (...) {
        dlPromise.reject(Exception::current());
        co_return;
    }
    while (!load->done()) {
        ActionExtension::dispatch(self->downloadProgress_, name, std::uint64_t{request->received()}, totalBytes);
        co_yield Wait::frame();
    }
    if (load->error()) {
        dlPromise.reject(load->error());
    } else if (!load->result()) {
        dlPromise.reject("The bundle " + name + " cannot be read");
    } else {
        ActionExtension::dispatch(self->downloadProgress_, name, totalBytes, totalBytes);
        dlPromise.resolve(load->result());
    }
}

engine::Routine ResourceDownloaderBase::routineQueue(Self self, std::vector<std::string> bundleNames) {
    Log::info("Queued downloads: " + toText(bundleNames.size()));
    for (const std::string& name : bundleNames) {
        Log::info("Processing queued downloads");
        const Promise<BundleRef> promise = self->activeDownloads_.at(name);
        RoutineExecutor::instance()->execute(download(self, self->assetPath_ + name, promise, true));
        while (!promise.isCompleted()) co_yield Wait::frame();
    }
}

Ref<Future<bool>> ResourceDownloaderBase::downloadBundle(const std::string& bundleName) {
    if (activeDownloads_.contains(bundleName)) Log::info("Required bundle is already downloading, please be patient.");
    return downloadMultipleBundles({bundleName});
}

Ref<Future<bool>> ResourceDownloaderBase::downloadMultipleBundles(const std::vector<std::string>& bundleNames) {
    std::vector<Ref<Future<BundleRef>>> all;
    std::vector<std::string> queued;
    for (const std::string& name : bundleNames) {
        if (!activeDownloads_.contains(name)) {
            queued.push_back(name);
            activeDownloads_.add(name, {});
            // Its routine holds this until then.
            activeDownloads_.at(name).future()->onComplete([this, name](const Validation<BundleRef>& outcome) {
                outcome.hasException() ? Log::error("Download failed: " + name)
                                       : assetBundles_.set(name, outcome.value());
                activeDownloads_.remove(name);
            });
        }
        all.push_back(activeDownloads_.at(name).future());
    }
    if (!queued.empty()) RoutineExecutor::instance()->execute(routineQueue(refTo(this), queued));
    return Future<>::sequence(all)->map([](const auto&) { return true; });
}

Ref<Future<bool>> ResourceDownloaderBase::beginDownload() {
    if (std::exchange(downloadBegan_, true))
        throw InvalidOperationError("Begin download should not be called more than once!");
    if (minReq_) return downloadMultipleBundles(*std::exchange(minReq_, {}));
    std::vector<std::string> all;
    for (const auto& [name, manifest] : manifests_) all.push_back(name);
    return downloadMultipleBundles(all);
}

}  // namespace TorqStage
