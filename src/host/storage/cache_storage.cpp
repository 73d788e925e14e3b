#include "host/storage/cache_storage.h"

#include <algorithm>
#include <filesystem>

#include "core/format_text.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/web.h"

namespace TorqStage::inline IO {
namespace {

using engine::Files;
using engine::Log;

std::string withVersion(const std::string& name, const std::string& version) {
    return version.empty() ? name : name + "." + version;
}

std::string folderOf(const std::string& path) { return path.substr(0, path.rfind('/')); }

// Only a file that is there whole replaces the others. One that can't be kept is fetched again next time.
void saveFile(const std::string& path, const FileBytes& bytes) {
    Log::info("Save file to cache: " + path);
    try {
        Files::makeFolder(folderOf(path));
        Files::writeSafely(path, bytes);
        for (const std::string& name : Files::list(folderOf(path))) {
            const std::string other = folderOf(path) + "/" + name;
            if (other != path && !std::filesystem::is_directory(other)) Files::remove(other);
        }
    } catch (...) {
        Log::exception(Exception::current());
    }
}

}  // namespace

FileFuture CacheStorageBase::download(const std::string& fullPath, CacheStorageDownloadPriority priority,
                                      Procedure<FileBytes> keep) {
    const auto waiting = std::ranges::find(pendingDownloadFiles_, fullPath, &CacheStorageFile::fullPath);
    File file;
    if (waiting == pendingDownloadFiles_.end()) {
        file = std::make_shared<CacheStorageFile>(CacheStorageFile{fullPath, priority, std::move(keep)});
    } else {
        file = *waiting;
        pendingDownloadFiles_.erase(waiting);
        if (file->priority < priority) {
            Log::info(formatText("Change download priority from {0} to {1}: {2}", file->priority, priority, fullPath));
            file->priority = priority;
        }
    }
    tryStartDownload(file);
    return file->downloadPromise.futureWithProgress();
}

void CacheStorageBase::tryStartDownload(const File& file) {
    const auto place = std::ranges::find_if(
        downloadingFiles_, [&](const File& other) { return !other || other->priority < file->priority; });
    if (place == downloadingFiles_.end()) return wait(file);
    if (const File other = std::exchange(*place, file)) {
        if (const auto request = other->httpRequest.lock()) request->abort();
        other->httpRequest.reset();
        wait(other);
    }
    webRequest(file);
}

void CacheStorageBase::wait(const File& file) {
    const auto behind = std::ranges::find_if(pendingDownloadFiles_,
                                             [&](const File& other) { return other->priority < file->priority; });
    pendingDownloadFiles_.insert(behind, file);
}

void CacheStorageBase::webRequest(const File& file) {
    Log::info("Start download file: " + file->fullPath);
    const auto request = std::make_shared<engine::WebRequest>(file->fullPath);
    file->httpRequest = request;
    file->downloadPromise.setProgressFn([request = file->httpRequest] {
        const auto running = request.lock();
        return running ? running->progress() : 0.0f;
    });
    request->send()->whenDone(
        [self = refTo(this), file, request = request.get()] { self->onDownloadFileFinished(file, *request); });
}

void CacheStorageBase::onDownloadFileFinished(const File& file, const engine::WebRequest& request) {
    if (file->httpRequest.lock().get() != &request) return Log::warning("Download file aborted: " + file->fullPath);
    const bool success = request.outcome() == engine::WebRequest::Outcome::Success;
    const FileBytes bytes = success ? request.bytes() : "";
    if (success) {
        file->keep(bytes);
        Log::info("Download file finished: " + file->fullPath);
    }
    std::ranges::replace(downloadingFiles_, file, File());
    if (!pendingDownloadFiles_.empty() &&
        (!cacheFull() || pendingDownloadFiles_.front()->priority > CacheStorageDownloadPriority::Prefetch)) {
        const File next = pendingDownloadFiles_.front();
        pendingDownloadFiles_.pop_front();
        tryStartDownload(next);
    }
    if (success) return file->downloadPromise.resolve(bytes);
    file->downloadPromise.reject(formatText("Download file failed: url={0}, responseCode={1}, error=\"{2}\"",
                                            file->fullPath, request.status(), request.errorText()));
}

std::string PersistentCacheStorage::getWebFullPath(const std::string& path, const std::string& version) const {
    return withVersion(path, version);
}

std::string PersistentCacheStorage::getFileFullPath(const std::string& path, const std::string& version) const {
    const std::string name = path.substr(path.rfind('/') + 1), stem = name.substr(0, name.find('.'));
    const std::string& data = engine::Paths::data();
    return engine::Paths::inside(cacheMainDirName_.empty() ? data : data + "/" + cacheMainDirName_,
                                 stem + "/" + withVersion(name, version));
}

CacheStatus PersistentCacheStorage::getCacheStatus(const std::string& path, const std::string& version) const {
    const std::string file = getFileFullPath(path, version);
    if (Files::exists(file)) return CacheStatus::Available;
    return Files::exists(folderOf(file)) ? CacheStatus::OutDated : CacheStatus::Unavailable;
}

Ref<Future<GetResult>> PersistentCacheStorage::getFile(const std::string& path, const std::string& version) {
    const CacheStatus status = getCacheStatus(path, version);
    const auto kept = [file = getFileFullPath(path, version)] {
        Log::info("Load file from cache: " + file);
        return FutureWithProgress<>::success(Files::map(file));
    };
    const FileFuture file = status == CacheStatus::Available
                                ? FutureWithProgress<>::exceptionToFailure(kept)
                                : downloadFile(path, version, CacheStorageDownloadPriority::RequestImmediately);
    return Future<>::success(GetResult{file, status});
}

void PersistentCacheStorage::prefetch(const std::string& path, const std::string& version) {
    if (getCacheStatus(path, version) != CacheStatus::Available)
        downloadFile(path, version, CacheStorageDownloadPriority::Prefetch);
}

FileFuture PersistentCacheStorage::downloadFile(const std::string& path, const std::string& version,
                                                CacheStorageDownloadPriority priority) {
    const auto keep = [file = getFileFullPath(path, version)](const FileBytes& bytes) { saveFile(file, bytes); };
    return download(getWebFullPath(path, version), priority, keep);
}

void PersistentConfigInfoCacheStorage::addContent(const std::string&, const std::string&, std::string_view, bool) {
    throw NotSupportedError("This storage is filled by its downloads");
}

Ref<Future<GetResult>> LocalPersistentCacheStorage::getFile(const std::string& path, const std::string& version) {
    const auto read = [&] { return getContent(path, version); };
    return Future<>::success(GetResult{FutureWithProgress<>::exceptionToFailure(read), CacheStatus::Available});
}

}  // namespace TorqStage::inline IO
