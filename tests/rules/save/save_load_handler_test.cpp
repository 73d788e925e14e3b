// Progress is never lost: the game is stopped or hindered at every step of a save, and started again.

#include "rules/save/save_load_handler.h"

#include <gmock/gmock.h>
#include <sys/wait.h>

#include <filesystem>

#include "core/base64.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/log.h"
#include "online/server_controller.h"
#include "rules/flow/game_run.h"
#include "rules/flow/notify_controller.h"
#include "rules/flow/shell_service.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/profile_data.h"
#include "tests/rules/save/file_faults.h"

using namespace Kelmar;
using engine::Files;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A game whose whole progress is the red dots that are lit, on a disk that outlives it.
class Saves : public testing::Test {
protected:
    Saves() { start(); }
    // The engine goes down first, so that the folder is removed only after the game that uses it
    // has ended.
    ~Saves() override {
        engine::Engine::reset();
        std::filesystem::remove_all(folder);
    }

    // Loads no save, which lets a test look at the game before its load. The folder stays the same
    // from one start to the next, so what is on the disk carries over.
    void start() {
        engine::Options options;
        options.headless = true;
        options.data = folder;
        engine::Engine::start(options);
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
    }
    // Both steps are needed before anything is written: a save that is requested before either of
    // them ends as "nothing". If the load throws, the clock stays unasked, and a test that goes on
    // from there has to set it itself.
    static void load() {
        SaveLoadHandler::loadFromLocalData();
        SynchronizedTime::setInitialized(true);  // the clock has been asked
    }
    void restart() {
        engine::Engine::reset();
        start();
        load();
    }
    // As the player left it who saved these dots, one after the other.
    void prepare(const std::vector<std::string>& dots) {
        // With every save file gone, the load begins an empty game. Each dot is then saved on its
        // own, so {"first", "second"} leaves "second" in data and "first" in backup. A failed
        // ASSERT leaves only this method, not the test that called it.
        for (const std::string& name : saveFiles()) Files::remove(file(name));
        load();
        for (const std::string& dot : dots) ASSERT_EQ(save(dot), "saved");
    }

    // The reset keeps exactly one dot lit, which is why lit() can look at the first one alone.
    static void light(const std::string& dot) {
        NotifyController::instance()->resetNotifierData();
        NotifyController::instance()->activateNotifier(dot);
    }
    static std::string lit() { return dots()->count() ? dots()->at(0) : ""; }
    static Ref<Set<std::string>> dots() { return NotifyController::instance()->notifierSet(); }

    // "saved", "nothing" or what went wrong.
    static std::string outcome(const Ref<Future<bool>>& save) {
        // The engine has to run until the save is over, since its result may come later than the
        // request. The value is read only after a failure is ruled out; false means that the save
        // was declined without an error.
        EXPECT_TRUE(engine::Engine::runUntil([&] { return save->isCompleted(); }));
        return save->isFailure() ? save->exception().message() : save->value() ? "saved" : "nothing";
    }
    static std::string save(const std::string& dot) {
        light(dot);
        return outcome(SaveLoadHandler::requestSaveGame(false));
    }
    static ProfileData another(const std::string& dot, const std::string& version = "1.0.0") {
        ProfileData data;
        data.Version = version;
        data.Notifier = {dot};
        return data;
    }

    // How often it stands in the log of this start.
    static auto logged(const std::string& line) {
        // Compares beginnings only, so a line counts whatever details follow. Tests that save more
        // than once take the difference of two counts.
        return std::ranges::count_if(engine::Log::lines(),
                                     [&](const auto& each) { return each.text.starts_with(line); });
    }

    std::string file(const std::string& name) const { return folder + "/" + name; }
    std::vector<std::string> saveFiles() const {
        std::vector<std::string> names;
        // The prefix "data" also takes in "data.unreadable", so prepare() clears that away as
        // well. The names keep the order in which Files::list gives them, and the tests compare
        // them in that order.
        for (const std::string& name : Files::list(folder))
            if (name.starts_with("data") || name == "backup" || name == "temp") names.push_back(name);
        return names;
    }

    // The process id keeps test programs that run side by side out of each other's folder. A
    // forked child still uses its parent's folder, as the name was made before the fork.
    const std::string folder = testing::TempDir() + "saves-" + std::to_string(getpid());
    const std::vector<std::vector<std::string>> disks{{}, {"first"}, {"first", "second"}};  // what was saved before
};

}  // namespace

TEST_F(Saves, SurviveTheEndOfTheProgramAtEveryStep) {
    // The status starts as killed to let the first round begin. The call at which the child dies
    // moves on by one until a child gets through and exits with 0: if a save made 6 calls, rounds
    // 1 to 6 would be killed and round 7 would be the last.
    int kills = 0;
    for (const auto& before : disks) {
        for (int call = 1, status = FileFaults::killed; status == FileFaults::killed; ++call) {
            prepare(before);
            // No write may be under way at the fork, which copies only the calling thread: one
            // that another thread had begun would never end in the child.
            SaveLoadHandler::finishWriting();
            const pid_t program = fork();
            if (program == 0) {
                light("last");
                // Set after the dot is lit and just before the request, so that call 1 is the
                // first one the save makes.
                FileFaults::kill(call);
                SaveLoadHandler::requestSaveGame(false);
                SaveLoadHandler::finishWriting();
                // Ends the child here, without exit handlers and without a return into the test,
                // whose fixture would remove the folder that the parent is about to read.
                _exit(0);
            }
            waitpid(program, &status, 0);
            status = WEXITSTATUS(status);
            // The parent's own game knows nothing of the child's save, so it has to start again
            // from the disk.
            restart();
            const std::string old = before.empty() ? "" : before.back();
            // A child that got through must have left "last". A killed one may have left "last" or
            // the dot before it, but nothing else: on the third disk that is "last" or "second".
            EXPECT_TRUE(lit() == "last" || (status != 0 && lit() == old)) << "call " << call << ": " << lit();
            EXPECT_EQ(logged("Local Data Corrupted"), 0);
            // Whatever the killed save left lying about must not get in the way of the next one.
            EXPECT_EQ(save("next"), "saved");
            load();
            EXPECT_EQ(lit(), "next");
            kills += status != 0;
        }
    }
    RecordProperty("kills", kills);
    // Three disks with at least six kills each. Fewer would mean that the loop ended before it had
    // tried the steps of a save.
    EXPECT_GE(kills, 3 * 6);
}

TEST_F(Saves, SurviveEveryFailingCallAndAFullDisk) {
    int failures = 0;
    for (const bool full : {false, true}) {
        for (const auto& before : disks) {
            bool reached = true;
            for (int call = 1; reached; ++call) {
                prepare(before);
                // The saves in prepare() have written this line too, so only the difference tells
                // about the save below.
                const auto completed = logged("Local Save Completed");
                FileFaults::fail(call, full ? ENOSPC : EIO, full);
                const std::string end = save("last");
                // Fewer calls than `call` means that the fault was never met, which makes this the
                // last round for this disk.
                reached = FileFaults::stop() >= call;
                // A failing call need not fail the whole save. What counts is that the answer is
                // true: "saved" must bring "last" back after the restart, and anything else the
                // dot before it.
                const bool saved = end == "saved";
                EXPECT_EQ(logged("Local Save Completed"), completed + saved);
                if (!saved) {
                    EXPECT_EQ(end, full ? "Exception_DiskFull" : "Exception_FailedToSave");
                }
                restart();
                EXPECT_EQ(lit(), saved ? "last" : before.empty() ? "" : before.back()) << "call " << call;
                EXPECT_EQ(save("next"), "saved");
                load();
                EXPECT_EQ(lit(), "next");
                failures += !saved;
            }
        }
    }
    RecordProperty("failures", failures);
    EXPECT_GE(failures, 2 * 3 * 4);
}

TEST_F(Saves, ThePlayerHearsOnceThatNothingCanBeSaved) {
    struct Player : IPopups {
        // Confirms at once, so no save waits for an answer, and keeps each message to be counted
        // at the end.
        Answer inquireException(const Exception& error, const std::string&) override {
            heard.push_back(error.message());
            return Future<>::success(ConfirmationResponse::Confirm);
        }
        std::vector<std::string> heard;
    };
    restart();
    const auto player = std::make_shared<Player>();
    Service<IPopups>::install(player);
    // Two failed saves in a row give one message, and the save that succeeds afterwards lets the
    // next failure be told again. Two rounds thus make two messages, not four.
    for (int i = 0; i < 2; ++i) {
        FileFaults::fail(1, ENOSPC, true);
        save("lost");
        save("lost too");
        FileFaults::stop();
        EXPECT_EQ(save("written"), "saved");
    }
    EXPECT_THAT(player->heard, ElementsAre("Exception_DiskFull", "Exception_DiskFull"));
}

TEST_F(Saves, AnUnreadableOneIsKeptAndTheOneBeforeItTakesItsPlace) {
    restart();
    ASSERT_EQ(save("first"), "saved");
    ASSERT_EQ(save("second"), "saved");
    const std::string whole = Files::read(file("data"));
    const std::string backup = Files::read(file("backup"));
    // The cuts fail at different stages. Half the length, rounded down to a multiple of 4 (48 of
    // 100), and the loss of the last 4 characters leave whole base64 groups but broken JSON; the
    // loss of one character breaks a group. The last three are sound JSON with the wrong content:
    // no object, no version, and an object where a list belongs.
    const std::string damages[] = {"",
                                   "  \n ",
                                   whole.substr(0, 1),
                                   whole.substr(0, whole.size() / 8 * 4),
                                   whole.substr(0, whole.size() - 4),
                                   whole.substr(0, whole.size() - 1),
                                   std::string(whole.size(), '\0'),
                                   toBase64("[]"),
                                   toBase64(R"({"Version": "one"})"),
                                   toBase64(R"({"Notifier": {}})")};
    for (const std::string& damage : damages) {
        Files::writeSynced(file("data"), damage);
        // Put back each time, because the second save at the end of a round replaces it.
        Files::writeSynced(file("backup"), backup);
        restart();
        EXPECT_EQ(lit(), "first") << damage;
        EXPECT_EQ(Files::read(file("data.unreadable")), damage);
        EXPECT_EQ(save("next"), "saved");
        EXPECT_EQ(Files::read(file("backup")), backup);  // until there are two good ones again
        EXPECT_EQ(save("after"), "saved");
        restart();
        EXPECT_EQ(lit(), "after");
    }
    // With no backup file at all, an unreadable save gives way to an empty game, and the load
    // doesn't throw.
    Files::remove(file("backup"));
    Files::writeSynced(file("data"), "");
    restart();
    EXPECT_EQ(lit(), "");
    EXPECT_THAT(saveFiles(), ElementsAre("data.unreadable"));
}

TEST_F(Saves, NothingIsWrittenWhenNoneCanBeRead) {
    struct Case {
        const char* what;
        std::string data, backup;
    };
    const std::string newer = SaveLoadHandler::encodeSaveData(another("future", "1.0.1"));
    const std::string old = SaveLoadHandler::encodeSaveData(another("old", "0.9.250"));
    // The dots have a form that this version can't decode, but the version can still be read. It
    // must be refused as newer, not set aside as damaged in favour of the older backup.
    const std::string unknown = toBase64(R"({"Version": "1.0.1", "Notifier": {"future": 1}})");
    const Case cases[] = {{"both are unreadable", "x", "y"},
                          {"it is a newer version's", newer, old},
                          {"it can't even be read", unknown, old},
                          {"only a newer version's is left", "x", newer}};
    for (const Case& each : cases) {
        engine::Engine::reset();
        Files::writeSynced(file("data"), each.data);
        Files::writeSynced(file("backup"), each.backup);
        // The load throws inside restart(), so the clock isn't set there. It is set below, or
        // "nothing" could be due to the clock alone.
        EXPECT_THROW(restart(), Error) << each.what;
        SynchronizedTime::setInitialized(true);
        EXPECT_EQ(save("new"), "nothing") << each.what;
        EXPECT_EQ(Files::read(file("data")), each.data) << each.what;
        EXPECT_EQ(Files::read(file("backup")), each.backup) << each.what;
    }
}

TEST_F(Saves, OneThatTheGameChokesOnCountsAsUnreadable) {
    restart();
    ASSERT_EQ(save("first"), "saved");
    ASSERT_EQ(save("second"), "saved");
    // Throws in the middle of the load, when the text has long been decoded and the dot is being
    // added to the set.
    const auto choking = dots()->onAdded().register_([](int, const std::string& dot) {
        if (dot == "second") throw Error("There is no such dot");
    });
    SaveLoadHandler::loadFromLocalData();
    EXPECT_EQ(lit(), "first");
    EXPECT_EQ(dots()->count(), 1);  // nothing is left of the other one
    EXPECT_THAT(saveFiles(), ElementsAre("backup", "data.unreadable"));
}

TEST_F(Saves, HalfAGameIsNeverSaved) {
    EXPECT_EQ(save("before the load"), "nothing");
    SaveLoadHandler::loadFromLocalData();
    EXPECT_EQ(save("before the clock was asked"), "nothing");
    EXPECT_THAT(saveFiles(), IsEmpty());
    SynchronizedTime::setInitialized(true);  // also when the server didn't answer
    EXPECT_EQ(save("first"), "saved");

    // A reset, with an automatic save due in the middle
    const auto autoSave = AutoSaveController::instance();
    autoSave->init();
    // From here until the next load no save may write. Otherwise the 91 seconds, one more than
    // needed, would put the emptied set on the disk, and the load would find no "first".
    SaveLoadHandler::closeSnapshots();
    NotifyController::instance()->resetNotifierData();
    GameRun::instance()->onUpdate.fire(91);
    SaveLoadHandler::loadFromLocalData();
    EXPECT_EQ(lit(), "first");
}

TEST_F(Saves, AnotherGameIsAdoptedWholeOrNotAtAll) {
    restart();
    ASSERT_EQ(save("mine"), "saved");
    // Refused for its version alone, without a fault on the disk, and the current game can still
    // be saved afterwards.
    EXPECT_EQ(outcome(SaveLoadHandler::requestSaveGame(another("future", "1.0.1"), false)),
              "Message_ErrorUpdateAppVersion");
    EXPECT_EQ(save("mine"), "saved");

    FileFaults::fail(1, EIO);
    const auto refused = SaveLoadHandler::requestSaveGame(another("theirs"), false);
    // While the other game is waiting to be written, the current one must not be saved over it.
    EXPECT_EQ(save("too early"), "nothing");
    EXPECT_EQ(outcome(refused), "Exception_FailedToSave");
    FileFaults::stop();
    EXPECT_EQ(save("mine"), "saved");  // the game goes on as if nothing had happened

    const auto adopted = SaveLoadHandler::requestSaveGame(another("theirs", "0.9.0"), false);
    // Pausing has to see the pending write through, as the restart right after it keeps only what
    // is on the disk.
    AutoSaveController::instance()->pause();  // the player leaves before it is written
    restart();
    EXPECT_EQ(lit(), "theirs");
    EXPECT_EQ(SaveLoadHandler::version(), VersionCode("0.9.0"));
}

TEST_F(Saves, TheGameIsSavedEvery90SecondsAndWhenThePlayerLeaves) {
    restart();
    const auto autoSave = AutoSaveController::instance();
    autoSave->init();
    // Counts the requests that this one update causes, whether or not they have been written yet.
    const auto saves = [](float seconds) {
        const auto before = logged("Requested Save Game");
        GameRun::instance()->onUpdate.fire(seconds);
        return logged("Requested Save Game") - before;
    };
    EXPECT_EQ(saves(89), 0);
    EXPECT_EQ(saves(1), 1);
    // One long update makes one save, not eleven, and the rest isn't carried over: 1000 seconds
    // leave 10 beyond the eleventh 90, and with 89 more a save would be due.
    EXPECT_EQ(saves(1000), 1);
    EXPECT_EQ(saves(89), 0);
    // A save by hand starts the 90 seconds anew; without that, 89 and 89 would make 178 and be
    // overdue.
    autoSave->save(false);
    EXPECT_EQ(saves(89), 0);
    light("last");
    autoSave->pause();
    restart();
    EXPECT_EQ(lit(), "last");
}

TEST(VersionCode, ComparesNumbersNotTexts) {
    EXPECT_LT(VersionCode("1.9.0"), VersionCode("1.10.0"));
    // A fourth part is ignored and leading zeros don't count. Three parts are the least, and 256
    // is already too great for one.
    EXPECT_EQ(VersionCode("1.2.3.4"), VersionCode("01.02.03"));
    EXPECT_EQ(VersionCode("01.02.03").toString(), "1.2.3");
    for (const char* text : {"", "1.2", "1.2.", "1.2.256", "1.-2.3", "1.2.x"})
        EXPECT_THROW(VersionCode{text}, FormatError) << text;
}
