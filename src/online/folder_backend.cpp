/*
 * Plays the backend on this machine: each request waits until `OutsideWorld` lets it be answered,
 * then opens the folder, works on the accounts in memory and saves them. `call` does this for all
 * requests, `callAs` first finds the account of the session, and the public methods supply the
 * work. An exception in the work skips the save. The contents of files go another way: `addressOf`
 * gives out addresses, and reads and writes at these reach `transfer` without the folder being
 * opened. An upload is therefore begun, written to its address, and then finalized or aborted.
 */
#include "online/folder_backend.h"

#include "core/random.h"
#include "engine/files.h"
#include "engine/preferences.h"
#include "engine/web.h"
#include "online/cloud_scripts.h"
#include "online/outside_world.h"

namespace Kelmar {
namespace {

using engine::Files;
using engine::Web;
using enum PlayFabErrorCode;
using Texts = IBackend::Texts;
using Keys = std::vector<std::string>;

constexpr char scheme[] = "backend://";

// Asked anew for every request, so a changed setting counts from the next one; addresses given out
// before still lead to the old folder.
std::string folderPath() {
    const std::string chosen = engine::Settings::get("backend.folder");
    return chosen.empty() ? engine::Paths::data() + "/backend" : chosen;
}

DateTime serverTime() { return WallClock::now() + OutsideWorld::instance()->clockAhead; }

// Keys without a text are left out of the answer, not returned empty.
Texts chosen(const Texts& all, const Keys& keys) {
    Texts found;
    for (const std::string& key : keys)
        if (const std::string* text = all.find(key)) found[key] = *text;
    return found;
}

PlayFabInfo infoOf(const BackendAccount& account, const Keys& dataKeys) {
    PlayFabInfo info;
    // Further devices are kept under kind and id, which is no enumerator's name, so they are
    // passed over and their kind is listed once, for the first device.
    for (const auto& [kind, proof] : account.Identities)
        if (const auto known = enumerationOf<PlayFabIdentity::Kind>().valueOf(kind))
            info.linked.push_back(static_cast<PlayFabIdentity::Kind>(*known));
    info.displayName = account.DisplayName;
    info.readOnlyData = chosen(account.ReadOnlyData, dataKeys);
    return info;
}

// The best first; of equals, whoever came first.
IBackend::Leaderboard ranking(BackendFolder& folder, const std::string& name) {
    IBackend::Leaderboard entries;
    if (const auto* scores = folder.leaderboards.find(name))
        for (const auto& [id, score] : *scores) {
            // A score may outlast its account; it then keeps its place, without a name.
            const BackendAccount* player = folder.findAccount(id);
            entries.push_back({id, player ? player->DisplayName : "", 0, score});
        }
    std::ranges::stable_sort(entries, std::greater(), &PlayFabLeaderboardEntry::StatValue);
    // Positions count from 0, and equals don't share one: scores of 5, 9 and 9 become 9 at 0, 9 at
    // 1 and 5 at 2.
    for (std::size_t i = 0; i < entries.size(); ++i) entries[i].Position = static_cast<int>(i);
    return entries;
}

// What the game reads and writes by address. The address only chooses among those that were given out.
std::optional<std::string> transfer(const Texts& addresses, const Web::Asked& asked) {
    const std::string* path = addresses.find(asked.address);
    // Planned failures go by the method here, such as "GET". One is taken before the address is
    // judged, so an unknown address uses it up as well. A 404 is answered like a missing file,
    // with nothing; other codes throw.
    const int failure = OutsideWorld::instance()->takeFailure(asked.method);
    if (!path || failure == 404) return {};
    if (failure != 0) throw BackendError(failure, asked.method + " has failed");
    if (asked.method == "GET") return Files::exists(*path) ? std::optional(Files::read(*path)) : std::nullopt;
    // Whatever isn't a GET writes. The empty text returned afterwards means success, unlike the
    // empty optional above.
    Files::writeSafely(*path, asked.body);
    return "";
}

}  // namespace

// Does the work when the answer is due, with the whole folder at hand.
template <class Work>
auto FolderBackend::call(const std::string& name, Work work) {
    using T = std::invoke_result_t<Work&, BackendFolder&>;
    const Promise<T> promise;
    // This runs after `call` has returned, so it owns copies of all it needs. `self` keeps the
    // backend alive until then, on which the works that capture a bare `this` rely.
    OutsideWorld::instance()->answer([self = refTo(this), promise, name, work] {
        promise.completeWith(Validation<T>([&]() -> T {
            // Asked when the answer is due, not when the request was made. It comes before
            // `takeFailure`, so a planned failure isn't used up while there is no network.
            if (!Web::reachable()) throw BackendError(Offline, name + ": the backend can't be reached");
            if (const int code = OutsideWorld::instance()->takeFailure(name))
                throw BackendError(code, name + " has failed");
            // The folder is open, and locked for other programs, just for this block, which lets
            // games that share it take turns. The reply must own its data, since the accounts are
            // gone when it arrives.
            BackendFolder folder(folderPath());
            T reply = work(folder);
            folder.save();
            return reply;
        }));
    });
    return promise.future();
}

template <class Work>
auto FolderBackend::callAs(const Client& client, const std::string& name, Work work) {
    return call(name, [client, name, work](BackendFolder& folder) {
        // The session is the account's own id, as `login` gives it out. It has to be looked up
        // each time, because every request reads the accounts anew.
        BackendAccount* account = folder.findAccount(client.session);
        if (!account) throw BackendError(NotAuthenticated, name + ": nobody is logged in");
        return work(folder, *account);
    });
}

IBackend::Answer<PlayFabLogin> FolderBackend::login(const PlayFabIdentity& who, bool createAccount,
                                                    const Keys& dataKeys) {
    return call("Login", [who, createAccount, dataKeys](BackendFolder& folder) {
        const std::string kind = enumName(who.kind);
        // Otherwise an empty proof could become the identity of a new account.
        if (who.proof.empty()) throw BackendError(Refused, "Login: nothing proves who it is");
        BackendAccount* account = folder.findAccount(kind, who.proof);
        if (!account && !createAccount) throw BackendError(AccountNotFound, "Login: there is no such account");
        if (!account) {
            account = &folder.addAccount();
            account->Identities[kind] = who.proof;
        }
        return PlayFabLogin{{account->PlayFabId, account->PlayFabId}, infoOf(*account, dataKeys)};
    });
}

IBackend::Answer<bool> FolderBackend::link(const Client& client, const PlayFabIdentity& who, bool force) {
    return callAs(client, "Link", [who, force](BackendFolder& folder, BackendAccount& account) {
        const std::string kind = enumName(who.kind);
        if (who.proof.empty()) throw BackendError(Refused, "Link: nothing proves who it is");
        BackendAccount* owner = folder.findAccount(kind, who.proof);
        // Linking again what is already the account's own succeeds and changes nothing.
        if (owner == &account) return true;
        if (owner) {
            if (!force) throw BackendError(Refused, "Link: it belongs to another account");
            // It goes by the key under which the owner has it, which for a further device isn't
            // the kind alone.
            owner->Identities.remove(*owner->identity(kind, who.proof));
        }
        // A player is one person at each platform, but may have many devices.
        const bool isFurther = kind.ends_with("DeviceID") && account.Identities.contains(kind);
        // The first device has the kind alone as its key; a second one with the proof `b2` gets
        // the kind, a blank and `b2`. For other kinds the new proof replaces the old.
        account.Identities[isFurther ? kind + " " + who.proof : kind] = who.proof;
        return true;
    });
}

IBackend::Answer<DateTime> FolderBackend::getTime(const Client& client) {
    return callAs(client, "GetTime", [](BackendFolder&, BackendAccount&) { return serverTime(); });
}

IBackend::Answer<Texts> FolderBackend::getTitleData(const Client& client, const Keys& keys) {
    return callAs(client, "GetTitleData",
                  [keys](BackendFolder& folder, BackendAccount&) { return chosen(folder.titleData, keys); });
}

IBackend::Answer<Texts> FolderBackend::getUserReadOnlyData(const Client& client, const Keys& keys) {
    return callAs(client, "GetUserReadOnlyData",
                  [keys](BackendFolder&, BackendAccount& account) { return chosen(account.ReadOnlyData, keys); });
}

IBackend::Answer<std::string> FolderBackend::updateUserTitleDisplayName(const Client& client, const std::string& name) {
    // The lambda returns a copy of the stored name, not the reference that the assignment yields.
    return callAs(client, "UpdateUserTitleDisplayName",
                  [name](BackendFolder&, BackendAccount& account) { return account.DisplayName = name; });
}

IBackend::Answer<PlayFabScriptResult> FolderBackend::executeCloudScript(const Client& client,
                                                                        const PlayFabScriptCall& script) {
    // A script that refuses or fails still returns a result, so the folder is saved after it; an
    // unknown script throws, and nothing is saved.
    return callAs(client, "ExecuteCloudScript", [script](BackendFolder& folder, BackendAccount& account) {
        return CloudScripts::execute(folder, account, script, serverTime());
    });
}

IBackend::Answer<IBackend::Leaderboard> FolderBackend::getLeaderboard(const Client& client, const std::string& name,
                                                                      int count) {
    return callAs(client, "GetLeaderboard", [name, count](BackendFolder& folder, BackendAccount&) {
        Leaderboard entries = ranking(folder, name);
        // A negative count has to become 0 before the cast, which would turn it into a huge
        // number. `min` keeps `resize` from adding blank entries.
        entries.resize(std::min(entries.size(), static_cast<std::size_t>(std::max(count, 0))));
        return entries;
    });
}

// With as many neighbours as fit beside the player, who is always among them, if only with nothing.
IBackend::Answer<IBackend::Leaderboard> FolderBackend::getLeaderboardAroundPlayer(const Client& client,
                                                                                  const std::string& name, int count) {
    return callAs(client, "GetLeaderboardAroundPlayer", [name, count](BackendFolder& folder, BackendAccount& account) {
        Leaderboard entries = ranking(folder, name);
        auto self = std::ranges::find(entries, account.PlayFabId, &PlayFabLeaderboardEntry::PlayFabId);
        if (self == entries.end()) {
            const int last = static_cast<int>(entries.size());
            // Whoever has no score comes last, with 0. Inserting may move the entries, so `self`
            // is taken anew from what `insert` returns.
            self = entries.insert(self, {account.PlayFabId, account.DisplayName, last, 0});
        }
        // Half of the others go before the player, and `after` counts the player too. With a count
        // of 5 and ten entries, index 1 gives 1 before and 4 from there on, so 0 to 4. Index 9
        // gives 2 and 1, so 7 to 9: places missing behind aren't made up in front. A count of 0
        // leaves the player alone.
        const auto before = std::min<std::ptrdiff_t>(self - entries.begin(), std::max(count - 1, 0) / 2);
        const auto after = std::min<std::ptrdiff_t>(entries.end() - self, std::max(count, 1) - before);
        return Leaderboard(self - before, self + after);
    });
}

std::string FolderBackend::addressOf(const BackendFolder& folder, const std::string& file) {
    Web::serve(scheme, [this](const Web::Asked& asked) { return transfer(addresses_, asked); });
    // Goes through a copy, since entries are removed from the map itself. The file of an address
    // has to exist already, or the next call drops the address here.
    for (const auto& [old, path] : Texts(addresses_))  // of files that newer ones have replaced
        if (!Files::exists(path)) addresses_.remove(old);
    std::string address = scheme;
    for (int i = 0; i < 16; ++i) address += "0123456789abcdef"[Random("Backend").below(16)];
    // Kept in this object and not in the folder, so an address means nothing to another game or
    // after a restart.
    addresses_[address] = folder.pathOf(file);
    return address;
}

IBackend::Answer<Texts> FolderBackend::getFiles(const Client& client) {
    return callAs(client, "GetFiles", [this](BackendFolder& folder, BackendAccount& account) {
        Texts files;
        // Uploads under way don't appear here; until they are finalized, a name leads to its
        // former file.
        for (const auto& [name, file] : account.Files) files[name] = addressOf(folder, file);
        return files;
    });
}

IBackend::Answer<Texts> FolderBackend::initiateFileUploads(const Client& client, const Keys& names) {
    return callAs(client, "InitiateFileUploads", [this, names](BackendFolder& folder, BackendAccount& account) {
        Texts uploads;
        // All names are checked before the first file is made: an exception skips the save, and
        // files made by then would stay without a record.
        for (const std::string& name : names)
            if (account.Uploads.contains(name))
                throw BackendError(EntityFileOperationPending, "InitiateFileUploads: one is on its way");
        for (const std::string& name : names) {
            const std::string file = folder.newFile();
            // The empty file also keeps its address alive while `addressOf` clears up for the next
            // name.
            Files::writeQuickly(folder.pathOf(file), "");  // the name is taken
            account.Uploads[name] = file;
            uploads[name] = addressOf(folder, file);
        }
        return uploads;
    });
}

IBackend::Answer<bool> FolderBackend::finalizeFileUploads(const Client& client, const Keys& names) {
    return callAs(client, "FinalizeFileUploads", [names](BackendFolder& folder, BackendAccount& account) {
        // Checked for all names beforehand, because the loop below saves and deletes as it goes
        // and can't be undone.
        for (const std::string& name : names)
            if (!account.Uploads.contains(name))
                throw BackendError(NoEntityFileOperationPending, "FinalizeFileUploads: none is on its way");
        for (const std::string& name : names) {
            std::string& file = account.Files[name];
            // For a name that is new, `[]` has made an empty entry, so `last` is empty and there
            // is nothing to delete.
            const std::string last = std::exchange(file, account.Uploads[name]);
            account.Uploads.remove(name);
            folder.save();  // before what it knew is gone
            if (!last.empty() && last != file) Files::remove(folder.pathOf(last));  // a lost one's name is free again
        }
        return true;
    });
}

IBackend::Answer<bool> FolderBackend::abortFileUploads(const Client& client, const Keys& names) {
    return callAs(client, "AbortFileUploads", [names](BackendFolder& folder, BackendAccount& account) {
        for (const std::string& name : names) {
            const std::string* file = account.Uploads.find(name);
            if (!file) throw BackendError(NoEntityFileOperationPending, "AbortFileUploads: none is on its way");
            // The file goes before the entry, because `file` points into that entry.
            Files::remove(folder.pathOf(*file));
            account.Uploads.remove(name);
        }
        return true;
    });
}

// The events are dropped, but the request still needs a session and can fail like the others.
IBackend::Answer<bool> FolderBackend::writeTelemetryEvents(const Client& client, const Keys&) {
    return callAs(client, "WriteTelemetryEvents", [](BackendFolder&, BackendAccount&) { return true; });
}

}  // namespace Kelmar
