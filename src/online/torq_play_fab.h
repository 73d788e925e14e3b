#pragma once

#include "core/localized_exception.h"
#include "online/backend.h"

namespace Kelmar {

// Something that the backend refused or could not do, in words for the player.
class TorqPlayFabException final : public LocalizedException {
public:
    explicit TorqPlayFabException(int errorCode);
    explicit TorqPlayFabException(PlayFabErrorCode code) : TorqPlayFabException(static_cast<int>(code)) {}
    bool is(PlayFabErrorCode code) const { return errorCode == static_cast<int>(code); }
    std::string message() const override;

    int errorCode;
};

// The calls of the backend as the game makes them. None but the logins is sent before somebody is logged in, and all
// that fail do so with a `TorqPlayFabException`.
class TorqPlayFab {
public:
    template <class T>
    using Answer = IBackend::Answer<T>;
    using Client = Ref<PlayFabClient>;
    using Texts = IBackend::Texts;
    using Leaderboard = IBackend::Leaderboard;

    // Each logs `client` in. `dataKeys` is what of the account's read-only data comes along.
    using Keys = std::vector<std::string>;
    static Answer<PlayFabLogin> login(const Client& client, const PlayFabIdentity& who, bool createAccount,
                                      const Keys& dataKeys);
    static Answer<bool> link(const Client& client, const PlayFabIdentity& who, bool forceLink);

    static PlayFabIdentity customID(const std::string& customID);
    static PlayFabIdentity androidDeviceID();
    static PlayFabIdentity iosDeviceID();
    static PlayFabIdentity apple(const std::string& token);
    static PlayFabIdentity googlePlayGames(const std::string& authCode);
    static PlayFabIdentity facebook(const std::string& accessToken);
    static PlayFabIdentity gameCenter(const std::string& playerId, const std::string& publicKeyURL,
                                      const std::string& signature, const std::string& salt, std::uint64_t timestamp);

    static Answer<DateTime> getTime(const Client& client);
    static Answer<PlayFabScriptResult> executeCloudScript(const Client& client, const PlayFabScriptCall& call);
    static Answer<Texts> getUserReadOnlyData(const Client& client, const Keys& keys);
    static Answer<Texts> getTitleData(const Client& client, const Keys& keys);
    static Answer<Leaderboard> getLeaderboard(const Client& client, const std::string& leaderboardId, int count);
    // The player's own entry alone.
    static Answer<Leaderboard> getPlayerRanking(const Client& client, const std::string& leaderboardId);
    static Answer<std::string> updatePlayerDisplayName(const Client& client, const std::string& userName);

    // Empty when the account has no such file.
    static Answer<std::string> getDownloadDataURL(const Client& client, const std::string& fileKey);
    static Answer<std::string> getUploadDataURL(const Client& client, const std::string& fileKey);
    static Answer<bool> abortFileUpload(const Client& client, const std::string& fileKey);
    static Answer<bool> completeUploadData(const Client& client, const std::string& fileKey);

    static void makeEvent(const Client& client, const std::vector<std::string>& events);
};

}  // namespace Kelmar
