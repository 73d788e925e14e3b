/*
 * Sends the game's calls to the PlayFab backend and translates their errors into
 * TorqPlayFabException. A login fills in the client that the caller passes; the other calls need
 * that client logged in and fail with NotAuthenticated before the backend is touched, except for
 * events, which are dropped. Nearly all go through loggedIn, which makes the call, and answerOf,
 * which maps the error and logs it unless it is marked silent.
 */
#include "online/torq_play_fab.h"

#include "engine/device.h"
#include "engine/log.h"

namespace Kelmar {
namespace {

using engine::Device;
using engine::Log;
using Kind = PlayFabIdentity::Kind;

// Silent leaves out only the log entry; the caller still gets the failure.
enum class Failures { Logged, Silent };

// The answer with its error in the game's own words.
template <class T>
Ref<Future<T>> answerOf(const Ref<Future<T>>& reply, Failures failures = Failures::Logged) {
    const Promise<T> answer;
    reply->onComplete([answer, failures](const Validation<T>& outcome) {
        if (!outcome.hasException()) return answer.completeWith(outcome);
        // Only a BackendError has a code to pass on; any other exception becomes Refused. The log
        // gets the original message, since the new exception no longer carries it.
        const auto* error = outcome.exception().template as<BackendError>();
        if (failures == Failures::Logged) Log::error(outcome.exception().message());
        answer.reject(TorqPlayFabException(error ? error->code : static_cast<int>(PlayFabErrorCode::Refused)));
    });
    return answer.future();
}

// The type of the answer is taken from what the call returns, so a new backend call needs no type
// spelled out. The call runs before this function returns, which is why the lambdas below may
// capture their arguments by reference.
template <class Call, class T = typename std::invoke_result_t<Call, IBackend&>::element_type::Value>
Ref<Future<T>> loggedIn(const PlayFabClient& client, Call call, Failures failures = Failures::Logged) {
    if (!client.isLoggedIn()) return Future<>::failure<T>(TorqPlayFabException(PlayFabErrorCode::NotAuthenticated));
    return answerOf(call(Service<IBackend>::get()), failures);
}

}  // namespace

TorqPlayFabException::TorqPlayFabException(int errorCode)
    : LocalizedException("Exception_PlayFab_" + enumerationOf<PlayFabErrorCode>().nameOf(errorCode)),
      errorCode(errorCode) {}

// There are words only for codes with a name.
std::string TorqPlayFabException::message() const {
    // A number without a name doesn't lead back to a code, so valueOf finds nothing and the text
    // of Refused is used. The exception itself keeps the number in errorCode.
    const auto& codes = enumerationOf<PlayFabErrorCode>();
    if (codes.valueOf(codes.nameOf(errorCode))) return LocalizedException::message();
    return TorqPlayFabException(PlayFabErrorCode::Refused).message();
}

TorqPlayFab::Answer<PlayFabLogin> TorqPlayFab::login(const Client& client, const PlayFabIdentity& who,
                                                     bool createAccount, const Keys& dataKeys) {
    // Goes straight to answerOf, because loggedIn would turn away a client that has yet to log in.
    return answerOf(Service<IBackend>::get().login(who, createAccount, dataKeys))
        ->map([client](const PlayFabLogin& login) {
            Log::info("Sign in Successful: " + login.client.playFabId);
            *client = login.client;
            return login;
        });
}

TorqPlayFab::Answer<bool> TorqPlayFab::link(const Client& client, const PlayFabIdentity& who, bool forceLink) {
    // Needs a login first: the identity is added to the account that the client is logged in to.
    return loggedIn(*client, [&](IBackend& backend) { return backend.link(*client, who, forceLink); });
}

PlayFabIdentity TorqPlayFab::customID(const std::string& customID) { return {Kind::CustomID, customID, {}}; }

PlayFabIdentity TorqPlayFab::androidDeviceID() {
    const Device& device = Device::current();
    // The device's id identifies the player; model and system only go along as details. Their keys
    // differ from those for iOS, where the model is sent as DeviceModel.
    return {Kind::AndroidDeviceID, device.id, {{"AndroidDevice", device.model}, {"OS", device.system}}};
}

PlayFabIdentity TorqPlayFab::iosDeviceID() {
    const Device& device = Device::current();
    return {Kind::IOSDeviceID, device.id, {{"DeviceModel", device.model}, {"OS", device.system}}};
}

PlayFabIdentity TorqPlayFab::apple(const std::string& token) { return {Kind::Apple, token, {}}; }
PlayFabIdentity TorqPlayFab::googlePlayGames(const std::string& code) { return {Kind::GoogleAccount, code, {}}; }
PlayFabIdentity TorqPlayFab::facebook(const std::string& token) { return {Kind::Facebook, token, {}}; }

PlayFabIdentity TorqPlayFab::gameCenter(const std::string& playerId, const std::string& publicKeyURL,
                                        const std::string& signature, const std::string& salt,
                                        std::uint64_t timestamp) {
    // The player's id alone proves nothing, so the four parts of the proof go with it; they are
    // the fields of VerificationData, which TorqGameKit::getIdentity delivers. The timestamp
    // becomes text because the details hold only texts.
    return {Kind::GameCenter,
            playerId,
            {{"PublicKeyUrl", publicKeyURL},
             {"Signature", signature},
             {"Salt", salt},
             {"Timestamp", std::to_string(timestamp)}}};
}

TorqPlayFab::Answer<DateTime> TorqPlayFab::getTime(const Client& client) {
    return loggedIn(*client, [&](IBackend& backend) { return backend.getTime(*client); });
}

TorqPlayFab::Answer<PlayFabScriptResult> TorqPlayFab::executeCloudScript(const Client& client,
                                                                         const PlayFabScriptCall& call) {
    // A call for a specific revision needs a version of zero or more, so -1 fails here without a
    // request. The login is part of the condition so that a client without one gets
    // NotAuthenticated from loggedIn instead.
    if (client->isLoggedIn() && call.revision == PlayFabScriptCall::Revision::Specific && call.version < 0)
        return Future<>::failure<PlayFabScriptResult>(TorqPlayFabException(PlayFabErrorCode::CloudScriptNotFound));
    return loggedIn(*client, [&](IBackend& backend) { return backend.executeCloudScript(*client, call); });
}

TorqPlayFab::Answer<TorqPlayFab::Texts> TorqPlayFab::getUserReadOnlyData(const Client& client, const Keys& keys) {
    return loggedIn(*client, [&](IBackend& backend) { return backend.getUserReadOnlyData(*client, keys); });
}

TorqPlayFab::Answer<TorqPlayFab::Texts> TorqPlayFab::getTitleData(const Client& client, const Keys& keys) {
    // Here and in the three calls below failures are not logged, so the caller must deal with them
    // or they go unnoticed.
    return loggedIn(
        *client, [&](IBackend& backend) { return backend.getTitleData(*client, keys); }, Failures::Silent);
}

TorqPlayFab::Answer<TorqPlayFab::Leaderboard> TorqPlayFab::getLeaderboard(const Client& client,
                                                                          const std::string& leaderboardId, int count) {
    return loggedIn(
        *client, [&](IBackend& backend) { return backend.getLeaderboard(*client, leaderboardId, count); },
        Failures::Silent);
}

TorqPlayFab::Answer<TorqPlayFab::Leaderboard> TorqPlayFab::getPlayerRanking(const Client& client,
                                                                            const std::string& leaderboardId) {
    // The 1 limits the answer to a single entry around the player.
    return loggedIn(
        *client, [&](IBackend& backend) { return backend.getLeaderboardAroundPlayer(*client, leaderboardId, 1); },
        Failures::Silent);
}

TorqPlayFab::Answer<std::string> TorqPlayFab::updatePlayerDisplayName(const Client& client,
                                                                      const std::string& userName) {
    return loggedIn(
        *client, [&](IBackend& backend) { return backend.updateUserTitleDisplayName(*client, userName); },
        Failures::Silent);
}

TorqPlayFab::Answer<std::string> TorqPlayFab::getDownloadDataURL(const Client& client, const std::string& fileKey) {
    // This lambda runs when the answer comes, long after the call, so it holds its own copy of the
    // key.
    return loggedIn(*client, [&](IBackend& backend) { return backend.getFiles(*client); })
        ->map([fileKey](const Texts& files) {
            const std::string* address = files.find(fileKey);
            // A file that isn't there is a success with an empty address, so callers must check
            // for that. An upload without an address fails instead.
            return address ? *address : std::string();
        });
}

TorqPlayFab::Answer<std::string> TorqPlayFab::getUploadDataURL(const Client& client, const std::string& fileKey) {
    // Opens the upload. Once the data has been sent to the address, completeUploadData must finish
    // it under the same key, or abortFileUpload give it up.
    return loggedIn(*client, [&](IBackend& backend) { return backend.initiateFileUploads(*client, {fileKey}); })
        ->flatmap([fileKey](const Texts& uploads) -> Validation<std::string> {
            if (const std::string* address = uploads.find(fileKey)) return *address;
            // Raised after answerOf has done its work, so this failure isn't logged.
            return TorqPlayFabException(PlayFabErrorCode::FileNotFound);
        });
}

TorqPlayFab::Answer<bool> TorqPlayFab::abortFileUpload(const Client& client, const std::string& fileKey) {
    return loggedIn(*client, [&](IBackend& backend) { return backend.abortFileUploads(*client, {fileKey}); });
}

TorqPlayFab::Answer<bool> TorqPlayFab::completeUploadData(const Client& client, const std::string& fileKey) {
    return loggedIn(*client, [&](IBackend& backend) { return backend.finalizeFileUploads(*client, {fileKey}); });
}

void TorqPlayFab::makeEvent(const Client& client, const std::vector<std::string>& events) {
    // Events without a login are dropped; they are neither kept for later nor logged.
    if (!client->isLoggedIn()) return;
    const auto sent = Service<IBackend>::get().writeTelemetryEvents(*client, events);
    sent->onSuccess([](bool) { Log::info("events fire success"); });
    // Nobody gets an answer here, so the log is the only place where a failure shows, in the
    // backend's own words.
    sent->onFailure([](const Exception& error) { Log::error(error.message()); });
}

}  // namespace Kelmar
