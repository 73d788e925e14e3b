// Signing in, and taking a game from the cloud, by hand. Whatever the player says and whatever goes wrong, the game,
// its save and its account stay together.

#include "rules/account/account_actions.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

#include "engine/web.h"
#include "online/folder_backend.h"
#include "online/server_controller.h"
#include "rules/account/cloud_file.h"
#include "rules/account/cloud_saves.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/game_run.h"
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
    bool deadly = false;  // it ends the program
};

struct Player : ISaveChoice, ISignIn, IPopups {
    explicit Player(const Case& each) : each(each) {}
    using IPopups::inquire;
    Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay&, const StatisticDisplay&) override {
        if (each.failingCall)
            each.deadly ? FileFaults::kill(each.failingCall) : FileFaults::fail(each.failingCall, EIO);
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

    Case each;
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

struct Tower : SingletonGameFlowState<Tower> {
    HoardkeepState gameState() const override { return HoardkeepState::Battle; }
    void onEnter(const Param&, HoardkeepState) override {}
};

// A device with its own game and account.
class Device : public RunningEngine {
protected:
    explicit Device(const Case& each, bool online = true) : player(std::make_shared<Player>(each)) {
        engine::Web::setReachable(online);
        start();
    }
    void start() {
        Service<ISaveChoice>::install(player);
        Service<ISignIn>::install(player);
        Service<IPopups>::install(player);
        Service<IBackend>::install(std::make_shared<FolderBackend>());
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        DevStateMachine::instance()->init();
        DevStateMachine::instance()->registerState(ResetUser::instance());
        DevStateMachine::instance()->registerState(Tower::instance());
        SaveLoadHandler::loadFromLocalData();
        const auto login = PlayFabController::instance()->initLogin();
        EXPECT_TRUE(engine::Engine::runUntil([&] { return login->isCompleted(); }));
        SynchronizedTime::setInitialized(true);
        if (dots()->count() == 0) NotifyController::instance()->activateNotifier("device");
        GameRun::instance()->onUpdate.fire(600);  // more was played here than anywhere else
        outcome(SaveLoadHandler::requestSaveGame(false));
        DevStateMachine::instance()->goToState(HoardkeepState::Battle);
    }
    template <class T>
    static T outcome(const Ref<Future<T>>& future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }));
        return future->value();
    }
    static Ref<Set<std::string>> dots() { return NotifyController::instance()->notifierSet(); }
    static std::string account() { return PlayFabController::instance()->activeClient().playFabId; }
    // Another player, whose game lies in the cloud.
    static std::string playAsAnna(const char* version) {
        const auto anna = std::make_shared<PlayFabClient>();
        outcome(TorqPlayFab::login(anna, TorqPlayFab::facebook("anna"), true, {}));
        upload(*anna, version);
        return anna->playFabId;
    }
    static void upload(const PlayFabClient& client, const char* version) {
        ProfileData cloud;
        cloud.Version = version;
        cloud.Notifier = {"cloud"};
        cloud.Statistics.emplace().totalActivePlayTime = TimeSpan::fromMinutes(1);
        const CloudFile file(client, PlayFabController::PlayFab_DATA_KEY);
        EXPECT_TRUE(outcome(file.upload(SaveLoadHandler::encodeSaveData(cloud))));
    }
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
    // The one that this device opens when the game starts.
    static std::string accountAtNextStart() {
        const auto client = std::make_shared<PlayFabClient>();
        return outcome(TorqPlayFab::login(client, TorqPlayFab::androidDeviceID(), false, {})).client.playFabId;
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

struct Offline : Device {
    Offline() : Device({"", Local, "device"}, false) {}
};

// Each start is a process of its own, on one disk.
struct Ending : Device {
    Ending() : Device(noChoice) { engine::Engine::reset(); }
    int play(const Case& each, const std::function<int()>& run) {
        const pid_t program = fork();
        if (program == 0) {
            engine::Options options;
            options.headless = true;
            options.data = folder;
            engine::Engine::start(options);
            player->each = each;
            start();
            _exit(run());
        }
        int status = 0;
        waitpid(program, &status, 0);
        return WEXITSTATUS(status);
    }
    const std::string folder = ownFolder();
};

const std::string newer = "Message_ErrorUpdateAppVersion", diskFails = "Exception_FailedToSave";

}  // namespace

TEST_P(SignInChoice, KeepsGameAndAccountTogether) {
    const std::string anna = playAsAnna(GetParam().version), before = account();
    AccountActions::linkPlatform(UserPlatform::FaceBook);
    finish();
    expectGame();
    EXPECT_EQ(account(), GetParam().otherAccount ? anna : before);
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
    upload(PlayFabController::instance()->activeClient(), GetParam().version);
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

TEST_F(Offline, SignsInOnceTheNetworkIsThere) {
    EXPECT_EQ(account(), "");
    engine::Web::setReachable(true);
    playAsAnna("1.0.0");
    AccountActions::linkPlatform(UserPlatform::FaceBook);
    finish();
    EXPECT_EQ(player->told, "");
    EXPECT_NE(account(), "");
    EXPECT_TRUE(PlatformController::instance()->linkedPlatform->at(UserPlatform::FaceBook));
}

TEST_F(Ending, BetweenTwoAccountsIsMadeUpForAtTheNextStart) {
    enum { Mixed, HerGame, OldGame };
    for (const bool deadly : {true, false}) {
        int steps = 0, taken = 0;
        for (int end = FileFaults::killed; end == FileFaults::killed; ++steps) {
            std::filesystem::remove_all(folder);
            const Case hindered{"", Cloud, "", true, "", "1.0.0", steps + 1, deadly};
            end = play(hindered, [&] {
                playAsAnna("1.0.0");
                AccountActions::linkPlatform(UserPlatform::FaceBook);
                finish();
                return FileFaults::stop() > steps ? FileFaults::killed : 0;
            });
            const int next = play({"", Cloud, ""}, [&] {
                AutoSaveController::instance()->cloudsavePref = true;
                outcome(CloudSaves::instance()->look());
                const bool herGame = dots()->at(0) == "cloud", herAccount = account() == playAsAnna("1.0.0");
                return herGame != herAccount ? Mixed : herGame ? HerGame : OldGame;
            });
            EXPECT_NE(next, Mixed) << "call " << steps + 1 << (deadly ? " kills" : " fails");
            taken += next == HerGame;
        }
        EXPECT_GE(steps - taken, 3);
        EXPECT_GE(taken, 5);
    }
}
