#include "host/storage/asset_storage.h"

#include <algorithm>
#include <filesystem>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/web.h"
#include "host/loading.h"

namespace TorqEngine::inline IO {
namespace {

namespace fs = std::filesystem;
using TorqStage::futureOf;

std::string withSlashes(std::string name) {
    std::replace(name.begin(), name.end(), '\\', '/');
    return name;
}

FileFuture read(const std::string& address) {
    return futureOf(engine::UrlLoader::start(address), [](engine::UrlLoader& loader) {
        if (!loader.errorText().empty()) {
            engine::Log::error(loader.errorText());
            throw Error(loader.errorText());
        }
        return loader.bytes();
    });
}

[[noreturn]] void notSupported() { throw NotSupportedError("This storage can only be read"); }
[[noreturn]] void notImplemented() { throw NotImplementedError("Nothing has needed this yet"); }

}  // namespace

std::string fullNameOfFile(const std::string& root, const std::string& path, const std::string& version) {
    if (version.empty()) return engine::Paths::inside(root, path);
    const fs::path file(path);
    return engine::Paths::inside(root, file.stem().string() + "=" + version + file.extension().string());
}

DiskStorage::DiskStorage(std::string root) : root_(std::move(root)) {
    engine::Files::makeFolder(root_);
    retrieveKeys(root_);
}

void DiskStorage::retrieveKeys(const std::string& path) {
    engine::Log::info("retrive file form " + path);
    std::vector<std::string> folders;
    for (const std::string& name : engine::Files::list(path)) {
        const std::string full = path + "/" + name;
        fs::is_directory(full) ? folders.push_back(full) : addRecord(full);
    }
    for (const std::string& folder : folders) retrieveKeys(folder);
}

void DiskStorage::addRecord(const std::string& key) {
    if (!fileNames_.insert(withSlashes(key)).second) engine::Log::error(" WTF, how come it hv same name");
}

bool DiskStorage::exists(const std::string& fullName) const { return fileNames_.contains(withSlashes(fullName)); }

FileFuture DiskStorage::getContent(const std::string& path, const std::string& version) {
    const std::string name = getFullNameOfFile(path, version);
    if (!exists(name))
        return FutureWithProgress<>::failure<FileBytes>("cant retrive file from this storage " + toString() + ": " +
                                                        name);
    return FutureWithProgress<>::success(engine::Files::map(name));
}

void DiskStorage::addContent(const std::string& path, const std::string& version, std::string_view bytes,
                             bool overwrite) {
    const std::string name = getFullNameOfFile(path, version);
    const bool known = exists(name);
    if (known && !overwrite) return engine::Log::error("file has already in the content");
    writeContent(name, bytes);
    if (!known) addRecord(name);
}

void DiskStorage::writeContent(const std::string& fullName, std::string_view bytes) {
    engine::Files::makeFolder(fs::path(fullName).parent_path().string());
    engine::Files::writeSafely(fullName, bytes);
}

FileFuture CachedDiskStorage::getContent(const std::string& path, const std::string& version) {
    const auto kept = fileCache_.find(getFullNameOfFile(path, version));
    return kept == fileCache_.end() ? DiskStorage::getContent(path, version)
                                    : FutureWithProgress<>::success(kept->second);
}

void CachedDiskStorage::writeContent(const std::string& fullName, std::string_view bytes) {
    DiskStorage::writeContent(fullName, bytes);
    fileCache_[fullName] = std::string(bytes);
}

FileFuture WebStorage::getContent(const std::string& path, const std::string& version) {
    return FutureWithProgress<>::exceptionToFailure([&] { return read(getFullNameOfFile(path, version)); });
}
void WebStorage::addContent(const std::string&, const std::string&, std::string_view, bool) { notSupported(); }
bool WebStorage::exists(const std::string&, const std::string&) const { notSupported(); }

DummyAssetStorage::DummyAssetStorage()
    : notSupported_(FutureWithProgress<>::failure<FileBytes>(Exception(NotSupportedError("no disk access")))) {}
void DummyAssetStorage::addContent(const std::string&, const std::string&, std::string_view, bool) { notImplemented(); }

AssetBundleStorage::AssetBundleStorage(Ref<engine::Bundle> bundle) : bundle_(std::move(bundle)) {
    const auto names = bundle_->names();
    if (!names.empty()) path_ = fs::path(names.front()).parent_path().string();
}

FileFuture AssetBundleStorage::getContent(const std::string& filename, const std::string&) {
    return futureOf(bundle_->loadAsync<engine::TextAsset>(getFullAssetName(filename)),
                    [](engine::Load<engine::TextAsset>& load) {
                        if (!load.result()) throw Error("Asset load failure!");
                        return FileBytes(load.result()->text);
                    });
}
void AssetBundleStorage::addContent(const std::string&, const std::string&, std::string_view, bool) {
    notImplemented();
}
bool AssetBundleStorage::exists(const std::string&, const std::string&) const { notImplemented(); }

Ref<Future<GetResult>> LocalWebPersistentCacheStorage::getFile(const std::string& path, const std::string&) {
    return Future<>::success(GetResult{read(path), CacheStatus::Available});
}

}  // namespace TorqEngine::inline IO
