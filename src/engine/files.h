#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "core/errors.h"
#include "core/shared_bytes.h"

namespace engine {

using namespace TorqEngine;

// A file could not be read or written. `code` tells a full disk from everything else.
struct FileError : Error {
    FileError(const std::string& what, const std::string& path, std::error_code code);
    bool diskFull() const;

    std::error_code code;
};

// Files of the player and of the game. May be used from any thread. Everything throws `FileError`.
class Files {
public:
    static bool exists(const std::string& path);
    static std::string read(const std::string& path);
    // The same without a copy, for large files that are only ever replaced as a whole.
    static SharedBytes map(const std::string& path);
    // The names in a folder, sorted; none when there is no such folder.
    static std::vector<std::string> list(const std::string& folder);
    static void remove(const std::string& path);  // harmless when it isn't there
    static void makeFolder(const std::string& path);

    // Returns when the bytes are on the disk.
    static void writeSynced(const std::string& path, std::string_view bytes);
    // Renames `from` over `to`: at any moment one of the two versions is there, whole.
    static void replace(const std::string& from, const std::string& to);
    // Returns when the folder's names are on the disk as they are now, too.
    static void syncFolder(const std::string& folder);
    // All three, by way of a temporary name: the old file stays when writing fails.
    static void writeSafely(const std::string& path, std::string_view bytes);
    // The same without waiting for the disk: safe when the program dies, not when the power does.
    static void writeQuickly(const std::string& path, std::string_view bytes);

    // Never fails: what can't be written now is written as soon as there is room. Main thread only.
    static void writeEventually(const std::string& path, std::string bytes, bool synced);

private:
    friend class Engine;
    static void writeUnwritten();
    static void write(const std::string& path, std::string_view bytes, bool synced);
    static void writeByRename(const std::string& path, std::string_view bytes, bool synced);
};

// Where files lie.
class Paths {
public:
    static const std::string& content();    // shipped
    static const std::string& streaming();  // the part of it that is read by address
    static const std::string& data();       // the player's folder, the only one that is written

    // A file below a folder; names from outside that would lead out of it are refused.
    static std::string inside(const std::string& folder, std::string_view name);

private:
    friend class Engine;
    static void set(std::string content, std::string data);
};

}  // namespace engine
