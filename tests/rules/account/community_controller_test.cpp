// Whoever comes by a friend's invitation makes that friend's eggs pay more.

#include "rules/account/community_controller.h"

#include <gtest/gtest.h>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/preferences.h"
#include "engine/web.h"
#include "online/backend_folder.h"
#include "online/folder_backend.h"
#include "online/server_controller.h"
#include "rules/account/play_fab_controller.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

// Plays invitations through the real controllers against a backend kept in a folder. A test makes
// the inviting account with a client of its own, then starts the game on another device, where the
// attribution tells of the referrer before the login and the redeeming follows it. The result is
// read from the controller's record, or from the backend by logging in as the inviter once more.
// The device id is shared by all of this, so whoever logs in has to set it first.
class Invitations : public RunningEngine {
protected:
    Invitations() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        Service<IBackend>::install(std::make_shared<FolderBackend>());
        Service<IAttribution>::install(std::make_shared<LocalAttribution>());
        CommunityController::instance()->init();
    }
    ~Invitations() override { engine::Settings::set("referrer", ""); }

    struct Account {
        Ref<PlayFabClient> client = std::make_shared<PlayFabClient>();
        std::string id;
        int friends = 0;
    };
    // Of somebody else, who plays on that device.
    static Account accountOn(const std::string& device) {
        // Stays changed after the return. In start("ben", accountOn("anna").id) the argument is
        // worked out first, so start still ends up on ben's device.
        engine::Device::current().id = device;
        Account account;
        const auto login = TorqPlayFab::login(account.client, TorqPlayFab::androidDeviceID(), true, {"Referrals"});
        engine::Engine::runUntil([&] { return login->isCompleted(); });
        account.id = account.client->playFabId;
        // Without the entry the count stays 0; only the length of the list matters, not who is in
        // it.
        if (const std::string* friends = login->value().info->readOnlyData.find("Referrals"))
            account.friends = static_cast<int>(JsonUtil::deserialize<std::vector<std::string>>(*friends).size());
        return account;
    }
    // The start of the game as the player sees it: what is known of the invitation comes before the account.
    static void start(const std::string& device, const std::string& referrer) {
        engine::Device::current().id = device;
        engine::Settings::set("referrer", referrer);
        TorqAppsFlyer::instance()->init("", "", "", false);
        steps(5);
        const auto login = PlayFabController::instance()->initLogin();
        ASSERT_TRUE(engine::Engine::runUntil([&] { return login->isCompleted(); }));
        // The login being complete is not enough, as the invitation is only passed on after it.
        steps(5);
    }
    // True means there is nothing left to pass on, not that a friend was found: an unknown id gets
    // here too.
    static bool settled() { return CommunityController::instance()->record->getValue().referred; }
};

}  // namespace

TEST_F(Invitations, ArePassedOnWhenTheAccountIsThereAndOnlyOnce) {
    start("ben", accountOn("anna").id);
    EXPECT_TRUE(settled());
    EXPECT_EQ(accountOn("anna").friends, 1);
    TorqAppsFlyer::instance()->init("", "", "", false);  // tells of it again
    steps(5);
    EXPECT_EQ(accountOn("anna").friends, 1);
}

TEST_F(Invitations, OfNobodyAreSettledToo) {
    start("ben", "nobody");
    EXPECT_TRUE(settled());
}

TEST_F(Invitations, ALoginBringsTheFriendsWhoMakeEggsPayMore) {
    const std::string code = "{\"referralCode\":\"" + accountOn("anna").id + "\"}";
    // Redeemed with ben's own client, so the controller first hears of this friend in anna's
    // login.
    const auto told = TorqPlayFab::executeCloudScript(accountOn("ben").client, {"redeemReferral", code});
    ASSERT_TRUE(engine::Engine::runUntil([&] { return told->isCompleted(); }));
    start("anna", "");
    EXPECT_FALSE(settled());
    // The second number counts decimals: 105 with two of them is 1.05, for one friend.
    EXPECT_EQ(CommunityController::instance()->getReferralMultiplier(), BigIntFloat(105, 2));
}

TEST_F(Invitations, NameTheAccountThatSendsThem) {
    const auto invite = [] {
        CommunityController::instance()->invite();
        steps(5);
        // Gives all that was shared so far, so a second invitation returns two links.
        return engine::Device::shared();
    };
    EXPECT_TRUE(invite().empty());  // nobody would know whose friends they are
    start("anna", "");
    const std::string link = "hoardkeep://invite?referrer=" + accountOn("anna").id;
    EXPECT_EQ(invite(), (std::vector<std::string>{link}));
    EXPECT_EQ(invite(), (std::vector<std::string>{link, link}));
}

TEST_F(Invitations, AreCountedAgainWhenThePlayerAsks) {
    const auto& community = *CommunityController::instance();
    start("anna", "");
    // Each friend adds 5 per cent up to double: 10 give 1.5 and 20 give 2, while 30 would give 2.5
    // and stay at 2.
    const struct {
        int friends;
        float screen;
        int eggs;  // per cent
    } cases[] = {{0, 1, 100}, {1, 1.05f, 105}, {10, 1.5f, 150}, {20, 2, 200}, {30, 2, 250}};
    for (const auto& [friends, screen, eggs] : cases) {
        {
            // Anna's is the only account here, hence at(0). The edit has to be saved before the
            // count is asked for.
            BackendFolder backend(engine::Paths::data() + "/backend");
            backend.accounts.at(0).ReadOnlyData["Referrals"] =
                JsonUtil::serialize(std::vector<std::string>(friends, "a"));
            backend.save();
        }
        const auto count = CommunityController::instance()->getReferralCount();
        ASSERT_TRUE(engine::Engine::runUntil([&] { return count->isCompleted(); }));
        EXPECT_EQ(count->value(), friends);
        EXPECT_FLOAT_EQ(community.record->getValue().referralMultiplier(), screen);
        EXPECT_EQ(community.getReferralMultiplier(), BigIntFloat(eggs, 2));
    }
    engine::Web::setReachable(false);
    // Fails at once, without the engine having to run.
    EXPECT_TRUE(CommunityController::instance()->getReferralCount()->isFailure());
}
