// The game looks at the cloud's save when it starts and whenever the player comes back. Whatever they say and whatever
// goes wrong, neither save is lost.

#include "rules/account/cloud_saves.h"

#include <gmock/gmock.h>

#include "core/base64.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/web.h"
#include "online/folder_backend.h"
#include "online/outside_world.h"
#include "online/server_controller.h"
#include "rules/account/account_actions.h"
#include "rules/account/cloud_file.h"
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

struct Player : ISaveChoice, IPopups {
    using IPopups::inquire;
    Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay&, const StatisticDisplay&) override {
        asked += "choice ";
        if (diskFails) FileFaults::fail(1, EIO, true);  // from now on, when the answer is to be written
        return thinks ? answer.future() : Future<>::success(ConfirmOverwriteResponse(choice));
    }
    Answer inquire(const std::string& message, const std::string&, ConfirmationType, bool) override {
        asked += message + " ";
        return Future<>::success(choice == Local ? ConfirmationResponse::Confirm : ConfirmationResponse::Cancel);
    }
    ConfirmOverwriteResponse choice = Cancel;
    std::string asked;
    bool diskFails = false, thinks = false;
    Promise<ConfirmOverwriteResponse> answer;
};

struct Case {
    const char* name;
    int cloudMinutes;  // played; negative without a save
    ConfirmOverwriteResponse choice;
    std::string asked;
    const char* game;  // that goes on
    bool goesUp;       // what is played from now on, by itself
    const char* version = "1.0.0";
    bool diskFails = false;
    bool foreign = false;  // with an expedition that no table of this game knows
    std::string save{};    // in place of a whole one
    bool strange = false;  // the game belongs to another account
};

const std::string lost = "listed, but its file is gone",
                  tooNew = toBase64(R"({"Version": "1.0.1", "Notifier": {"cloud": 1}})");

// A device on which ten minutes were played.
class CloudCheck : public RunningEngine, public testing::WithParamInterface<Case> {
protected:
    CloudCheck() {
        player->choice = GetParam().choice;
        player->diskFails = GetParam().diskFails;
        Service<ISaveChoice>::install(player);
        Service<IPopups>::install(player);
        Service<IBackend>::install(std::make_shared<FolderBackend>());
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
    }
    template <class T>
    static T wait(const Ref<Future<T>>& future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }));
        return future->value();
    }
    static void playHere() {
        SaveLoadHandler::loadFromLocalData();
        SynchronizedTime::setInitialized(true);
        NotifyController::instance()->activateNotifier("device");
        GameRun::instance()->onUpdate.fire(600);
        wait(SaveLoadHandler::requestSaveGame(false));
    }
    static void playElsewhere(PlayFabController& account) {
        const Case& each = GetParam();
        ProfileData cloud;
        cloud.Version = each.version;
        cloud.Notifier = {"cloud"};
        if (each.foreign) cloud.Expedition = {std::make_shared<const ExpeditionRecord>()};
        cloud.Statistics.emplace().totalActivePlayTime = TimeSpan::fromMinutes(each.cloudMinutes);
        const std::string save = each.save.empty() ? SaveLoadHandler::encodeSaveData(cloud) : each.save;
        if (each.cloudMinutes >= 0) wait(account.uploadData(save));
        if (each.save == lost)
            for (const auto& file : std::filesystem::directory_iterator(engine::Paths::data() + "/backend/files"))
                std::filesystem::remove(file);
    }
    // With all that is on its way to the cloud.
    static void tenSeconds() {
        for (int i = 0; i < 100; ++i) {
            GameRun::instance()->onUpdate.fire(0.1f);
            engine::Engine::step(0.1f);
        }
    }
    void expectGame() const {
        EXPECT_EQ(player->asked, GetParam().asked);
        EXPECT_EQ(NotifyController::instance()->notifierSet()->at(0), GetParam().game);
    }
    static std::string inTheCloud() {
        return wait(
            CloudFile(PlayFabController::instance()->activeClient(), PlayFabController::PlayFab_DATA_KEY).download());
    }

    const std::shared_ptr<Player> player = std::make_shared<Player>();
};

// The same device, left alone in its tower.
class CloudCheckLater : public CloudCheck {
protected:
    struct Tower : TorqStage::GameFlowState<HoardkeepState> {
        explicit Tower(HoardkeepState state) : state(state) {}
        HoardkeepState gameState() const override { return state; }
        void onEnter(const Param& param, HoardkeepState) override {
            if (param)
                as<ResetUserStateParam>(param)->loaded.completeWith(
                    [] { return SaveLoadHandler::loadFromLocalData(); });
        }
        void onExit(HoardkeepState) override {}
        HoardkeepState state;
    };
    CloudCheckLater() {
        DevStateMachine::instance()->init();
        for (const auto state : {HoardkeepState::Battle, HoardkeepState::ResetUser, HoardkeepState::UI_PowerSaving})
            DevStateMachine::instance()->registerState(make<Tower>(state));
        DevStateMachine::instance()->goToState(HoardkeepState::Battle);
    }
    // As long as it takes for the next automatic save.
    static void playOn() {
        GameRun::instance()->onUpdate.fire(91);
        steps(20);
    }
    void expectOutcome() const {
        expectGame();
        const std::string before = inTheCloud();
        for (int i = 0; i < 4; ++i) playOn();
        EXPECT_EQ(inTheCloud() != before, GetParam().goesUp);
        EXPECT_EQ(player->asked, GetParam().asked) << "once is enough";
    }
};

}  // namespace

TEST_P(CloudCheck, LosesNothing) {
    const Case& each = GetParam();
    ProfileData takenOver;
    if (each.strange) takenOver.Account = "another";
    wait(PlayFabController::instance()->initLogin());
    ASSERT_TRUE(PlayFabController::instance()->activeClient().isLoggedIn());
    playElsewhere(*PlayFabController::instance());
    playHere();
    if (each.strange) CloudSaves::instance()->loadAccountFromLocal(takenOver);

    wait(CloudSaves::instance()->look());
    FileFaults::stop();
    expectGame();
    const auto autoSave = AutoSaveController::instance();
    SaveLoadHandler::loadFromLocalData();
    EXPECT_EQ(NotifyController::instance()->notifierSet()->at(0), each.game) << "at the next start";

    // Automatic saves reach the cloud when that loses nothing, or once the player has saved there by hand.
    autoSave->init();
    autoSave->cloudsavePref = true;
    const auto goesUp = [](const Procedure<>& save) {
        const std::string before = inTheCloud();
        save();
        tenSeconds();
        return inTheCloud() != before;
    };
    const auto byItself = [&] { autoSave->save(true); };
    EXPECT_EQ(goesUp(byItself), each.goesUp);
    EXPECT_TRUE(goesUp(AccountActions::saveToCloud));
    EXPECT_TRUE(goesUp(byItself));
}

const std::string choice = "choice ", unreadable = "Message_CloudSaveUnreadable ", newer = "Message_CloudSaveNewer ";

INSTANTIATE_TEST_SUITE_P(
    Game, CloudCheck,
    testing::Values(Case{"NothingIsThere", -1, Cancel, "", "device", true},
                    Case{"LessWasPlayedThere", 10, Cancel, "", "device", true},
                    Case{"TheCloudsGoesOn", 11, Cloud, choice, "cloud", true},
                    Case{"TheDevicesGoesOn", 11, Local, choice, "device", true},
                    Case{"ThePlayerDecidesLater", 11, Cancel, choice, "device", false},
                    Case{"ItIsOfANewerVersion", 11, Cloud, choice, "device", false, "1.0.1"},
                    Case{"TheDiskFails", 11, Cloud, choice, "device", false, "1.0.0", true},
                    Case{"ItCantBeLoaded", 11, Cloud, choice, "device", false, "1.0.0", false, true},
                    Case{"ItIsDamagedAndReplaced", 0, Local, unreadable, "device", true, "", false, false, "rubbish"},
                    Case{"ItIsDamagedAndStays", 0, Cancel, unreadable, "device", false, "", false, false, "rubbish"},
                    Case{"ItIsLostAndReplaced", 0, Local, unreadable, "device", true, "", false, false, lost},
                    Case{"ItIsTooNewToBeReadAndStays", 0, Cancel, newer, "device", false, "", false, false, tooNew},
                    Case{"TheGameIsAnotherPlayers", 1, Local, choice, "device", true, "1.0.0", false, false, "", true}),
    [](const auto& info) { return info.param.name; });

TEST_P(CloudCheckLater, LosesNothing) {
    const auto autoSave = AutoSaveController::instance();
    const auto elsewhere = make<PlayFabController>();
    wait(elsewhere->initLogin());
    playElsewhere(*elsewhere);
    engine::Web::setReachable(false);
    EXPECT_TRUE(PlayFabController::instance()->initLogin()->isFailure());
    autoSave->init();
    autoSave->cloudsavePref = true;
    playHere();
    steps(310);  // the second attempt comes to nothing, too
    playOn();

    engine::Web::setReachable(true);
    DevStateMachine::instance()->goToState(HoardkeepState::UI_PowerSaving);
    GameRun::instance()->onUpdate.fire(8 * 3600);
    steps(20);
    EXPECT_EQ(player->asked, "") << "while nobody is there";
    DevStateMachine::instance()->goToState(HoardkeepState::Battle);
    playOn();
    playOn();
    const std::string once = player->asked;
    playOn();
    EXPECT_EQ(player->asked, once);
    wait(CloudSaves::instance()->look());  // back from an absence
    expectOutcome();
}

INSTANTIATE_TEST_SUITE_P(Game, CloudCheckLater,
                         testing::Values(Case{"NothingIsThere", -1, Cancel, "", "device", true},
                                         Case{"TheCloudsGoesOn", 60, Cloud, choice, "cloud", true},
                                         Case{"ThePlayerDecidesLater", 60, Cancel, choice + choice, "device", false},
                                         Case{"ItIsDamagedAndStays", 0, Cancel, unreadable, "device", false, "", false,
                                              0, "rubbish"}),
                         [](const auto& info) { return info.param.name; });

namespace {

// This one is left on, and has sent its saves.
class TwoDevicesAtOnce : public CloudCheckLater {
protected:
    TwoDevicesAtOnce() {
        wait(PlayFabController::instance()->initLogin());
        const auto autoSave = AutoSaveController::instance();
        autoSave->init();
        playHere();
        autoSave->cloudsavePref = true;
        wait(CloudSaves::instance()->look());
        for (int i = 0; i < 4; ++i) playOn();
        EXPECT_EQ(player->asked, "") << "about saves of its own";
        EXPECT_NE(inTheCloud(), "");
        wait(elsewhere->initLogin());
        playElsewhere(*elsewhere);
    }
    const Ref<PlayFabController> elsewhere = make<PlayFabController>();
};

}  // namespace

TEST_P(TwoDevicesAtOnce, DontOverwriteEachOther) {
    for (int i = 0; i < 4; ++i) playOn();
    expectOutcome();
}

TEST_P(TwoDevicesAtOnce, DontDoSoWhenThePlayerComesBack) {
    wait(CloudSaves::instance()->look());
    expectOutcome();
}

// Who only wants to see what lies there, or can't load it, has given up neither.
TEST_P(TwoDevicesAtOnce, LoadingByHandDecidesNoMoreThanThePlayerDoes) {
    AccountActions::loadFromCloud();
    steps(20);
    EXPECT_EQ(player->asked, choice);
    for (int i = 0; i < 4; ++i) playOn();
    EXPECT_EQ(player->asked, GetParam().goesUp ? choice : choice + choice);
    EXPECT_EQ(NotifyController::instance()->notifierSet()->at(0), GetParam().game);
    EXPECT_EQ(wait(elsewhere->downloadCurrentCloudData())->Notifier.at(0),
              GetParam().choice == Local ? "device" : "cloud");
}

INSTANTIATE_TEST_SUITE_P(Game, TwoDevicesAtOnce,
                         testing::Values(Case{"TheOtherGoesOn", 1, Cloud, choice, "cloud", true},
                                         Case{"ThisOneGoesOn", 1, Local, choice, "device", true},
                                         Case{"ThePlayerDecidesLater", 1, Cancel, choice, "device", false},
                                         Case{"ItIsOfANewerVersion", 1, Cloud, choice, "device", false, "1.0.1"}),
                         [](const auto& info) { return info.param.name; });

namespace {

// The player leaves this device as it is and plays on another one over night.
class OverNight : public CloudCheck {
protected:
    OverNight() { wait(PlayFabController::instance()->initLogin()); }
    static void playElsewhere(const char* when, int minutes) {
        ProfileData cloud;
        cloud.Version = "1.0.0";
        cloud.Notifier = {when};
        cloud.Statistics.emplace().totalActivePlayTime = TimeSpan::fromMinutes(minutes);
        wait(PlayFabController::instance()->uploadData(SaveLoadHandler::encodeSaveData(cloud)));
    }
    static std::string cloudsGame() {
        return wait(PlayFabController::instance()->downloadCurrentCloudData())->Notifier.at(0);
    }
};

}  // namespace

TEST_P(OverNight, AQuestionThatWaitedBringsBackNoOldSave) {
    playElsewhere("evening", 60);
    playHere();
    player->thinks = true;
    const auto look = CloudSaves::instance()->look();
    ASSERT_TRUE(engine::Engine::runUntil([&] { return !player->asked.empty(); }));
    engine::Engine::away(TimeSpan::fromHours(8));
    playElsewhere("morning", 300);
    player->thinks = false;
    player->answer.resolve(Cloud);
    wait(look);
    EXPECT_EQ(NotifyController::instance()->notifierSet()->at(0), "morning");
}

TEST_P(OverNight, AQuestionPutOffIsNotAnsweredByPlayingOn) {
    playElsewhere("evening", 11);
    playHere();
    player->choice = Cancel;
    wait(CloudSaves::instance()->look());
    GameRun::instance()->onUpdate.fire(600);
    wait(SaveLoadHandler::requestSaveGame(false));
    SaveLoadHandler::loadFromLocalData();  // nor by another start
    wait(CloudSaves::instance()->look());
    EXPECT_EQ(player->asked, choice + choice);
    AutoSaveController::instance()->init();
    AutoSaveController::instance()->cloudsavePref = true;
    AutoSaveController::instance()->save(true);
    tenSeconds();
    EXPECT_EQ(cloudsGame(), "evening");
}

TEST_P(OverNight, AQuestionThatIsOpenWhenTheProgramEndsIsAskedAgain) {
    playHere();
    wait(CloudSaves::instance()->look());
    playElsewhere("evening", 5);  // by play time alone the device's game would win
    player->thinks = true;
    CloudSaves::instance()->look();
    ASSERT_TRUE(engine::Engine::runUntil([&] { return !player->asked.empty(); }));
    SaveLoadHandler::finishWriting();
    const std::string disk = engine::Files::read(engine::Paths::data() + "/data");

    player->thinks = false;
    const auto nextStart = make<CloudSaves>();
    nextStart->loadAccountFromLocal(SaveLoadHandler::decodeSaveData(disk));
    wait(nextStart->look());
    EXPECT_EQ(player->asked, choice + choice);
}

TEST_P(OverNight, ASaveOfTheEveningStaysOnTheDevice) {
    playHere();
    const auto autoSave = AutoSaveController::instance();
    autoSave->init();
    autoSave->cloudsavePref = true;
    wait(CloudSaves::instance()->look());
    autoSave->save(false);
    autoSave->pause();  // while it is still on its way to the disk
    engine::Engine::away(TimeSpan::fromHours(8));
    playElsewhere("morning", 300);
    tenSeconds();
    EXPECT_EQ(cloudsGame(), "morning");
}

INSTANTIATE_TEST_SUITE_P(Game, OverNight, testing::Values(Case{"Cloud", 0, Cloud}),
                         [](const auto& info) { return info.param.name; });

namespace {

// This device has played for ten minutes, another one for five since.
class Later : public OverNight {
protected:
    Later() {
        playHere();
        AutoSaveController::instance()->init();
        AutoSaveController::instance()->cloudsavePref = true;
        wait(CloudSaves::instance()->look());
        playElsewhere("elsewhere", 5);
        player->choice = Cancel;
    }
    static void autoSave() {
        AutoSaveController::instance()->save(true);
        tenSeconds();
    }
};

// What it is told about the files is on the device already when that falls asleep.
struct SleepyBackend : FolderBackend {
    using Texts = IBackend::Texts;
    Answer<Texts> getFiles(const PlayFabClient& client) override {
        const auto files = FolderBackend::getFiles(client);
        if (!sleeps) return files;
        const Promise<Texts> late;
        files->onSuccess([this, late](const Texts& found) { wake = [late, found] { late.resolve(found); }; });
        return late.future();
    }
    bool sleeps = false;
    Procedure<> wake;
};

}  // namespace

TEST_P(Later, IsAskedAgainOnlyWhenThePlayerComesBack) {
    for (int i = 0; i < 3; ++i) {
        playElsewhere("elsewhere", 6 + i);  // it is left on, too
        autoSave();
    }
    EXPECT_EQ(player->asked, choice);
    CloudSaves::instance()->look();        // power saving ends
    wait(CloudSaves::instance()->look());  // and so does an absence
    EXPECT_EQ(player->asked, choice + choice);

    engine::Web::setReachable(false);
    CloudSaves::instance()->look();
    tenSeconds();
    engine::Web::setReachable(true);
    autoSave();
    EXPECT_EQ(player->asked, choice + choice + choice);
    EXPECT_EQ(cloudsGame(), "elsewhere");
}

TEST_P(Later, NobodyWhoLeavesWaitsForAQuestion) {
    player->thinks = true;
    engine::Web::setDelay(1);
    autoSave();
    const auto leaving = AutoSaveController::instance()->save(true);
    tenSeconds();
    EXPECT_EQ(player->asked, choice);
    EXPECT_TRUE(leaving->isCompleted());
}

// What is chosen at the start can't be saved yet: the clock isn't known.
TEST_P(Later, AChoiceThatFailsAtTheStartStaysOpen) {
    ProfileData broken;
    broken.Version = "1.0.0";
    broken.Notifier = {"broken"};
    broken.Expedition = {std::make_shared<const ExpeditionRecord>()};
    broken.Statistics.emplace().totalActivePlayTime = TimeSpan::fromMinutes(11);
    wait(PlayFabController::instance()->uploadData(SaveLoadHandler::encodeSaveData(broken)));
    SynchronizedTime::setInitialized(false);
    SaveLoadHandler::loadFromLocalData();
    player->choice = Cloud;
    const auto nextStart = make<CloudSaves>();
    const auto look = nextStart->look();
    EXPECT_TRUE(engine::Engine::runUntil([&] { return look->isCompleted(); }));
    SynchronizedTime::setInitialized(true);
    GameRun::instance()->onUpdate.fire(120);
    player->choice = Cancel;
    wait(nextStart->look());
    EXPECT_EQ(player->asked, choice + choice);
}

TEST_P(OverNight, AnEmptyCloudMayHaveBeenFilledWhileTheDeviceSlept) {
    const auto backend = std::make_shared<SleepyBackend>();
    Service<IBackend>::install(backend);
    playHere();
    AutoSaveController::instance()->init();
    AutoSaveController::instance()->cloudsavePref = true;
    backend->sleeps = true;
    AutoSaveController::instance()->save(true);
    tenSeconds();
    ASSERT_TRUE(backend->wake);
    backend->sleeps = false;
    engine::Engine::away(TimeSpan::fromHours(8));
    playElsewhere("morning", 300);
    backend->wake();
    tenSeconds();
    EXPECT_EQ(cloudsGame(), "morning");
}

INSTANTIATE_TEST_SUITE_P(Game, Later, testing::Values(Case{"Cloud", 0, Cloud}),
                         [](const auto& info) { return info.param.name; });

// A save by hand that never arrived has replaced nothing, so the other game is still somebody's.
TEST_P(Later, AFailedSaveByHandGivesNothingUp) {
    autoSave();
    EXPECT_EQ(player->asked, choice);
    OutsideWorld::instance()->failNext(1199, "PUT");
    AccountActions::saveToCloud();
    tenSeconds();
    EXPECT_EQ(cloudsGame(), "elsewhere") << "it failed";
    autoSave();
    EXPECT_EQ(cloudsGame(), "elsewhere") << "nobody asked";
}

TEST_P(Later, ByHandItGoesUpFromAFullDisk) {
    autoSave();
    EXPECT_EQ(player->asked, choice);
    FileFaults::fail(1, ENOSPC);
    AccountActions::saveToCloud();
    tenSeconds();
    FileFaults::stop();
    EXPECT_EQ(cloudsGame(), "device");
}

// Who quits with a full disk waits for the cloud, the only place that is left.
TEST_P(OverNight, QuittingWithAFullDiskWaitsForTheCloud) {
    playHere();
    AutoSaveController::instance()->init();
    AutoSaveController::instance()->cloudsavePref = true;
    FileFaults::fail(1, ENOSPC);
    bool sent = false;
    AutoSaveController::instance()->save(true)->onComplete(
        [&](const auto&) { sent = engine::Log::contains("Save To Cloud Success"); });
    tenSeconds();
    FileFaults::stop();
    EXPECT_TRUE(sent);
}
