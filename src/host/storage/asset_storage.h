#pragma once

#include <set>

#include "core/ordered_map.h"
#include "engine/bundle.h"
#include "futures/future_with_progress.h"

namespace TorqEngine::inline IO {

using FileBytes = SharedBytes;
using FileFuture = Ref<FutureWithProgress<FileBytes>>;

// A store of files, read by path and version text.
class IAssetStorage {
public:
    virtual ~IAssetStorage() = default;
    virtual FileFuture getContent(const std::string& path, const std::string& version) = 0;
    virtual void addContent(const std::string& path, const std::string& version, std::string_view bytes,
                            bool overwrite) = 0;
    virtual bool exists(const std::string& path, const std::string& version) const = 0;
};

// "root/path", or "root/name=version.ending" with a version, which drops the path's folders. Names that lead out of the
// root are refused.
std::string fullNameOfFile(const std::string& root, const std::string& path, const std::string& version);

// A folder on the device, looked through once; afterwards it knows what was added through it.
class DiskStorage : public Object, public IAssetStorage {
public:
    explicit DiskStorage(std::string root);
    FileFuture getContent(const std::string& path, const std::string& version) override;
    void addContent(const std::string& path, const std::string& version, std::string_view bytes,
                    bool overwrite) override;
    bool exists(const std::string& path, const std::string& version) const override {
        return exists(getFullNameOfFile(path, version));
    }
    bool exists(const std::string& fullName) const;

protected:
    virtual std::string getFullNameOfFile(const std::string& path, const std::string& version) const {
        return fullNameOfFile(root_, path, version);
    }
    virtual void writeContent(const std::string& fullName, std::string_view bytes);

private:
    void retrieveKeys(const std::string& path);
    void addRecord(const std::string& key);

    std::set<std::string> fileNames_;
    std::string root_;
};

// The same, keeping in memory what was written.
class CachedDiskStorage final : public DiskStorage {
public:
    using DiskStorage::DiskStorage;
    FileFuture getContent(const std::string& path, const std::string& version) override;

private:
    void writeContent(const std::string& fullName, std::string_view bytes) override;
    std::map<std::string, FileBytes> fileCache_;
};

// Files below an address; read only.
class WebStorage : public IAssetStorage {
public:
    explicit WebStorage(std::string root) : root_(std::move(root)) {}
    FileFuture getContent(const std::string& path, const std::string& version) override;
    void addContent(const std::string&, const std::string&, std::string_view, bool) override;
    bool exists(const std::string&, const std::string&) const override;

protected:
    virtual std::string getFullNameOfFile(const std::string& path, const std::string& version) const {
        return fullNameOfFile(root_, path, version);
    }

private:
    std::string root_;
};

// A storage that has nothing.
class DummyAssetStorage final : public IAssetStorage {
public:
    DummyAssetStorage();
    FileFuture getContent(const std::string&, const std::string&) override { return notSupported_; }
    void addContent(const std::string&, const std::string&, std::string_view, bool) override;
    bool exists(const std::string&, const std::string&) const override { return true; }

private:
    FileFuture notSupported_;
};

// The texts inside one loaded bundle.
class AssetBundleStorage final : public IAssetStorage {
public:
    explicit AssetBundleStorage(Ref<engine::Bundle> bundle);
    std::string getFullAssetName(const std::string& filename) const { return path_ + "/" + filename; }
    FileFuture getContent(const std::string& filename, const std::string& version) override;
    void addContent(const std::string&, const std::string&, std::string_view, bool) override;
    bool exists(const std::string&, const std::string&) const override;

private:
    Ref<engine::Bundle> bundle_;
    std::string path_;
};

enum class CacheStatus { Unavailable, OutDated, Available, InMemory };
BOOST_DESCRIBE_ENUM(CacheStatus, Unavailable, OutDated, Available, InMemory)

// What a download cache held when it was asked, and the file, now or once it has come.
struct GetResult {
    FileFuture file;
    CacheStatus status = CacheStatus::Unavailable;
};

class ICacheStorage {
public:
    virtual ~ICacheStorage() = default;
    virtual bool cacheFull() const = 0;
    // Succeeds at once; the file in the result may fail.
    virtual Ref<Future<GetResult>> getFile(const std::string& path, const std::string& version) = 0;
    virtual void prefetch(const std::string& path, const std::string& version) = 0;
};

// Fetches the given address itself, every time anew: for files that lie beside the game.
class LocalWebPersistentCacheStorage final : public ICacheStorage {
public:
    bool cacheFull() const override { return false; }
    Ref<Future<GetResult>> getFile(const std::string& path, const std::string& version) override;
    void prefetch(const std::string&, const std::string&) override {}
};

}  // namespace TorqEngine::inline IO
