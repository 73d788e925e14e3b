/*
 * Keeps one named save at the platform's saved-game service and passes sign-in, saving and loading
 * on to it as futures. Saving and loading both open the save first, and the opened entry travels
 * down the future chain to the commit or the read. The future members remember the latest attempt
 * of each step, and one that hasn't completed makes a second request share it or fail.
 */
#include "rules/account/cloud_save_service.h"

#include "engine/log.h"
#include "engine/web.h"
#include "online/synchronized_time.h"

namespace Kelmar::inline Hoardkeep {
namespace {

template <class T>
bool isRunning(const Ref<Future<T>>& operation) {
    return operation && !operation->isCompleted();
}

// Says what could not be done.
template <class T>
Ref<Future<T>> orFail(const Ref<Future<T>>& answer, const std::string& what) {
    // Only the message gets through, behind the prefix; callers can't tell errors apart by the
    // type of the original one.
    const Promise<T> outcome;
    answer->onComplete([outcome, what](const Validation<T>& result) {
        result.hasException() ? outcome.reject(what + result.exception().message()) : outcome.completeWith(result);
    });
    return outcome.future();
}

}  // namespace

bool CloudSaveService::isSignedIn() const {
    const auto& platform = Service<ISavedGames>::get();
    return platform.isActive() && platform.isAuthenticated();
}

Ref<Future<bool>> CloudSaveService::login() {
    auto& platform = Service<ISavedGames>::get();
    if (!engine::Web::reachable()) return Future<>::failure<bool>("Login Failed: No internet connection");
    if (!platform.isActive()) return Future<>::failure<bool>("Login Failed: Service not initialized");
    if (platform.isAuthenticated()) return Future<>::success(false);
    if (isRunning(login_)) return login_;
    const Promise<bool> login;
    login_ = login.future();
    // An unanswered attempt is rejected after 10 seconds. Without that login_ would count as
    // running for good, and later calls would be handed the same future.
    auto timeout = SchedulerFactory::getScheduler()->addFixTimeSchedule(
        TIMEOUT, [login] { login.reject("Login Failed: Timeout Reached"); });
    platform.authenticate()->onComplete([login, timeout](const Validation<bool>& answer) mutable {
        timeout.dispatch();
        !answer.hasException() && answer.value() ? login.resolve(true) : login.reject("Login Failed");
    });
    return login.future();
}

Ref<Future<CloudSaveService::SavedGame>> CloudSaveService::openSavedGame() {
    // Saving and loading share open_, so a load that arrives while a save is still opening fails
    // here, and so does the reverse.
    if (isRunning(open_)) return Future<>::failure<SavedGame>("Duplicated Open Saved Game Request");
    return open_ = orFail(Service<ISavedGames>::get().open(filename), "Fail to open saved file: ");
}

Ref<Future<bool>> CloudSaveService::saveGameToCloud(const std::string& saveData) {
    if (!isSignedIn()) return Future<>::success(false);
    // save_ is set when the commit begins. Before that, a second save gets past this check and is
    // refused by openSavedGame.
    if (isRunning(save_)) {
        engine::Log::warning("Duplicated Save Game Request");
        return save_;
    }
    return openSavedGame()->flatmap([this, saveData](SavedGame game) {
        game.totalTimePlayed = game.totalTimePlayed + TimeSpan::fromMinutes(1);
        game.description = "Saved at: " + SynchronizedTime::now().toString();
        return save_ = orFail(Service<ISavedGames>::get().commit(game, saveData), "Fail to save on cloud: ");
    });
}

Ref<Future<std::string>> CloudSaveService::loadSavedGameFromCloud() {
    if (!isSignedIn()) return Future<>::failure<std::string>("User Not Login");
    if (isRunning(load_)) return Future<>::failure<std::string>("Duplicated Load Game Request");
    return openSavedGame()->flatmap([this](const SavedGame& game) {
        return load_ = orFail(Service<ISavedGames>::get().read(game), "Load Saved Game Failed: ");
    });
}

bool CloudSaveService::signout() {
    if (isSignedIn()) Service<ISavedGames>::get().signOut();
    return !isSignedIn();
}

}  // namespace Kelmar::inline Hoardkeep
