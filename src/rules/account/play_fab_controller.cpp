/*
 * Keeps the device logged in to one backend account, and lets a player who signs in with a
 * platform choose between that account and another one found there. A device login and an
 * overwrite both end in loggedIn, which refreshes the linked platforms and then fires the login
 * event. loginAndDownloadData works with a client of its own, so activeClient_ stays as it is
 * until overwriteAccount copies the kept login into it. Between those steps tempClient_ holds the
 * other account; overwriting, withdrawing and discarding all empty it. linkDevice(true) needs it
 * as well, so it has to come before any of them.
 */
#include "rules/account/play_fab_controller.h"

#include "core/scheduling/scheduler.h"
#include "engine/log.h"
#include "engine/web.h"
#include "rules/account/cloud_file.h"
#include "rules/flow/game_run.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;
using Kind = PlayFabIdentity::Kind;

// Seconds between a failed first login and its retry. If the retry fails too, that is only logged
// and nothing further is scheduled.
constexpr float RETRY_SECOND = 30;

struct PlatformKind {
    UserPlatform platform;
    Kind kind;
};
// Read in both directions: identityOf goes from platform to kind, resultOf from kind to platform
// bit. A platform without a row here can't be signed in with and is not reported as linked.
constexpr PlatformKind platformKinds[] = {{UserPlatform::FaceBook, Kind::Facebook},
                                          {UserPlatform::GooglePlayGames, Kind::GoogleAccount},
                                          {UserPlatform::GameCenter, Kind::GameCenter},
                                          {UserPlatform::Apple, Kind::Apple}};

// Game Center is identified by the user id and its signed proof, the other kinds by their token
// alone. A platform that is not in the table throws.
PlayFabIdentity identityOf(const PlatformLogin& login) {
    const auto known = std::ranges::find(platformKinds, login.platform, &PlatformKind::platform);
    if (known == std::end(platformKinds)) throw ArgumentError("No platform to sign in with");
    if (const auto& proof = login.verification; known->kind == Kind::GameCenter)
        return TorqPlayFab::gameCenter(login.credential.userId, proof.publicKeyURL, proof.signature, proof.salt,
                                       proof.timestamp);
    return {known->kind, login.credential.token, {}};
}

// Without info only the account id is filled in; the platform bits and the referral count stay 0.
TorqLoginResult resultOf(const PlayFabLogin& login) {
    TorqLoginResult result{.accountID = login.client.playFabId};
    if (!login.info) return result;
    for (const auto& [platform, kind] : platformKinds)
        if (std::ranges::count(login.info->linked, kind) > 0) result.linkedPlatform |= static_cast<int>(platform);
    result.displayName = login.info->displayName.value_or("");
    try {
        // Assigned only once counting has succeeded, so an unreadable list leaves the count at 0
        // and the login goes on.
        result.referralCount = PlayFabController::countReferrals(login.info->readOnlyData);
    } catch (const std::exception&) {
        Log::warning("The list of referrals can't be read");  // which is no reason to keep players out of their account
    }
    return result;
}

}  // namespace

PlayFabController::PlayFabController() = default;

// A missing entry leaves the list empty and counts as 0, while text that can't be parsed throws;
// resultOf catches that.
int PlayFabController::countReferrals(const Texts& readOnlyData) {
    std::vector<std::string> referrals;
    deserializeUserDataRecordJson(readOnlyData, REFERRALS, referrals);
    return static_cast<int>(referrals.size());
}

Ref<Future<bool>> PlayFabController::initLogin() {
    // Sets the flag and tests its old value in one step. Later callers share the first attempt's
    // future, so they see its outcome even if a retry has succeeded since.
    if (std::exchange(loginStarted_, true)) {
        Log::warning("Duplicated Init Login Called");
        return firstLogin_.future();
    }
    loginDevice()->onComplete([this](const Validation<bool>& first) {
        if (first.hasException()) {
            Log::exception(first.exception());
            if (!activeClient_->isLoggedIn())
                SchedulerFactory::getScheduler()->addFrameTimeSchedule(RETRY_SECOND, [this] {
                    // Goes through loginLate, so nothing is sent if another call has logged the
                    // client in during the wait. The result does not reach firstLogin_, which has
                    // its outcome by then.
                    loginLate()->onFailure([](const Exception& error) { Log::exception(error); });
                });
        }
        firstLogin_.completeWith(first);
    });
    return firstLogin_.future();
}

Ref<Future<bool>> PlayFabController::loginLate() {
    // Answers true when already logged in and false when initLogin was never called; only a
    // started but unsuccessful login leads to a new attempt.
    return activeClient_->isLoggedIn() || !loginStarted_ ? Future<>::success(activeClient_->isLoggedIn())
                                                         : loginDevice();
}

Ref<Future<bool>> PlayFabController::loginDevice() {
    if (!engine::Web::reachable()) return Future<>::failure<bool>(LocalizedException::networkError());
    return ConcurrentExtension::tryMap(
        TorqPlayFab::login(activeClient_, TorqPlayFab::androidDeviceID(), true, {REFERRALS}),
        [this](const PlayFabLogin& login) {
            // Runs before the future completes, so whoever waits for true finds the linked
            // platforms updated and the event fired.
            loggedIn(login);
            return true;
        });
}

void PlayFabController::loggedIn(const PlayFabLogin& login) {
    const TorqLoginResult result = resultOf(login);
    // Must precede the event, so that listeners who look at the linked platforms see those of the
    // new account.
    PlatformController::instance()->overwriteLinkedPlatform(result.linkedPlatform);
    onLoginEvent_.fire(result);
}

Ref<Future<DateTime>> PlayFabController::getTime() {
    if (!activeClient_->isLoggedIn()) return Future<>::failure<DateTime>("Client Not Log In");
    return TorqPlayFab::getTime(activeClient_);
}

// Resolves with no data when the platform has no account, when it is the active account, or when
// the account has no save. Other trouble on the way rejects the future.
Ref<Future<PlayFabController::CloudData>> PlayFabController::loginAndDownloadData(UserPlatform platform) {
    if (!GameRun::instance()->allowPlayFab)
        return Future<>::failure<CloudData>(TorqPlatformException(TorqPlatformException::LOGIN_ERROR));
    // A separate client receives this login, so the active account keeps working while the player
    // decides.
    const auto other = std::make_shared<PlayFabClient>();
    const Promise<CloudData> found;
    // The steps are chained by hand, so each needs its own failure handler; without one the
    // returned future would never complete.
    const auto fail = [found](const Exception& error) { found.reject(error); };
    const auto signIn = PlatformController::instance()->manualLogin(platform);
    signIn->onFailure(fail);
    signIn->onSuccess([this, other, found, fail](const PlatformLogin& who) {
        const auto login = TorqPlayFab::login(other, identityOf(who), false, {REFERRALS});
        login->onFailure([found](const Exception& error) {
            // The cast gives null for other kinds of error. Only AccountNotFound counts as an
            // ordinary answer, namely that there is nothing to choose between.
            const auto* known = error.as<TorqPlayFabException>();
            known && known->is(PlayFabErrorCode::AccountNotFound) ? found.resolve({}) : found.reject(error);
        });
        login->onSuccess([this, found, fail](const PlayFabLogin& account) {
            if (account.client.playFabId == activeClient_->playFabId) {
                Log::warning("PlayFab Login With Same Account");
                return found.resolve({});
            }
            const auto download = downloadData(account.client);
            download->onFailure(fail);
            download->onSuccess([this, found, account](const CloudData& data) {
                // Kept before the future resolves, so a waiting caller can overwrite or link at
                // once. A newer or damaged save counts as data too, since downloadData returns an
                // object for it.
                if (data) tempClient_ = account;
                found.resolve(data);
            });
        });
    });
    return found.future();
}

bool PlayFabController::overwriteAccount() {
    if (!tempClient_) {
        Log::error("Attempt To Overwrite Empty Client");
        return false;
    }
    // Taken out first, so a second call finds nothing and returns false. The assignment below
    // changes the shared client in place, so those who hold a reference from activeClient() see
    // the new account.
    const PlayFabLogin login = *std::exchange(tempClient_, {});
    *activeClient_ = login.client;
    loggedIn(login);
    return true;
}

Ref<Future<bool>> PlayFabController::withdrawTempAccountAndForceLink(UserPlatform platform) {
    const auto other = std::exchange(tempClient_, {});
    // Both logins lead to the same account, so the platform already belongs to it and only the
    // local map needs updating.
    if (other && activeClient_->isLoggedIn() && other->client.playFabId == activeClient_->playFabId) {
        PlatformController::instance()->updatePlatformLinked(platform, true);  // the device has logged in late
        return Future<>::success(true);
    }
    // The kept login has no platform credential that could be linked, so the platform is asked
    // again.
    const auto linked = PlatformController::instance()->manualLogin(platform)->flatmap(
        [this](const PlatformLogin& who) { return TorqPlayFab::link(activeClient_, identityOf(who), true); });
    return ConcurrentExtension::tryMap(linked, [platform](bool done) {
        PlatformController::instance()->updatePlatformLinked(platform, true);
        return done;
    });
}

Ref<Future<bool>> PlayFabController::linkDevice(bool toOther) {
    if (toOther && !tempClient_)
        return Future<>::failure<bool>(LocalizedException("Exception_FailedToOverwriteAccount"));
    Ref<PlayFabClient> client = activeClient_;
    // A copy of its own, so the request does not depend on tempClient_, which may be emptied
    // before the answer arrives.
    if (toOther) client = std::make_shared<PlayFabClient>(tempClient_->client);
    return TorqPlayFab::link(client, TorqPlayFab::androidDeviceID(), true);
}

// Empty text means no save and gives null. Text that can't be decoded still gives an object, whose
// state tells why, so callers must look at the state before they use the profile.
Ref<Future<PlayFabController::CloudData>> PlayFabController::downloadData(const PlayFabClient& client) {
    return CloudFile(client, PlayFab_DATA_KEY).download()->map([client](const std::string& text) {
        if (text.empty()) return CloudData();
        const auto save = std::make_shared<CloudSave>();
        try {
            // Replaces only the ProfileData part of the object. If decoding throws, that part
            // keeps its defaults.
            static_cast<ProfileData&>(*save) = SaveLoadHandler::decodeSaveData(text);
        } catch (const LocalizedException&) {
            // A LocalizedException from decoding is taken as a save from a newer game; anything
            // else is logged and counts as damaged.
            save->state = CloudSave::Newer;
        } catch (...) {
            Log::exception(Exception::current());
            save->state = CloudSave::Damaged;
        }
        // Taken from the raw text, so a save that can't be decoded has a fingerprint too. These
        // fields are set after decoding, so the decoded profile can't replace them.
        save->fingerprint = fingerprint(text);
        save->Account = client.playFabId;
        save->InDoubt = false;
        return CloudData(save);
    });
}

Ref<Future<bool>> PlayFabController::uploadData(const SharedBytes& encodedJson) {
    return CloudFile(*activeClient_, PlayFab_DATA_KEY).upload(encodedJson)->map([](bool sent) {
        Log::info("Save To Cloud Success");
        return sent;
    });
}

std::size_t PlayFabController::fingerprint(std::string_view encodedJson) {
    // Equal texts give equal values within one run of the program; different texts may in rare
    // cases share one.
    return std::hash<std::string_view>()(encodedJson);
}

Ref<Future<JsonUtil::Json>> PlayFabController::executeScript(const PlayFabScriptCall& call) {
    return ConcurrentExtension::tryMap(
        TorqPlayFab::executeCloudScript(activeClient_, call), [](const PlayFabScriptResult& reply) {
            // A script can fail in two ways: by breaking down, which becomes 500, or by answering
            // with an errorCode above 0. An envelope with errorCode 3 throws 3, while one without
            // the field counts as 0 and goes on to its result.
            if (reply.error) throw PlayFabWebException(500, *reply.error, reply.stackTrace.value_or(""));
            const JsonUtil::Json envelope = JsonUtil::deserialize(reply.functionResult);
            if (const int code = JsonUtil::getInt(envelope, "errorCode", 0); code > 0)
                throw PlayFabWebException(code, JsonUtil::getString(envelope, "errorMessage", ""));
            const auto* result = envelope.as_object().if_contains("result");
            // A script that returns nothing gives a JSON null instead of a failure.
            return result ? *result : JsonUtil::Json();
        });
}

// This and the calls below use whichever account activeClient_ holds when they are made, so after
// overwriteAccount they speak for the new one.
Ref<Future<PlayFabController::Texts>> PlayFabController::getUserReadOnlyData(const std::vector<std::string>& keys) {
    return TorqPlayFab::getUserReadOnlyData(activeClient_, keys);
}
Ref<Future<PlayFabController::Texts>> PlayFabController::getTitleData(const std::vector<std::string>& keys) {
    return TorqPlayFab::getTitleData(activeClient_, keys);
}
Ref<Future<TorqPlayFab::Leaderboard>> PlayFabController::getLeaderboard(const std::string& leaderboardId, int count) {
    return TorqPlayFab::getLeaderboard(activeClient_, leaderboardId, count);
}
Ref<Future<TorqPlayFab::Leaderboard>> PlayFabController::getPlayerRanking(const std::string& leaderboardId) {
    return TorqPlayFab::getPlayerRanking(activeClient_, leaderboardId);
}
Ref<Future<std::string>> PlayFabController::updatePlayerDisplayName(const std::string& userName) {
    return TorqPlayFab::updatePlayerDisplayName(activeClient_, userName);
}

}  // namespace Kelmar::inline Hoardkeep
