/*
 * Keeps the backend's accounts, leaderboards and title data as JSON files in one folder. The
 * constructor takes a lock on the folder before it reads anything, so processes that use the same
 * lock wait for each other. Callers then look up or add accounts in memory, and save() writes all
 * three files back. Uploaded files lie in a subfolder under plain numbers, which newFile() hands
 * out and ownFiles() insists on when accounts are loaded.
 */
#include "online/backend_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

#include "core/parse.h"
#include "core/random.h"
#include "engine/files.h"
#include "engine/log.h"
#include "host/json_util.h"

namespace Kelmar {
namespace {

using engine::Files;

int openLocked(const std::string& folder) {
    // Has to come first, as open() creates the lock file but not the folder around it.
    Files::makeFolder(folder + "/files");
    const int file = open((folder + "/lock").c_str(), O_CREAT | O_CLOEXEC | O_RDWR, 0600);
    // Blocks until whoever holds the lock has closed its file.
    if (file >= 0) flock(file, LOCK_EX);
    return file;
}

boost::json::value readFile(const std::string& path) {
    // A missing file gives null, which the constructor takes as nothing to load.
    return Files::exists(path) ? parseJson(Files::read(path)) : boost::json::value();
}

// One entry a line, for those who read and edit them.
void writeFile(const std::string& path, const boost::json::value& content) {
    std::string text;
    const auto add = [&](const std::string& line) { text += (text.empty() ? "" : ",\n") + line; };
    if (const auto* list = content.if_array())
        for (const auto& entry : *list) add(boost::json::serialize(entry));
    else
        for (const auto& entry : content.as_object())
            add(boost::json::serialize(entry.key()) + ": " + boost::json::serialize(entry.value()));
    // Empty content creates no file, but it does overwrite an existing one; otherwise removed
    // entries would be back at the next load.
    if (text.empty() && !Files::exists(path)) return;
    text = content.is_array() ? "[\n" + text + "\n]\n" : "{\n" + text + "\n}\n";
    // Unchanged text is not written again.
    if (!Files::exists(path) || Files::read(path) != text) Files::writeSafely(path, text);
}

// Those that the folder has named itself, with numbers. The accounts may have been edited by hand, and no other name
// may lead out of it.
BackendAccount::Texts ownFiles(const BackendAccount::Texts& files) {
    BackendAccount::Texts own;
    // "12" is kept; "", "a1" and "../12" are dropped with a warning.
    for (const auto& [name, file] : files)
        if (!file.empty() && file.find_first_not_of("0123456789") == std::string::npos)
            own[name] = file;
        else
            engine::Log::warning("The backend has no file \"" + file + "\"");
    return own;
}

template <class T>
boost::json::value jsonOf(const T& value) {
    // Goes through text, so that writeFile() gets a value whose entries it can put on separate
    // lines.
    return parseJson(JsonUtil::serialize(value));
}

}  // namespace

const std::string* BackendAccount::identity(const std::string& kind, const std::string& proof) const {
    // An identity is stored under its kind alone or under kind and proof: "Apple" or "Apple x",
    // both with the value "x". The second form leaves room for several identities of one kind.
    for (const auto& [key, known] : Identities)
        if (known == proof && (key == kind || key == kind + " " + proof)) return &key;
    return nullptr;
}

BackendFolder::Lock::Lock(const std::string& path) : file(openLocked(path)) {}
BackendFolder::Lock::~Lock() {
    // Closing the file also releases the lock.
    if (file >= 0) close(file);
}

BackendFolder::BackendFolder(const std::string& path) : path_(path), lock_(path) {
    const auto read = [&](const char* name, auto& into) {
        if (const auto found = readFile(path_ + name); !found.is_null()) readJson(into, found, JsonUtil::rules());
    };
    read("/accounts.json", accounts);
    for (BackendAccount& account : accounts) {
        account.Files = ownFiles(account.Files);
        account.Uploads = ownFiles(account.Uploads);
    }
    read("/leaderboards.json", leaderboards);
    // Its values are texts for whoever asks, but stand in the file as what they are.
    const auto titles = readFile(path_ + "/titleData.json");
    // Title data that is not a string becomes its JSON text: the number 5 is told as "5".
    if (const auto* entries = titles.if_object())
        for (const auto& entry : *entries)
            titleData[entry.key()] = entry.value().is_string() ? std::string(entry.value().as_string())
                                                               : boost::json::serialize(entry.value());
}

void BackendFolder::save() const {
    boost::json::object titles;
    for (const auto& [key, text] : titleData) {
        boost::system::error_code error;
        // The error code keeps parse() from throwing, as plain text is rarely valid JSON.
        auto value = boost::json::parse(text, error);
        // Only objects and arrays go back as JSON. The text 5 is written as the string "5", which
        // reads back as the same text.
        titles[key] = !error && value.is_structured() ? std::move(value) : boost::json::value(text);
    }
    writeFile(path_ + "/titleData.json", titles);
    writeFile(path_ + "/leaderboards.json", jsonOf(leaderboards));
    writeFile(path_ + "/accounts.json", jsonOf(accounts));
}

// The pointer leads into `accounts`, so do not hold on to it while accounts are added or removed.
BackendAccount* BackendFolder::findAccount(const std::string& playFabId) {
    const auto found = std::ranges::find(accounts, playFabId, &BackendAccount::PlayFabId);
    return found == accounts.end() ? nullptr : &*found;
}

BackendAccount* BackendFolder::findAccount(const std::string& kind, const std::string& proof) {
    const auto found =
        std::ranges::find_if(accounts, [&](const BackendAccount& account) { return account.identity(kind, proof); });
    return found == accounts.end() ? nullptr : &*found;
}

BackendAccount& BackendFolder::addAccount() {
    Random random("Backend");
    std::string id;
    // Draws 16 hexadecimal digits again until no account has that id.
    do {
        id.clear();
        for (int i = 0; i < 16; ++i) id += "0123456789ABCDEF"[random.below(16)];
    } while (findAccount(id));
    accounts.push_back({.PlayFabId = id});
    return accounts.back();
}

std::string BackendFolder::newFile() const {
    int last = 0;
    // Files "3" and "7" give "8", an empty folder gives "1", and names that are no numbers count
    // as 0. The remainder keeps `last` below INT32_MAX, so adding 1 cannot overflow.
    for (const std::string& name : Files::list(path_ + "/files"))
        last = std::max(last, parseInt(name).value_or(0) % INT32_MAX);
    // The name is not reserved: a second call before the file exists returns the same one.
    return std::to_string(last + 1);
}

}  // namespace Kelmar
