#pragma once

#include <deque>

#include "host/storage/asset_storage.h"

namespace engine {
class WebRequest;
}

namespace TorqStage::inline IO {

using namespace TorqEngine;

enum class CacheStorageDownloadPriority { Prefetch, RequestImmediately };
BOOST_DESCRIBE_ENUM(CacheStorageDownloadPriority, Prefetch, RequestImmediately)

// Downloads a few files at a time. The others wait, those asked for before those fetched in advance. A file that is
// asked for takes the place of a prefetch, which begins anew later.
class CacheStorageBase : public Object, public ICacheStorage {
public:
    explicit CacheStorageBase(int maxConcurrentDownload)
        : downloadingFiles_(static_cast<std::size_t>(maxConcurrentDownload)) {}

protected:
    // Whoever asks for a file that waits shares its download. `keep` gets the bytes before everybody else.
    FileFuture download(const std::string& fullPath, CacheStorageDownloadPriority priority, Procedure<FileBytes> keep);

private:
    struct CacheStorageFile {
        std::string fullPath;
        CacheStorageDownloadPriority priority;
        Procedure<FileBytes> keep;
        PromiseWithProgress<FileBytes> downloadPromise{};
        std::weak_ptr<engine::WebRequest> httpRequest{};  // while it downloads
    };
    using File = std::shared_ptr<CacheStorageFile>;

    void tryStartDownload(const File& file);
    void wait(const File& file);
    void webRequest(const File& file);
    void onDownloadFileFinished(const File& file, const engine::WebRequest& request);

    std::vector<File> downloadingFiles_;  // by place; none in a free one
    std::deque<File> pendingDownloadFiles_;
};

// Keeps what it has downloaded in the player's folder, in its newest version. Files share a folder by their names up to
// the first point, and a new one there replaces the others.
class PersistentCacheStorage : public CacheStorageBase {
public:
    // Without a name it lies in the player's folder itself.
    PersistentCacheStorage(std::string cacheMainDirName, int maxConcurrentDownload)
        : CacheStorageBase(maxConcurrentDownload), cacheMainDirName_(std::move(cacheMainDirName)) {}
    bool cacheFull() const override { return false; }
    Ref<Future<GetResult>> getFile(const std::string& path, const std::string& version) override;
    void prefetch(const std::string& path, const std::string& version) override;

protected:
    CacheStatus getCacheStatus(const std::string& path, const std::string& version) const;
    virtual std::string getWebFullPath(const std::string& path, const std::string& version) const;

private:
    std::string getFileFullPath(const std::string& path, const std::string& version) const;
    FileFuture downloadFile(const std::string& path, const std::string& version, CacheStorageDownloadPriority priority);

    std::string cacheMainDirName_;
};

// The same for files below one address, such as tables.
class PersistentConfigInfoCacheStorage final : public PersistentCacheStorage, public IAssetStorage {
public:
    PersistentConfigInfoCacheStorage(std::string cacheMainDirName, std::string root)
        : PersistentCacheStorage(std::move(cacheMainDirName), 4), root_(std::move(root)) {}
    FileFuture getContent(const std::string& path, const std::string& version) override {
        return getFile(path, version)->value().file;
    }
    void addContent(const std::string&, const std::string&, std::string_view, bool) override;
    bool exists(const std::string& path, const std::string& version) const override {
        return getCacheStatus(path, version) == CacheStatus::Available;
    }

private:
    std::string getWebFullPath(const std::string& path, const std::string& version) const override {
        return root_ + PersistentCacheStorage::getWebFullPath(path, version);
    }

    std::string root_;
};

// The files of a folder by their full names, whatever version is asked for.
class LocalPersistentCacheStorage final : public DiskStorage, public ICacheStorage {
public:
    using DiskStorage::DiskStorage;
    bool cacheFull() const override { return false; }
    Ref<Future<GetResult>> getFile(const std::string& path, const std::string& version) override;
    void prefetch(const std::string&, const std::string&) override {}

private:
    std::string getFullNameOfFile(const std::string& path, const std::string&) const override { return path; }
};

}  // namespace TorqStage::inline IO
