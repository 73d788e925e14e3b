#pragma once

#include "core/process_wide.h"
#include "core/shared_bytes.h"
#include "core/value.h"
#include "events/smart_event.h"
#include "futures/concurrent_extension.h"
#include "host/json_util.h"
#include "online/torq_play_fab.h"
#include "rules/account/platform_controller.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct CloudSave;

// What every login announces.
struct TorqLoginResult {
    std::string accountID, displayName;
    int linkedPlatform = 0;  // bits of `UserPlatform`
    int referralCount = 0;
};

// What a cloud script refuses with: a code of its own, or 500 when it has broken down, and where it has.
struct PlayFabWebException : Error {
    PlayFabWebException(int errorCode, const std::string& message, std::string stackTrace = {})
        : Error(message), errorCode(errorCode), stackTrace(std::move(stackTrace)) {}
    int errorCode;
    std::string stackTrace;
};

// The player's account at the backend, and the save that lies there. The device logs in at the start. A player who
// signs in with a platform may find another account: it is kept aside until they have chosen between the two.
class PlayFabController final : public Object {
public:
    static constexpr char PlayFab_DATA_KEY[] = "GameData";
    static constexpr char REFERRALS[] = "Referrals";
    using CloudData = Ref<const CloudSave>;  // none when there is no save
    using Texts = TorqPlayFab::Texts;

    PlayFabController();
    static const Ref<PlayFabController>& instance() { return singleton<PlayFabController>(); }

    // Only the first call logs in. Its future has the outcome of the first attempt; a failed one is followed by another
    // after half a minute.
    Ref<Future<bool>> initLogin();
    // For whoever had no network then. False when nobody wants an account.
    Ref<Future<bool>> loginLate();
    const PlayFabClient& activeClient() const { return *activeClient_; }
    Ref<Future<DateTime>> getTime();

    // The save of the account that belongs to the player at that platform; none when it is this very account.
    Ref<Future<CloudData>> loginAndDownloadData(UserPlatform platform);
    // Three ways on from there: that account takes the place of this one, it loses the platform to this one, or nothing
    // changes.
    bool overwriteAccount();
    Ref<Future<bool>> withdrawTempAccountAndForceLink(UserPlatform platform);
    void discardTempAccount() { tempClient_.reset(); }
    // From now on this device logs in to the other account, or again to the active one.
    Ref<Future<bool>> linkDevice(bool toOther);

    Ref<Future<CloudData>> downloadCurrentCloudData() { return downloadData(*activeClient_); }
    // `encodedJson` is a save as it stands on the disk.
    Ref<Future<bool>> uploadData(const SharedBytes& encodedJson);
    // By which a save in the cloud is known again.
    static std::size_t fingerprint(std::string_view encodedJson);

    // `payload` is a record. Gives what the script answers with, as a T.
    template <class T, class P>
    Ref<Future<T>> executeCloudScript(const std::string& functionName, const P& payload,
                                      PlayFabScriptCall::Revision option = PlayFabScriptCall::Revision::Live,
                                      int version = 0) {
        return ConcurrentExtension::tryMap(executeScript({functionName, JsonUtil::serialize(payload), option, version}),
                                           [](const JsonUtil::Json& result) { return JsonUtil::convert<T>(result); });
    }
    Ref<Future<Texts>> getUserReadOnlyData(const std::vector<std::string>& keys);
    Ref<Future<Texts>> getTitleData(const std::vector<std::string>& keys);
    Ref<Future<TorqPlayFab::Leaderboard>> getLeaderboard(const std::string& leaderboardId, int count);
    Ref<Future<TorqPlayFab::Leaderboard>> getPlayerRanking(const std::string& leaderboardId);
    Ref<Future<std::string>> updatePlayerDisplayName(const std::string& userName);
    // One entry of an account's data as a T; false without it.
    template <class T>
    static bool deserializeUserDataRecordJson(const Texts& dictionary, const std::string& key, T& output) {
        const std::string* text = dictionary.find(key);
        output = text ? JsonUtil::deserialize<T>(*text) : T();
        return text;
    }
    static int countReferrals(const Texts& readOnlyData);  // fails for a list that can't be read
    // Where the game's milestones arrive. None is passed on, as long as players haven't been asked.
    void makeEventRequest(const std::string& /*eventName*/, const OrderedMap<std::string, Value>& /*data*/) {}

private:
    Ref<Future<bool>> loginDevice();
    void loggedIn(const PlayFabLogin& login);
    Ref<Future<CloudData>> downloadData(const PlayFabClient& client);
    Ref<Future<JsonUtil::Json>> executeScript(const PlayFabScriptCall& call);

    const Ref<PlayFabClient> activeClient_ = std::make_shared<PlayFabClient>();
    std::optional<PlayFabLogin> tempClient_;
    Promise<bool> firstLogin_;
    bool loginStarted_ = false;
    SmartEvent<TorqLoginResult> onLoginEvent_{this};

public:
    Event<TorqLoginResult>& onLoginEvent = onLoginEvent_;
};

}  // namespace Kelmar::inline Hoardkeep
