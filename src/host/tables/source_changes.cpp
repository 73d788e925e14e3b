/*
 * Tells whether the spreadsheets of a folder differ from what was last stored about them, by
 * comparing their list of names and a hash of each file's content with the preferences. One call
 * compares and stops at the first difference, which it logs; the other stores the present state.
 * Both derive their keys from the same folder name, so a difference keeps being reported until the
 * state is stored.
 */
#include "host/tables/source_changes.h"

#include <algorithm>
#include <boost/algorithm/string/erase.hpp>
#include <boost/uuid/detail/sha1.hpp>

#include "core/base64.h"
#include "engine/log.h"
#include "engine/preferences.h"

namespace TorqEngine {
namespace {

using engine::Log;
using engine::Preferences;

std::string hashOf(const std::string& file) {
    const std::string content = engine::Files::read(file);
    boost::uuids::detail::sha1 sha;
    sha.process_bytes(content.data(), content.size());
    unsigned int words[5];
    sha.get_digest(words);
    std::string bytes;
    // Each word is written highest byte first, whatever the machine's byte order: 0x01020304 adds
    // 1, 2, 3, 4. The five words make 20 bytes.
    for (const unsigned int word : words)
        for (const int shift : {24, 16, 8, 0}) bytes += static_cast<char>(word >> shift);
    return toBase64(bytes);
}

}  // namespace

// The path and the folder name are joined as they are, so excelPath must end in a slash.
SourceChanges::SourceChanges(const std::string& folderName, const std::string& byteFileName,
                             const std::string& excelPath)
    : folderName_(folderName),
      sourceFolder_(excelPath + folderName + "/"),
      prefix_("ExcelDataLoader_" + folderName + "_"),
      filesKey_(prefix_ + "Files"),
      outputKey_(prefix_ + "Output_" + byteFileName) {}

bool SourceChanges::isChanged(const Files& files) const {
    // The output's key is only tested for presence, so a byteFileName that was never marked counts
    // as changed even if the folder's files are known.
    if (!Preferences::has(filesKey_) || !Preferences::has(outputKey_)) {
        Log::info("No File List Record for: " + folderName_);
        return true;
    }
    // The order of the files counts too: "a.xlsx;b.xlsx" is not "b.xlsx;a.xlsx".
    if (Preferences::get(filesKey_) != joinedNames(files)) {
        Log::info("File List Changed: " + folderName_);
        return true;
    }
    return std::any_of(files.begin(), files.end(), [this](const auto& file) { return fileIsChanged(file); });
}

void SourceChanges::markChanges(const Files& files) const {
    const std::string names = joinedNames(files);
    Preferences::set(filesKey_, names);
    Preferences::set(outputKey_, names);
    for (const std::string& file : files) Preferences::set(prefix_ + relativeName(file), hashOf(file));
    Preferences::save();
}

// With the source folder "/Data/Items/", "/Data/Items/a.xlsx" becomes "a.xlsx".
std::string SourceChanges::relativeName(const std::string& file) const {
    return boost::erase_all_copy(file, sourceFolder_);
}

std::string SourceChanges::joinedNames(const Files& files) const {
    std::string names;
    for (const std::string& file : files) names += (names.empty() ? "" : ";") + relativeName(file);
    return names;
}

bool SourceChanges::fileIsChanged(const std::string& file) const {
    const std::string name = relativeName(file), key = prefix_ + name;
    if (!Preferences::has(key)) {
        Log::info("No File Hash Record for: " + name);
        return true;
    }
    if (Preferences::get(key) == hashOf(file)) return false;
    Log::info("File Changed: " + name);
    return true;
}

}  // namespace TorqEngine
