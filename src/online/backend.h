#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/date_time.h"
#include "core/ordered_map.h"
#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

enum class PlayFabErrorCode {
    Offline = 1,
    Refused = 2,  // the request makes no sense to the service, or it has no further name for the reason
    AccountNotFound = 1001,
    FileNotFound = 1045,
    NotAuthenticated = 1074,
    CloudScriptNotFound = 1136,
    EntityFileOperationPending = 1350,
    NoEntityFileOperationPending = 1351
};
BOOST_DESCRIBE_ENUM(PlayFabErrorCode, Offline, Refused, AccountNotFound, FileNotFound, NotAuthenticated,
                    CloudScriptNotFound, EntityFileOperationPending, NoEntityFileOperationPending)

// What every call of the backend fails with. The text is for the log.
struct BackendError : Error {
    BackendError(PlayFabErrorCode code, std::string text) : BackendError(static_cast<int>(code), std::move(text)) {}
    BackendError(int code, std::string text) : Error(std::move(text)), code(code) {}
    int code;
};

// Whose account a call is for. A login fills it in; whoever holds the same object then acts for the new account, too.
struct PlayFabClient {
    std::string playFabId, session;  // the session is the service's own, a secret
    bool isLoggedIn() const { return !session.empty(); }
};

// What proves who somebody is: a device, a name of one's own, or what a sign-in platform says.
struct PlayFabIdentity {
    enum class Kind { CustomID, AndroidDeviceID, IOSDeviceID, Apple, GoogleAccount, Facebook, GameCenter };
    BOOST_DESCRIBE_NESTED_ENUM(Kind, CustomID, AndroidDeviceID, IOSDeviceID, Apple, GoogleAccount, Facebook, GameCenter)

    Kind kind = Kind::CustomID;
    std::string proof;                          // the id, code or token
    OrderedMap<std::string, std::string> more;  // further fields of the request
};

struct PlayFabInfo {
    std::vector<PlayFabIdentity::Kind> linked;
    std::optional<std::string> displayName;  // none without a profile
    OrderedMap<std::string, std::string> readOnlyData;
};
struct PlayFabLogin {
    PlayFabClient client;
    std::optional<PlayFabInfo> info;
};

struct PlayFabScriptCall {
    enum class Revision { Live, Latest, Specific };
    std::string functionName, parameter;  // as JSON
    Revision revision = Revision::Live;
    int version = 0;
};
struct PlayFabScriptResult {
    std::string functionResult;  // as JSON
    std::optional<std::string> error, stackTrace;
};

struct PlayFabLeaderboardEntry {
    std::string PlayFabId, DisplayName;
    int Position = 0, StatValue = 0;  // the first is 0
};

// The service that keeps accounts, cloud saves, leaderboards and whatever the makers announce, call by call. Whoever
// implements it answers each call once, on the main thread, in a later frame. Until there is one, every call fails.
class IBackend : public Object {
public:
    template <class T>
    using Answer = Ref<Future<T>>;
    using Texts = OrderedMap<std::string, std::string>;
    using Client = PlayFabClient;

    // Brings the account's information, and of its read-only data these keys.
    virtual Answer<PlayFabLogin> login(const PlayFabIdentity& /*who*/, bool /*createAccount*/,
                                       const std::vector<std::string>& /*dataKeys*/) {
        return nobody<PlayFabLogin>();
    }
    // `force` takes the identity away from another account.
    virtual Answer<bool> link(const Client&, const PlayFabIdentity& /*who*/, bool /*force*/) { return nobody<bool>(); }

    virtual Answer<DateTime> getTime(const Client&) { return nobody<DateTime>(); }
    virtual Answer<Texts> getTitleData(const Client&, const std::vector<std::string>& /*keys*/) {
        return nobody<Texts>();
    }
    virtual Answer<Texts> getUserReadOnlyData(const Client&, const std::vector<std::string>& /*keys*/) {
        return nobody<Texts>();
    }
    virtual Answer<std::string> updateUserTitleDisplayName(const Client&, const std::string& /*name*/) {
        return nobody<std::string>();
    }
    virtual Answer<PlayFabScriptResult> executeCloudScript(const Client&, const PlayFabScriptCall&) {
        return nobody<PlayFabScriptResult>();
    }

    using Leaderboard = std::vector<PlayFabLeaderboardEntry>;
    virtual Answer<Leaderboard> getLeaderboard(const Client&, const std::string& /*name*/, int /*count*/) {
        return nobody<Leaderboard>();
    }
    virtual Answer<Leaderboard> getLeaderboardAroundPlayer(const Client&, const std::string& /*name*/, int /*count*/) {
        return nobody<Leaderboard>();
    }

    // The files of an account, by name, with the addresses where they can be read.
    virtual Answer<Texts> getFiles(const Client&) { return nobody<Texts>(); }
    // An upload: the addresses to write to, by name, then the end. An account has one upload of a name at a time.
    virtual Answer<Texts> initiateFileUploads(const Client&, const std::vector<std::string>& /*names*/) {
        return nobody<Texts>();
    }
    virtual Answer<bool> finalizeFileUploads(const Client&, const std::vector<std::string>& /*names*/) {
        return nobody<bool>();
    }
    virtual Answer<bool> abortFileUploads(const Client&, const std::vector<std::string>& /*names*/) {
        return nobody<bool>();
    }

    virtual Answer<bool> writeTelemetryEvents(const Client&, const std::vector<std::string>& /*events*/) {
        return nobody<bool>();
    }

private:
    template <class T>
    static Answer<T> nobody() {
        return Future<>::failure<T>(Exception(BackendError(PlayFabErrorCode::Offline, "There is no backend")));
    }
};

}  // namespace Kelmar
