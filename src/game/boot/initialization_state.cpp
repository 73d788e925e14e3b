#include "game/boot/initialization_state.h"

#include "engine/device.h"
#include "engine/engine.h"
#include "engine/preferences.h"
#include "game/shell/loading_ui_panel.h"
#include "host/assets/asset_manager.h"
#include "online/ad_service.h"
#include "online/attribution.h"
#include "online/notifications.h"
#include "online/server_controller.h"
#include "online/store_manager.h"
#include "rules/account/analytics_controller.h"
#include "rules/account/cloud_saves.h"
#include "rules/account/community_controller.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/game_run.h"
#include "rules/flow/shell_service.h"
#include "rules/items/reward.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/save_load_handler.h"

namespace Kelmar::inline Hoardkeep {

using TorqStage::attempt;
using TorqStage::LocalResourceLoader;

void InitializationState::onEnter(const Param&, HoardkeepState) {
    if (engine::Engine::isSecond()) return refuse();
    LoadingUIPanel::instance()->showPanel(false, "Loading_PlayerProfile");
    bool readable = true;
    try {
        SaveLoadHandler::loadFromLocalData();
    } catch (const LocalizedException&) {
        readable = false;
    }
    startServices();
    readable ? loadTower() : rescue();
}

void InitializationState::refuse() {
    Service<IPopups>::get()
        .inquire("Message_RunningAlready", "OK", ConfirmationType::Notification)
        ->onSuccess([](ConfirmationResponse) { engine::Engine::quit(1); });
}

// Without a save that can be read the game doesn't go on by itself. The cloud may have one, now or when there is a
// network again; or the player begins anew.
void InitializationState::rescue() {
    login()->onComplete([this](const Validation<bool>&) {
        CloudSaves::instance()->replaceUnreadable()->onComplete([this](const Validation<bool>& replaced) {
            if (!replaced.hasException() && replaced.value()) return loadTower();
            Service<IPopups>::get()
                .inquire("Message_SaveUnreadable_New", "Yes", ConfirmationType::Warning)
                ->onSuccess([this](ConfirmationResponse response) {
                    if (response == ConfirmationResponse::Confirm) {
                        SaveLoadHandler::beginAnew();
                        loadTower();
                    } else {
                        NextFrame::execute([this] { rescue(); });
                    }
                });
        });
    });
}

void InitializationState::loadTower() {
    LoadingUIPanel::instance()->showPanel(true, "Loading_GameScene");
    const auto scene = LocalResourceLoader::loadSceneAsync("battle", true);
    LoadingUIPanel::follow(scene);
    scene
        ->flatmap(attempt([](bool) {
            LoadingUIPanel::instance()->setLoadingProgress(1);
            return login();
        }))
        ->flatmap([](bool) { return CloudSaves::instance()->look(); })
        ->onComplete([this](const Validation<bool>&) { proceedToGame(); });
}

void InitializationState::startServices() {
    CommunityController::instance()->init();
    TorqNotificationManager::instance()->cancelAllNotifications();
    const bool debug = GameRun::instance()->debug();
    TorqAppsFlyer::instance()->init(engine::Settings::get("attribution.key"), engine::Device::current().appId,
                                    engine::Settings::get("attribution.link"), debug);
    TorqStoreManager::instance()->init(engine::Device::current().appId);
    auto& ads = Service<IAdService>::get();
    ads.init(engine::Settings::get("advertisements.key"), debug);
    ads.setOfferwallRewardAction([](const std::string& offer, int credits) {
        RewardDispatcher::dispatch(std::make_shared<CurrencyReward>(CurrencyType::HardCurrency, credits));
        AnalyticsController::instance()->sendCompletedOfferwallEvent(offer, credits);
        AutoSaveController::instance()->saveLocal();  // nobody pays them twice
    });
    AutoSaveController::instance()->init();
    ServerController::instance()->setTimeSource([] { return PlayFabController::instance()->getTime(); });
}

Ref<Future<bool>> InitializationState::login() {
    if (!GameRun::instance()->allowPlayFab) return Future<>::success(false);
    // A popup for a moment would only be a flicker.
    auto popup = SchedulerFactory::getScheduler()->addFrameTimeSchedule(
        0.3f, [] { Service<IPopups>::get().showLoading("LoadingLabel_Connecting"); });
    return PlayFabController::instance()->initLogin()->andThen([popup](const Validation<bool>&) mutable {
        popup.dispatch();
        engine::guarded(nullptr, [] { Service<IPopups>::get().hideLoading(); });
    });
}

void InitializationState::proceedToGame() {
    ServerController::instance()->synchronizeServerTime()->onComplete(
        [this](const Validation<bool>&) { goToState(HoardkeepState::TutorialCheck); });
}

// Automatic saves go to the cloud from now on, once it has been looked at.
void InitializationState::onExit(HoardkeepState) {
    AutoSaveController::instance()->cloudsavePref = GameRun::instance()->allowPlayFab;
}

}  // namespace Kelmar::inline Hoardkeep
