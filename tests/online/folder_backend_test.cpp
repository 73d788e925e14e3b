// Two games that share a folder meet at the backend in it, and nothing that comes from a player leads out of it.

#include "online/folder_backend.h"

#include <gmock/gmock.h>

#include "engine/files.h"
#include "engine/preferences.h"
#include "engine/web.h"
#include "online/outside_world.h"
#include "online/torq_play_fab.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;
using engine::Files;
using engine::Settings;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Backend : public RunningEngine {
protected:
    Backend() {
        Settings::set("backend.folder", folder);
        Service<IBackend>::install(std::make_shared<FolderBackend>());
    }

    using Client = Ref<PlayFabClient>;
    // Whoever plays on that device.
    static Client player(const std::string& device) {
        const auto client = std::make_shared<PlayFabClient>();
        EXPECT_TRUE(answer(TorqPlayFab::login(client, TorqPlayFab::customID(device), true, {})).isSuccess());
        return client;
    }
    template <class T>
    static Future<T>& answer(const Ref<Future<T>>& call) {
        EXPECT_FALSE(call->isCompleted()) << "before the call has returned";
        EXPECT_TRUE(engine::Engine::runUntil([&] { return call->isCompleted(); }));
        return *call;
    }
    template <class T>
    static std::string failure(const Ref<Future<T>>& call) {
        engine::Engine::runUntil([&] { return call->isCompleted(); });
        const auto* error = call->exception().template as<TorqPlayFabException>();
        return error ? error->localizationKey.key : "none";
    }
    static std::string run(const Client& client, const std::string& script, const std::string& parameter) {
        return answer(TorqPlayFab::executeCloudScript(client, {script, parameter})).value().functionResult;
    }
    static std::string readOnly(const Client& client, const std::string& key) {
        const auto data = answer(TorqPlayFab::getUserReadOnlyData(client, {key})).value();
        return data.contains(key) ? data.at(key) : "";
    }

    const std::string folder = engine::Paths::data() + "/cloud";
};

}  // namespace

TEST_F(Backend, ADeviceFindsItsAccountAgain) {
    const auto first = player("phone"), second = player("tablet");
    EXPECT_NE(first->playFabId, second->playFabId);
    EXPECT_EQ(player("phone")->playFabId, first->playFabId);

    // A sign-in that belongs to nobody yet moves from one account to the other.
    const auto anna = TorqPlayFab::facebook("anna");
    const auto found = std::make_shared<PlayFabClient>();
    EXPECT_EQ(failure(TorqPlayFab::login(found, anna, false, {})), "Exception_PlayFab_AccountNotFound");
    for (const Client& owner : {first, second}) {
        EXPECT_TRUE(answer(TorqPlayFab::link(owner, anna, true)).isSuccess());
        answer(TorqPlayFab::login(found, anna, false, {}));
        EXPECT_EQ(found->playFabId, owner->playFabId);
    }
    EXPECT_EQ(failure(TorqPlayFab::link(first, anna, false)), "Exception_PlayFab_Refused");
    EXPECT_EQ(failure(TorqPlayFab::login(found, TorqPlayFab::apple(""), true, {})), "Exception_PlayFab_Refused");
}

TEST_F(Backend, AnAccountHasManyDevices) {
    const auto play = [](const char* device) {
        const auto client = std::make_shared<PlayFabClient>();
        answer(TorqPlayFab::login(client, {PlayFabIdentity::Kind::AndroidDeviceID, device, {}}, true, {}));
        return client;
    };
    const auto first = play("phone"), second = play("tablet");
    const PlayFabIdentity tablet{PlayFabIdentity::Kind::AndroidDeviceID, "tablet", {}};
    for (const Client& owner : {first, second, first}) {
        EXPECT_TRUE(answer(TorqPlayFab::link(owner, tablet, true)).isSuccess());
        EXPECT_EQ(play("tablet")->playFabId, owner->playFabId);
        EXPECT_EQ(play("phone")->playFabId, first->playFabId);
    }
}

TEST_F(Backend, NothingIsAskedBeforeALogin) {
    const auto nobody = std::make_shared<PlayFabClient>();
    const auto time = TorqPlayFab::getTime(nobody);
    EXPECT_TRUE(time->isCompleted());
    EXPECT_EQ(failure(time), "Exception_PlayFab_NotAuthenticated");
    EXPECT_FALSE(Files::exists(folder));
}

TEST_F(Backend, NamesFromOutsideChooseNoPath) {
    const std::string hostile = "../../stolen";
    const auto guest = player(hostile);
    run(guest, "submitInvasionScore", R"({"StatisticName": "../../stolen", "score": 3})");
    run(guest, "redeemReferral", R"({"referralCode": "../../stolen"})");
    answer(TorqPlayFab::updatePlayerDisplayName(guest, hostile));
    const std::string address = answer(TorqPlayFab::getUploadDataURL(guest, hostile)).value();
    for (const std::string& place : {address, address + "/../../../stolen", std::string("backend://../../stolen")}) {
        const auto request = std::make_shared<engine::WebRequest>(place);
        request->method = "PUT";
        request->body = "loot";
        const auto sent = request->send();
        engine::Engine::runUntil([&] { return sent->done(); });
        EXPECT_EQ(request->status(), place == address ? 200 : 404);
    }
    EXPECT_TRUE(answer(TorqPlayFab::completeUploadData(guest, hostile)).isSuccess());
    EXPECT_THAT(Files::list(folder), ElementsAre("accounts.json", "files", "leaderboards.json", "lock"));
    EXPECT_THAT(Files::list(folder + "/files"), ElementsAre("1"));
}

TEST_F(Backend, FilesNamedByHandLeadNowhere) {
    const auto guest = player("phone");
    const std::string outside = engine::Paths::data() + "/secret";
    Files::writeSafely(outside, "kept");
    for (const std::string& file : {std::string("../../secret"), std::string(".."), std::string()}) {
        {
            BackendFolder edited(folder);
            edited.accounts.at(0).Files["GameData"] = edited.accounts.at(0).Uploads["GameData"] = file;
            edited.save();
        }
        EXPECT_EQ(answer(TorqPlayFab::getDownloadDataURL(guest, "GameData")).value(), "") << file;
        EXPECT_EQ(failure(TorqPlayFab::abortFileUpload(guest, "GameData")),
                  "Exception_PlayFab_NoEntityFileOperationPending");
        EXPECT_TRUE(answer(TorqPlayFab::getUploadDataURL(guest, "GameData")).isSuccess());
        EXPECT_TRUE(answer(TorqPlayFab::completeUploadData(guest, "GameData")).isSuccess());
        EXPECT_EQ(Files::read(outside), "kept");
    }
}

TEST_F(Backend, TheGamesOwnScriptsKeepFriendsAndScores) {
    const auto host = player("host"), guest = player("guest"), third = player("third");
    const auto redeem = [](const Client& who, const std::string& code) {
        return run(who, "redeemReferral", R"({"referralCode": ")" + code + "\"}");
    };
    EXPECT_THAT(redeem(guest, "nobody"), HasSubstr("1003"));
    EXPECT_THAT(redeem(guest, guest->playFabId), HasSubstr("1003"));
    EXPECT_THAT(redeem(guest, host->playFabId), HasSubstr(R"("errorCode":0)"));
    EXPECT_THAT(redeem(guest, host->playFabId), HasSubstr("1002"));
    EXPECT_THAT(redeem(third, host->playFabId), HasSubstr(R"("errorCode":0)"));
    EXPECT_EQ(readOnly(host, "Referrals"), R"([")" + guest->playFabId + R"(",")" + third->playFabId + R"("])");

    const auto submit = [](const Client& who, int wave) {
        return run(who, "submitInvasionScore",
                   R"({"StatisticName": "Development_InvasionLeaderBoard", "score": )" + std::to_string(wave) + "}");
    };
    submit(host, 7);
    submit(guest, 12);
    EXPECT_THAT(submit(guest, 5), HasSubstr(R"("score":12)"));  // the best one stays
    const auto entries = answer(TorqPlayFab::getLeaderboard(host, "Development_InvasionLeaderBoard", 10)).value();
    std::string ranking;
    for (const auto& entry : entries)
        ranking += std::to_string(entry.Position) + (entry.PlayFabId == host->playFabId ? "host" : "guest") +
                   std::to_string(entry.StatValue >> 23) + " ";
    EXPECT_EQ(ranking, "0guest12 1host7 ");
    const auto own = answer(TorqPlayFab::getPlayerRanking(third, "Development_InvasionLeaderBoard")).value();
    ASSERT_EQ(own.size(), 1u);
    EXPECT_EQ(own[0].PlayFabId, third->playFabId);

    run(host, "generateDevelopmentInvasion", "{}");
    const std::string key = "Development_WeeklyInvasionDetail";
    EXPECT_THAT(answer(TorqPlayFab::getTitleData(guest, {key, "none"})).value().at(key),
                HasSubstr(R"("invasionIndex":1)"));
    EXPECT_EQ(failure(TorqPlayFab::executeCloudScript(host, {"none", "{}"})), "Exception_PlayFab_CloudScriptNotFound");
}

TEST_F(Backend, TheWorldMayBeSlowOrGone) {
    const auto client = player("phone");
    auto& world = *OutsideWorld::instance();
    engine::Web::setDelay(2);
    const auto slow = TorqPlayFab::getTime(client);
    steps(19);
    EXPECT_FALSE(slow->isCompleted());
    steps(3);
    EXPECT_TRUE(slow->isSuccess());
    engine::Web::setDelay(0);
    world.clockAhead = TimeSpan::fromSeconds(100);
    const DateTime time = answer(TorqPlayFab::getTime(client)).value();
    EXPECT_EQ(time - WallClock::now(), TimeSpan::fromSeconds(100));
    world.failNext(600, "GetFiles");
    EXPECT_EQ(failure(TorqPlayFab::getTime(client)), "none");
    EXPECT_EQ(failure(TorqPlayFab::getDownloadDataURL(client, "GameData")), "Exception_PlayFab_600");
    EXPECT_EQ(TorqPlayFabException(600).message(), "Exception_PlayFab_Refused");  // as the player reads it
    EXPECT_EQ(failure(TorqPlayFab::getDownloadDataURL(client, "GameData")), "none");
    engine::Web::setReachable(false);
    EXPECT_EQ(failure(TorqPlayFab::getTime(client)), "Exception_PlayFab_Offline");
}
