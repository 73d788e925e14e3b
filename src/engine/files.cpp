#include "engine/files.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <filesystem>
#include <map>

#include "core/process_wide.h"
#include "engine/log.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Folders {
    std::string content, streaming, data;
};
ProcessWide<Folders> folders;

ProcessWide<std::map<std::string, std::string>> unwritten;  // what the disk had no room for

[[noreturn]] void fail(const char* what, const std::string& path) {
    throw FileError(what, path, std::error_code(errno, std::generic_category()));
}

struct Descriptor {
    int number;
    ~Descriptor() {
        if (number >= 0) ::close(number);
    }
};

}  // namespace

FileError::FileError(const std::string& what, const std::string& path, std::error_code code)
    : Error(what + " " + path + ": " + code.message()), code(code) {}

bool FileError::diskFull() const { return code == std::errc::no_space_on_device || code.value() == EDQUOT; }

bool Files::exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

std::string Files::read(const std::string& path) {
    const Descriptor file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number < 0) fail("Cannot read", path);
    std::string bytes;
    const off_t size = ::lseek(file.number, 0, SEEK_END);
    if (size > 0) bytes.reserve(static_cast<std::size_t>(size) + 1);
    ::lseek(file.number, 0, SEEK_SET);
    char buffer[1 << 16];
    while (true) {
        const ssize_t count = ::read(file.number, buffer, sizeof buffer);
        if (count == 0) return bytes;
        if (count > 0)
            bytes.append(buffer, static_cast<std::size_t>(count));
        else if (errno != EINTR)
            fail("Cannot read", path);
    }
}

SharedBytes Files::map(const std::string& path) {
    const Descriptor file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number < 0) fail("Cannot read", path);
    const off_t end = ::lseek(file.number, 0, SEEK_END);
    if (end <= 0) return {};
    const auto size = static_cast<std::size_t>(end);
    void* bytes = ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file.number, 0);
    if (bytes == MAP_FAILED) return read(path);  // a folder of another kind of disk
    return {std::shared_ptr<const void>(bytes, [size](const void* at) { ::munmap(const_cast<void*>(at), size); }),
            {static_cast<const char*>(bytes), size}};
}

std::vector<std::string> Files::list(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
        names.push_back(at->path().filename().string());
    std::sort(names.begin(), names.end());
    return names;
}

void Files::remove(const std::string& path) {
    if (::unlink(path.c_str()) != 0 && errno != ENOENT) fail("Cannot remove", path);
}

void Files::makeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    if (error) throw FileError("Cannot make the folder", path, error);
}

void Files::write(const std::string& path, std::string_view bytes, bool synced) {
    const Descriptor file{::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644)};
    if (file.number < 0) fail("Cannot write", path);
    while (!bytes.empty()) {
        const ssize_t count = ::write(file.number, bytes.data(), bytes.size());
        if (count >= 0)
            bytes.remove_prefix(static_cast<std::size_t>(count));
        else if (errno != EINTR)
            fail("Cannot write", path);
    }
    if (synced && ::fsync(file.number) != 0) fail("Cannot write", path);
}

void Files::writeSynced(const std::string& path, std::string_view bytes) { write(path, bytes, true); }

void Files::replace(const std::string& from, const std::string& to) {
    if (::rename(from.c_str(), to.c_str()) != 0) fail("Cannot replace", to);
}

void Files::syncFolder(const std::string& folder) {
    const Descriptor names{::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (names.number >= 0) ::fsync(names.number);  // not every file system can
}

void Files::writeByRename(const std::string& path, std::string_view bytes, bool synced) {
    static std::atomic<unsigned> writes = 0;  // two threads may write one file
    const std::string temporary = path + ".new" + std::to_string(writes++ % 64);
    try {
        write(temporary, bytes, synced);
        replace(temporary, path);
    } catch (...) {
        ::unlink(temporary.c_str());
        throw;
    }
}

void Files::writeSafely(const std::string& path, std::string_view bytes) {
    writeByRename(path, bytes, true);
    syncFolder(fs::path(path).parent_path());
}

void Files::writeQuickly(const std::string& path, std::string_view bytes) { writeByRename(path, bytes, false); }

void Files::writeEventually(const std::string& path, std::string bytes, bool synced) {
    try {
        writeByRename(path, bytes, synced);
        unwritten->erase(path);
    } catch (const FileError& error) {
        if (!unwritten->contains(path)) Log::error(error.message());
        (*unwritten)[path] = std::move(bytes);
    }
}

void Files::writeUnwritten() {
    for (const auto& [path, bytes] : std::map(*unwritten)) writeEventually(path, bytes, false);
}

const std::string& Paths::content() { return folders->content; }
const std::string& Paths::streaming() { return folders->streaming; }
const std::string& Paths::data() { return folders->data; }

void Paths::set(std::string content, std::string data) { *folders = {content, content + "/streaming", data}; }

std::string Paths::inside(const std::string& folder, std::string_view name) {
    const fs::path path{name};
    const bool leaves = path.is_absolute() || name.empty() || name.find('\0') != std::string_view::npos ||
                        std::find(path.begin(), path.end(), fs::path("..")) != path.end();
    if (leaves) throw ArgumentError("The name \"" + std::string(name) + "\" leads out of its folder");
    return folder + "/" + std::string(name);
}

}  // namespace engine
