#include "rules/account/cloud_save_service.h"

#include <gtest/gtest.h>

#include "online/server_controller.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

// A gaming platform that answers when the test says so.
struct Platform : ISavedGames {
    bool isActive() const override { return true; }
    bool isAuthenticated() const override { return signedIn; }
    Answer<bool> authenticate() override { return signingIn.future(); }
    Answer<SavedGame> open(const std::string& name) override {
        opening = {};
        saved.name = name;
        return opening.future();
    }
    Answer<bool> commit(const SavedGame& game, const std::string& data) override {
        saved = game;
        content = data;
        committing = {};
        return committing.future();
    }
    Answer<std::string> read(const SavedGame&) override { return Future<>::success(std::string(content)); }

    bool signedIn = false;
    Promise<bool> signingIn, committing;
    Promise<SavedGame> opening;
    SavedGame saved;
    std::string content;
};

class CloudSaves : public RunningEngine {
protected:
    CloudSaves() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        Service<ISavedGames>::install(platform);
    }
    const std::shared_ptr<Platform> platform = std::make_shared<Platform>();
    const Ref<CloudSaveService> saves = CloudSaveService::instance();
};

}  // namespace

TEST_F(CloudSaves, SigningInTakesTenSecondsAtMost) {
    const auto login = saves->login();
    EXPECT_EQ(saves->login(), login);
    steps(98);
    EXPECT_FALSE(login->isCompleted());
    steps(5);
    EXPECT_EQ(login->exception().message(), "Login Failed: Timeout Reached");
    platform->signingIn.resolve(true);  // too late
    EXPECT_TRUE(login->isFailure());
    EXPECT_FALSE(saves->saveGameToCloud("mine")->value());
}

TEST_F(CloudSaves, OneIsWrittenAtATimeAndKeepsItsPlayedTime) {
    platform->signedIn = true;
    const auto first = saves->saveGameToCloud("first");
    EXPECT_EQ(saves->saveGameToCloud("second")->exception().message(), "Duplicated Open Saved Game Request");
    platform->opening.resolve({"Hoardkeep", "", TimeSpan::fromMinutes(125)});
    const auto shared = saves->saveGameToCloud("third");
    platform->committing.resolve(true);
    EXPECT_TRUE(first->value() && shared->value());
    EXPECT_EQ(platform->content, "first");
    EXPECT_EQ(platform->saved.totalTimePlayed, TimeSpan::fromMinutes(126));

    const auto failing = saves->loadSavedGameFromCloud();
    platform->opening.reject(SavedGameError(SavedGameStatus::TimeoutError));
    EXPECT_EQ(failing->exception().message(), "Fail to open saved file: TimeoutError");
}
