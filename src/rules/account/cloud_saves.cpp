/*
 * Compares the running game with the save of its account in the cloud and carries out what
 * follows, one operation after another in a chain of futures. Looks and uploads download the
 * cloud's save and let mayReplace judge it: settle notes that the game may overwrite it, ask
 * leaves it to the player, and replaceGame puts it in the game's place. The fingerprints in
 * settled_ last for the run, while account_ and inDoubt_ travel with the profile.
 */
#include "rules/account/cloud_saves.h"

#include "engine/log.h"
#include "host/loading.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/game_run.h"
#include "rules/flow/reset_user_state_param.h"
#include "rules/flow/shell_service.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"

namespace Kelmar::inline Hoardkeep {

using CloudData = PlayFabController::CloudData;
using Done = Ref<Future<bool>>;
using TorqStage::attempt;

namespace {

PlayFabController& account() { return *PlayFabController::instance(); }
IPopups& popups() { return Service<IPopups>::get(); }
HoardkeepState currentState() { return DevStateMachine::instance()->currentState(); }
// Relies on the order of the enum: Initialization and the states with lower values count as
// starting.
bool isStarting() { return currentState() <= HoardkeepState::Initialization; }

// A fight or a lesson goes first, and so does the welcome after an absence.
bool canAsk() {
    if (isStarting()) return true;
    return (currentState() == HoardkeepState::Battle || currentState() == HoardkeepState::UI_IdleCashGain) &&
           !GameRun::instance()->leftAt && !Service<IShellService>::get().tutorialActive();
}

// Whoever had no network at the start is signed in first.
Ref<Future<CloudData>> download() {
    return account().loginLate()->flatmap([](bool) { return account().downloadCurrentCloudData(); });
}

// As long as no tower stands, the game only has to be read. Afterwards all of it begins anew.
Done load() {
    const auto reset = make<ResetUserStateParam>();
    // While starting, the local data is read directly. Later the promise travels with the state
    // change, and the future ends when the reset completes it.
    isStarting() ? reset->loaded.completeWith([] { return SaveLoadHandler::loadFromLocalData(); })
                 : DevStateMachine::instance()->goToState(HoardkeepState::ResetUser, reset);
    return reset->loaded.future();
}

// False once the player has heard of a failure.
Done orTell(const Done& done) {
    return Future<>::recoverWith(done, [](const Exception& error) {
        return popups().inquireException(error)->map([](ConfirmationResponse) { return false; });
    });
}

}  // namespace

template <class Action>
Done CloudSaves::next(Action action) {
    const Promise<bool> done;
    // An action that throws must still complete done, or whatever waits behind it would never
    // begin.
    const auto begin = [done, action] { done.completeWithFuture(Future<>::exceptionToFailure(action)); };
    // running_ is replaced before the action begins, so what the action itself asks of the queue
    // lines up behind it. An action must not wait for such a call: each would wait for the other.
    // The outcome of the one before doesn't matter; a failure lets the next begin, too.
    const Done before = std::exchange(running_, done.future());
    before ? before->onComplete([begin](const Validation<bool>&) { begin(); }) : begin();
    return done.future();
}

template <class Action>
Done CloudSaves::lookNext(Action action) {
    return next([action] { return download()->flatmap(attempt(action)); });
}

Done CloudSaves::look() {
    if (!GameRun::instance()->allowPlayFab) return Future<>::success(false);
    // While a question is open, a second look shares its answer. Queued behind it, it could put
    // the same question again.
    if (isAsking()) return running_;
    asked_ = false;
    return lookNext([this](const CloudData& cloud) { return mayReplace(cloud) ? settle(cloud) : ask(cloud); });
}

Done CloudSaves::upload(const SharedBytes& save) {
    // After a question that was put off, nothing goes up until a look clears asked_. Only a save
    // by hand gets past.
    if (asked_ && !byHand_) return Future<>::success(false);
    const Promise<bool> sent;
    // sent is kept apart from the queue's own future: it can end with false at once, while the
    // queue stays occupied until the player has answered.
    sent.completeWithFuture(lookNext([this, save, sent](const CloudData& cloud) {
        const bool isOurs = mayReplace(cloud);
        if (!isOurs && !byHand_) {
            sent.resolve(false);  // whoever waits for it doesn't wait for the player
            return ask(cloud);
        }
        if (isOurs) settle(cloud);
        settled_.insert(PlayFabController::fingerprint(save));  // it may arrive though the answer doesn't
        return account().uploadData(save)->andThen([this, cloud](const Validation<bool>& outcome) {
            // A save that only byHand_ let through is settled here, after the upload has
            // succeeded. If it fails, the doubt about the cloud's save remains.
            if (!outcome.hasException()) settle(cloud);
        });
    }));
    return sent.future();
}

Done CloudSaves::saveToCloud() {
    // upload reads the flag again after its download, so it stays set until the whole save has
    // ended, with or without an error.
    byHand_ = true;
    return AutoSaveController::instance()->saveLocalAndCloud(true)->andThen(
        [this](const Validation<bool>&) { byHand_ = false; });
}

Done CloudSaves::loadFromCloud() {
    return lookNext([this](const CloudData& cloud) {
        if (!cloud) throw TorqPlayFabException(PlayFabErrorCode::FileNotFound);
        engine::Log::info("Load From cloud succeed");
        popups().hideLoading();
        // mayReplace isn't consulted: the player sees both saves even where a look would have
        // settled it silently.
        return choose(cloud);
    });
}

Done CloudSaves::replaceUnreadable() {
    return lookNext([this](const CloudData& cloud) {
        if (!cloud || cloud->state != CloudSave::Readable) return Future<>::success(false);
        return popups()
            .inquire("Message_SaveUnreadable_Cloud", "Yes", ConfirmationType::Warning)
            ->flatmap([this, cloud](ConfirmationResponse response) {
                return response == ConfirmationResponse::Confirm ? orTell(replaceGame(*cloud))
                                                                 : Future<>::success(false);
            });
    });
}

Done CloudSaves::adopt(const CloudSave& cloud) {
    // The save is copied into the lambda, because the caller's may be gone when its turn comes.
    return next([this, cloud] { return replaceGame(cloud); });
}

Ref<Future<ConfirmOverwriteResponse>> CloudSaves::inquire(const CloudSave& cloud) {
    // ask lets only readable saves through to here. A load by hand, or the second download in
    // choose, can bring the other states, which then end as errors.
    if (cloud.state == CloudSave::Newer) throw LocalizedException("Message_ErrorUpdateAppVersion");
    if (cloud.state == CloudSave::Damaged) throw LocalizedException("Exception_SaveUnreadable");
    return Service<ISaveChoice>::get().inquire(cloud.StatisticDisplay, StatisticController::instance()->generateStat());
}

void CloudSaves::saveAccountToLocal(ProfileData& profile) const {
    // An empty account_ stands for the active account, whose id is written out. If the next run
    // meets a cloud save of another account, mayReplace can tell.
    profile.Account = account_.empty() ? account().activeClient().playFabId : account_;
    profile.InDoubt = inDoubt_;
}
void CloudSaves::loadAccountFromLocal(const ProfileData& profile) {
    account_ = profile.Account;
    inDoubt_ = profile.InDoubt;
}

bool CloudSaves::mayReplace(const CloudData& cloud) const {
    if (!cloud) return true;
    if (!account_.empty() && account_ != cloud->Account) return false;
    // Once there is a doubt or a first settlement, only fingerprints count. A doubt loaded from
    // the profile meets an empty set, so any save in the cloud leads to the player.
    if (inDoubt_ || !settled_.empty()) return settled_.contains(cloud->fingerprint);
    // A save of long ago doesn't know how long it was played: only the player can tell what it is worth.
    const TimeSpan played = cloud->Statistics ? cloud->Statistics->totalActivePlayTime : TimeSpan();
    // On a first look the longer play time wins: with 90 minutes in the cloud and 120 here, the
    // cloud's save may go; the other way round, the player is asked. Zero or missing time never
    // passes.
    return played > TimeSpan() && StatisticController::instance()->totalActivePlayTime() >= played;
}

Done CloudSaves::settle(const CloudData& cloud) {
    // An empty cloud leaves 0 in the set. As the set is then no longer empty, a save that turns up
    // later is judged by its fingerprint and not by play time.
    settled_.insert(cloud ? cloud->fingerprint : 0);
    account_.clear();
    asked_ = false;
    // The flag is cleared before the save, so the profile is written without the doubt. Without a
    // doubt nothing is written, which spares the disk at ordinary uploads.
    if (std::exchange(inDoubt_, false)) AutoSaveController::instance()->saveLocal();
    return Future<>::success(false);
}

Done CloudSaves::ask(const CloudData& cloud) {
    if (!std::exchange(inDoubt_, true)) AutoSaveController::instance()->saveLocal();  // playing on doesn't decide it
    // The doubt is noted even when no question can be put now. asked_ stays unset in a fight, so
    // the next look or upload tries again.
    if (asked_ || byHand_ || !canAsk()) return Future<>::success(false);
    asked_ = true;
    if (cloud->state == CloudSave::Readable) return orTell(choose(cloud));
    // The second time nothing is shown, but asked_ stays set and keeps uploads away until the next
    // look.
    if (std::exchange(damageTold_, true)) return Future<>::success(false);
    const bool isNewer = cloud->state == CloudSave::Newer;
    return popups()
        .inquire(isNewer ? "Message_CloudSaveNewer" : "Message_CloudSaveUnreadable", "Yes", ConfirmationType::Warning)
        ->flatmap([this, cloud](ConfirmationResponse response) {
            return response == ConfirmationResponse::Confirm ? settle(cloud) : Future<>::success(false);
        });
}

Done CloudSaves::choose(const CloudData& cloud) {
    return inquire(*cloud)->flatmap(attempt([=, this, asked = WallClock::passed()](ConfirmOverwriteResponse choice) {
        if (choice == ConfirmOverwriteResponse::Cancel) return Future<>::success(false);
        // A device that was left on soon learns where the game goes on.
        SchedulerFactory::getScheduler()->addFrameTimeSchedule(10, [] { AutoSaveController::instance()->save(true); });
        if (choice == ConfirmOverwriteResponse::Local) return settle(cloud);
        // An answer after 4 minutes takes the save as downloaded. After 6 minutes it is downloaded
        // again, and if its fingerprint has changed, the player has to choose anew.
        if (WallClock::passed() - asked < TimeSpan::fromMinutes(5)) return replaceGame(*cloud);
        popups().showLoading("LoadingLabel_Loading");
        const auto hide = [](const auto&) { popups().hideLoading(); };
        // The loading screen goes before the result is handled, also after a failed download, so
        // it doesn't cover a new question.
        return download()->andThen(hide)->flatmap(attempt([=, this](const CloudData& now) {
            // Somebody may have played on elsewhere.
            return !now ? settle(now) : now->fingerprint == cloud->fingerprint ? replaceGame(*now) : choose(now);
        }));
    }));
}

Done CloudSaves::replaceGame(const CloudSave& cloud) {
    popups().showLoading("LoadingLabel_Saving");
    return SaveLoadHandler::requestSaveGame(cloud, false)
        ->flatmap(attempt([](bool) { return load(); }))
        ->flatmap([this, fingerprint = cloud.fingerprint, inDoubt = inDoubt_](bool isNewest) -> Validation<bool> {
            if (!isNewest) {  // the former game has come back from the backup, which may not know of the doubt yet
                inDoubt_ = inDoubt;
                return LocalizedException("Exception_FailedToOverwriteAccount");
            }
            // What the game was just loaded from is also what lies in the cloud, so the next
            // upload may replace it.
            settled_.insert(fingerprint);
            asked_ = false;
            return true;
        })
        ->andThen([](const Validation<bool>&) { popups().hideLoading(); });
}

}  // namespace Kelmar::inline Hoardkeep
