// The start of the game looks at the cloud's save. Whatever the player says and whatever goes wrong, neither save is
// lost.

#include "rules/account/cloud_save_check.h"

#include <gmock/gmock.h>

#include "engine/device.h"
#include "online/folder_backend.h"
#include "online/server_controller.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/game_run.h"
#include "rules/flow/notify_controller.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"
#include "tests/engine/running_engine.h"
#include "tests/rules/save/file_faults.h"

using namespace Kelmar;
using enum ConfirmOverwriteResponse;

namespace {

struct Player : ISaveChoice {
    Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay&, const StatisticDisplay&) override {
        asked = true;
        if (diskFails) FileFaults::fail(1, EIO);  // from now on, when the answer is to be written
        return Future<>::success(ConfirmOverwriteResponse(choice));
    }
    ConfirmOverwriteResponse choice = Cancel;
    bool asked = false, diskFails = false;
};

struct Case {
    const char* name;
    int cloudMinutes;  // played; negative without a save
    ConfirmOverwriteResponse choice;
    bool asked;
    const char* game;  // that goes on
    bool cloudChecked;
    const char* version = "1.0.0";
    bool diskFails = false;
    bool foreign = false;  // with an expedition that no table of this game knows
};

const std::string uploaded = "Save To Cloud Success";

class CloudCheck : public RunningEngine, public testing::WithParamInterface<Case> {};

}  // namespace

TEST_P(CloudCheck, LosesNothing) {
    const Case& each = GetParam();
    const auto player = std::make_shared<Player>();
    player->choice = each.choice;
    player->diskFails = each.diskFails;
    Service<ISaveChoice>::install(player);
    Service<IBackend>::install(std::make_shared<FolderBackend>());
    SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
    const auto& account = *PlayFabController::instance();
    const auto wait = [](const auto& future) {
        ASSERT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }));
    };
    wait(PlayFabController::instance()->initLogin());
    ASSERT_TRUE(account.activeClient().isLoggedIn());

    ProfileData cloud;
    cloud.Version = each.version;
    cloud.Notifier = {"cloud"};
    if (each.foreign) cloud.Expedition = {std::make_shared<const ExpeditionRecord>()};
    cloud.Statistics.emplace().totalActivePlayTime = TimeSpan::fromMinutes(each.cloudMinutes);
    if (each.cloudMinutes >= 0) wait(PlayFabController::instance()->uploadData(SaveLoadHandler::encodeSaveData(cloud)));
    SaveLoadHandler::loadFromLocalData();
    SynchronizedTime::setInitialized(true);
    NotifyController::instance()->activateNotifier("device");
    GameRun::instance()->onUpdate.fire(600);  // ten minutes were played here
    wait(SaveLoadHandler::requestSaveGame(false));

    wait(CloudSaveCheck::run());
    FileFaults::stop();
    EXPECT_EQ(player->asked, each.asked);
    EXPECT_EQ(NotifyController::instance()->notifierSet()->at(0), each.game);
    const auto autoSave = AutoSaveController::instance();
    EXPECT_EQ(autoSave->cloudChecked, each.cloudChecked);
    SaveLoadHandler::loadFromLocalData();
    EXPECT_EQ(NotifyController::instance()->notifierSet()->at(0), each.game) << "at the next start";

    // Automatic saves reach the cloud when that loses nothing, or once the player has saved there by hand.
    autoSave->init();
    autoSave->cloudsavePref = true;
    const auto uploads = [&](const Ref<Future<bool>>& save) {
        const auto logged = [] {
            return std::ranges::count(engine::Log::last(engine::Log::Level::Info, 1000), uploaded);
        };
        const auto before = logged();
        engine::Engine::runUntil([&] {
            GameRun::instance()->onUpdate.fire(0.1f);
            return save->isCompleted();
        });
        return logged() - before;
    };
    EXPECT_EQ(uploads(autoSave->save(true)), each.cloudChecked);
    EXPECT_EQ(uploads(autoSave->saveLocalAndCloud(true)), 1);
    EXPECT_EQ(uploads(autoSave->save(true)), 1);
}

INSTANTIATE_TEST_SUITE_P(Game, CloudCheck,
                         testing::Values(Case{"NothingIsThere", -1, Cancel, false, "device", true},
                                         Case{"LessWasPlayedThere", 10, Cancel, false, "device", true},
                                         Case{"TheCloudsGoesOn", 11, Cloud, true, "cloud", true},
                                         Case{"TheDevicesGoesOn", 11, Local, true, "device", true},
                                         Case{"ThePlayerDecidesLater", 11, Cancel, true, "device", false},
                                         Case{"ItIsOfANewerVersion", 11, Cloud, true, "device", false, "1.0.1"},
                                         Case{"TheDiskFails", 11, Cloud, true, "device", false, "1.0.0", true},
                                         Case{"ItCantBeLoaded", 11, Cloud, true, "device", false, "1.0.0", false,
                                              true}),
                         [](const auto& info) { return info.param.name; });
