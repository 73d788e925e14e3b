#pragma once

#include "online/backend.h"
#include "online/backend_folder.h"

namespace Kelmar {

// The backend for players without one: a folder on this machine, named by the setting `backend.folder`, or one in the
// player's own. Games that share the folder meet there, each with the account of its device. `OutsideWorld` tells how
// well it can be reached.
class FolderBackend : public IBackend {
public:
    Answer<PlayFabLogin> login(const PlayFabIdentity& who, bool createAccount,
                               const std::vector<std::string>& dataKeys) override;
    Answer<bool> link(const Client& client, const PlayFabIdentity& who, bool force) override;
    Answer<DateTime> getTime(const Client& client) override;
    Answer<Texts> getTitleData(const Client& client, const std::vector<std::string>& keys) override;
    Answer<Texts> getUserReadOnlyData(const Client& client, const std::vector<std::string>& keys) override;
    Answer<std::string> updateUserTitleDisplayName(const Client& client, const std::string& name) override;
    Answer<PlayFabScriptResult> executeCloudScript(const Client& client, const PlayFabScriptCall& call) override;
    Answer<Leaderboard> getLeaderboard(const Client& client, const std::string& name, int count) override;
    Answer<Leaderboard> getLeaderboardAroundPlayer(const Client& client, const std::string& name, int count) override;
    Answer<Texts> getFiles(const Client& client) override;
    Answer<Texts> initiateFileUploads(const Client& client, const std::vector<std::string>& names) override;
    Answer<bool> finalizeFileUploads(const Client& client, const std::vector<std::string>& names) override;
    Answer<bool> abortFileUploads(const Client& client, const std::vector<std::string>& names) override;
    Answer<bool> writeTelemetryEvents(const Client& client, const std::vector<std::string>& events) override;

private:
    template <class Work>
    auto call(const std::string& name, Work work);
    template <class Work>
    auto callAs(const Client& client, const std::string& name, Work work);
    std::string addressOf(const BackendFolder& folder, const std::string& file);

    OrderedMap<std::string, std::string> addresses_;  // those given out, with the files they stand for
};

}  // namespace Kelmar
