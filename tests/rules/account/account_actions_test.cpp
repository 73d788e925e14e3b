// Signing in, and taking a game from the cloud, by hand. Whatever the player says and whatever goes wrong, the game,
// its save and its account stay together.

#include "rules/account/account_actions.h"

#include <gtest/gtest.h>

#include "online/folder_backend.h"
#include "online/server_controller.h"
#include "rules/account/cloud_file.h"
#include "rules/account/cloud_save_check.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/notify_controller.h"
#include "rules/flow/reset_user_state_param.h"
#include "rules/flow/shell_service.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"
#include "tests/engine/running_engine.h"
#include "tests/rules/save/file_faults.h"

using namespace Kelmar;
using enum ConfirmOverwriteResponse;

namespace {

struct Case {
    const char* name;
    ConfirmOverwriteResponse choice;
    const char* game;  // that goes on, now and at the next start
    bool otherAccount = false;
    std::string told{};  // the error that the player reads
    const char* version = "1.0.0";
    int failingCall = 0;  // of the disk, once the player has chosen
};

struct Player : ISaveChoice, ISignIn, IPopups {
    explicit Player(const Case& each) : each(each) {}
    using IPopups::inquire;
    Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay&, const StatisticDisplay&) override {
        if (each.failingCall) FileFaults::fail(each.failingCall, EIO);
        return Future<>::success(ConfirmOverwriteResponse(each.choice));
    }
    bool isSupported(UserPlatform) const override { return true; }
    Ref<Future<Credential>> login(UserPlatform) override { return Future<>::success(Credential{"anna", "anna"}); }
    Answer inquireException(const Exception& error, const std::string&) override {
        const auto* meant = error.as<LocalizedException>();
        told = meant ? meant->localizationKey.key : error.message();
        return Future<>::success(ConfirmationResponse::Confirm);
    }
    void showLoading(const std::string&) override { waiting = true; }
    void hideLoading() override { waiting = false; }

    const Case& each;
    std::string told;
    bool waiting = false;
};

// Begins anew as the game does, without its tower.
struct ResetUser : SingletonGameFlowState<ResetUser> {
    HoardkeepState gameState() const override { return HoardkeepState::ResetUser; }
    void onEnter(const Param& param, HoardkeepState) override {
        ++entered;
        const Promise<bool> loaded = param ? as<ResetUserStateParam>(param)->loaded : Promise<bool>();
        loaded.completeWith([] { return SaveLoadHandler::loadFromLocalData(); });
    }
    int entered = 0;
};

// A device with its own game and account.
class Device : public RunningEngine {
protected:
    explicit Device(const Case& each) : player(std::make_shared<Player>(each)) {
        Service<ISaveChoice>::install(player);
        Service<ISignIn>::install(player);
        Service<IPopups>::install(player);
        Service<IBackend>::install(std::make_shared<FolderBackend>());
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        DevStateMachine::instance()->init();
        DevStateMachine::instance()->registerState(ResetUser::instance());
        outcome(PlayFabController::instance()->initLogin());
        SaveLoadHandler::loadFromLocalData();
        SynchronizedTime::setInitialized(true);
        NotifyController::instance()->activateNotifier("device");
        outcome(SaveLoadHandler::requestSaveGame(false));
    }
    template <class T>
    static T outcome(const Ref<Future<T>>& future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }));
        return future->value();
    }
    static Ref<Set<std::string>> dots() { return NotifyController::instance()->notifierSet(); }
    void finish() {
        EXPECT_TRUE(engine::Engine::runUntil([this] { return !player->waiting; }));
        steps(3);
        FileFaults::stop();
    }

    const std::shared_ptr<Player> player;
};

class Choice : public Device, public testing::WithParamInterface<Case> {
protected:
    Choice() : Device(GetParam()) {}
    static std::string account() { return PlayFabController::instance()->activeClient().playFabId; }
    // The one that this device opens when the game starts.
    static std::string accountAtNextStart() {
        const auto client = std::make_shared<PlayFabClient>();
        return outcome(TorqPlayFab::login(client, TorqPlayFab::androidDeviceID(), false, {})).client.playFabId;
    }
    // A game from another device lies in the cloud.
    static void upload(const PlayFabClient& client) {
        ProfileData cloud;
        cloud.Version = GetParam().version;
        cloud.Notifier = {"cloud"};
        const CloudFile file(client, PlayFabController::PlayFab_DATA_KEY);
        EXPECT_TRUE(outcome(file.upload(SaveLoadHandler::encodeSaveData(cloud))));
    }
    void expectGame() const {
        EXPECT_EQ(player->told, GetParam().told);
        EXPECT_EQ(dots()->at(0), GetParam().game);
        EXPECT_EQ(outcome(SaveLoadHandler::requestSaveGame(false)), true) << "nothing is saved any more";
        SaveLoadHandler::loadFromLocalData();
        EXPECT_EQ(dots()->at(0), GetParam().game) << "at the next start";
    }
};
using SignInChoice = Choice;
using CloudChoice = Choice;

const Case noChoice{"None", Cancel, "device"};
struct Restart : Device {
    Restart() : Device(noChoice) {}
};

const std::string newer = "Message_ErrorUpdateAppVersion", diskFails = "Exception_FailedToSave";

}  // namespace

TEST_P(SignInChoice, KeepsGameAndAccountTogether) {
    const auto anna = std::make_shared<PlayFabClient>();
    outcome(TorqPlayFab::login(anna, TorqPlayFab::facebook("anna"), true, {}));
    upload(*anna);
    const std::string before = account();
    AccountActions::linkPlatform(UserPlatform::FaceBook);
    finish();
    expectGame();
    EXPECT_EQ(account(), GetParam().otherAccount ? anna->playFabId : before);
    EXPECT_EQ(accountAtNextStart(), account());
    EXPECT_EQ(PlatformController::instance()->linkedPlatform->at(UserPlatform::FaceBook),
              GetParam().told.empty() && GetParam().choice != Cancel);
}

INSTANTIATE_TEST_SUITE_P(Game, SignInChoice,
                         testing::Values(Case{"TheOtherGame", Cloud, "cloud", true}, Case{"ThisGame", Local, "device"},
                                         Case{"Neither", Cancel, "device"},
                                         Case{"ItIsOfANewerVersion", Cloud, "device", false, newer, "1.0.1"},
                                         Case{"TheDiskFails", Cloud, "device", false, diskFails, "1.0.0", 1}),
                         [](const auto& info) { return info.param.name; });

TEST_P(CloudChoice, IsTakenOverWholeOrNotAtAll) {
    upload(PlayFabController::instance()->activeClient());
    AccountActions::loadFromCloud();
    finish();
    expectGame();
}

INSTANTIATE_TEST_SUITE_P(Game, CloudChoice,
                         testing::Values(Case{"TheCloudsGame", Cloud, "cloud"}, Case{"ThisGame", Local, "device"},
                                         Case{"Neither", Cancel, "device"},
                                         Case{"ItIsOfANewerVersion", Cloud, "device", false, newer, "1.0.1"},
                                         Case{"TheDiskFails", Cloud, "device", false, diskFails, "1.0.0", 1}),
                         [](const auto& info) { return info.param.name; });

TEST_F(Restart, ComesOnlyWhenTheGameIsSaved) {
    NotifyController::instance()->activateNotifier("later");
    FileFaults::fail(1, ENOSPC, true);
    AutoSaveController::instance()->saveAndRestart();
    finish();
    EXPECT_EQ(player->told, "Exception_DiskFull");
    EXPECT_EQ(ResetUser::instance()->entered, 0);

    AutoSaveController::instance()->saveAndRestart();
    finish();
    EXPECT_EQ(ResetUser::instance()->entered, 1);
    EXPECT_TRUE(dots()->contains("later"));
}
