#include "rules/account/account_actions.h"

#include "engine/device.h"
#include "engine/log.h"
#include "host/loading.h"
#include "online/backend.h"
#include "rules/account/cloud_saves.h"
#include "rules/account/platform_controller.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/game_run.h"
#include "rules/flow/shell_service.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/version_code.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using CloudData = PlayFabController::CloudData;
using TorqStage::attempt;
using Done = Ref<Future<bool>>;  // false when the player has decided against it

ProcessWide<Done> running;

IPopups& popups() { return Service<IPopups>::get(); }
PlayFabController& account() { return *PlayFabController::instance(); }

// Whoever closes the window of the sign-in knows that nobody has signed in.
bool closedByPlayer(const Exception& error) {
    const auto* known = error.as<TorqPlatformException>();
    return known &&
           known->localizationKey == TorqPlatformException(TorqPlatformException::LOGIN_CANCEL).localizationKey;
}

// Whoever has started without a network is signed in first.
template <class Action>
void run(const std::string& waitingText, Action action) {
    popups().showLoading(waitingText);
    if (*running && !(*running)->isCompleted()) return;
    AutoSaveController::instance()->cloudsavePref = false;
    *running = account().loginLate()->flatmap(attempt([action](bool) { return action(); }));
    (*running)->onComplete([](const Validation<bool>& outcome) {
        popups().hideLoading();
        account().discardTempAccount();
        AutoSaveController::instance()->cloudsavePref = GameRun::instance()->allowPlayFab;
        if (outcome.hasException() && !closedByPlayer(outcome.exception()))
            popups().inquireException(outcome.exception());
    });
}

// The device goes first. Should the program end before the game has followed, the next start finds one that belongs to
// another account, and asks.
Done takeOverWithAccount(const CloudSave& cloud) {
    if (VersionCode(cloud.Version) > VersionCode(engine::Device::current().appVersion))
        throw LocalizedException("Message_ErrorUpdateAppVersion");
    popups().showLoading("LoadingLabel_Saving");
    return AutoSaveController::instance()
        ->saveLocal()
        ->flatmap([](bool saved) {
            return saved ? account().linkDevice(true)
                         : Future<>::failure<bool>(LocalizedException("Exception_FailedToSave"));
        })
        ->flatmap([cloud](bool) {
            const auto adopted = ConcurrentExtension::tryMap(CloudSaves::instance()->adopt(cloud), [](bool) {
                if (!account().overwriteAccount()) throw LocalizedException("Exception_FailedToOverwriteAccount");
                return true;
            });
            adopted->onFailure([](const Exception&) {
                account().linkDevice(false)->onFailure([](const Exception& error) { engine::Log::exception(error); });
            });
            return adopted;
        });
}

Done link(UserPlatform platform) {
    popups().showLoading("LoadingLabel_Connecting");
    return account().withdrawTempAccountAndForceLink(platform);
}

Done decline() { return Future<>::success(false); }

Done confirmLink(UserPlatform platform) {
    popups().hideLoading();
    return popups()
        .inquire("Warning_ConfirmLinkPlatform_" + toText(platform), "Yes", ConfirmationType::Warning)
        ->flatmap(attempt([platform](ConfirmationResponse response) {
            return response == ConfirmationResponse::Confirm ? link(platform) : decline();
        }));
}

Done linkOrTakeOver(UserPlatform platform, const CloudData& cloud) {
    popups().hideLoading();
    return CloudSaves::inquire(*cloud)->flatmap(attempt([platform, cloud](ConfirmOverwriteResponse choice) {
        switch (choice) {
            case ConfirmOverwriteResponse::Cloud:
                return takeOverWithAccount(*cloud);
            case ConfirmOverwriteResponse::Local:
                return link(platform);
            default:
                return decline();
        }
    }));
}

}  // namespace

void AccountActions::loadFromCloud() {
    run("LoadingLabel_Loading", [] { return CloudSaves::instance()->loadFromCloud(); });
}
void AccountActions::saveToCloud() {
    run("LoadingLabel_Saving", [] { return CloudSaves::instance()->saveToCloud(); });
}

void AccountActions::linkPlatform(UserPlatform platform) {
    run("LoadingLabel_Connecting", [platform] {
        return account().loginAndDownloadData(platform)->flatmap(attempt([platform](const CloudData& cloud) {
            return cloud ? linkOrTakeOver(platform, cloud) : confirmLink(platform);
        }));
    });
}

}  // namespace Kelmar::inline Hoardkeep
