// The account and its save in the cloud, through good and bad connections.

#include "rules/account/play_fab_controller.h"

#include <gmock/gmock.h>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/web.h"
#include "online/folder_backend.h"
#include "online/outside_world.h"
#include "online/server_controller.h"
#include "rules/account/cloud_file.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"
#include "rules/tower/statistic_controller.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

// Signs in whoever is named, with the name as the token.
struct SignIn : ISignIn {
    bool isSupported(UserPlatform platform) const override {
        // While more is empty it equals no platform, so only FaceBook is supported.
        return platform == UserPlatform::FaceBook || platform == more;
    }
    Ref<Future<Credential>> login(UserPlatform) override {
        ++questions;
        const Promise<Credential> answer;
        // The answer comes later, while the engine runs, and reads name and refusal only then. The
        // promise is copied into the callback and still completes the future returned below.
        OutsideWorld::instance()->answer([this, answer] {
            name.empty() ? answer.reject(SignInError(refusal, "")) : answer.resolve({name, name});
        });
        return answer.future();
    }
    Ref<Future<bool>> isAuthorized(UserPlatform, const std::string& userId) override {
        // Answers at once and does not count as a question, so tests can tell a check from a
        // login.
        return Future<>::success(userId == name);
    }
    // Serves as user id and token alike; when empty, every login is refused.
    std::string name = "anna";
    SignInError::Reason refusal = SignInError::Reason::Cancelled;  // of whoever has no name
    // Counts logins, also refused ones, to show where the player is not bothered.
    int questions = 0;
    std::optional<UserPlatform> more;
};

// Each test has its own folder backend and one SignIn that all its controllers share, so two
// devices signing in are the same player unless the name is changed. Accounts are told apart by
// device id, and saves by the owner's name written into them.
class Account : public RunningEngine {
protected:
    Account() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        Service<IBackend>::install(std::make_shared<FolderBackend>());
        // The member is declared further down but already set, since member initializers run
        // before the constructor's body. It is the same object that the tests change later.
        Service<ISignIn>::install(signIn);
    }

    // Runs the engine until the future is complete, then wraps its value or exception, so that a
    // failure can be looked at instead of being thrown.
    template <class T>
    static Validation<T> outcome(const Ref<Future<T>>& future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }));
        return future->isFailure() ? Validation<T>(future->exception()) : Validation<T>(future->value());
    }
    // Gives the key of a localized exception and the plain message of any other. A success gives
    // an empty text, which the table of failing uploads relies on.
    template <class T>
    static std::string failure(const Ref<Future<T>>& future) {
        const auto result = outcome(future);
        const auto* error = result.exception().template as<LocalizedException>();
        return error ? error->localizationKey.key : result.exception().message();
    }
    static std::string saveOf(const std::string& owner) {
        ProfileData data;
        // The list of notifiers serves as a label here, which ownerOf reads back from its first
        // entry.
        data.Notifier = {owner};
        return SaveLoadHandler::encodeSaveData(data);
    }
    // Whose save it is.
    static std::string ownerOf(const Ref<Future<PlayFabController::CloudData>>& download) {
        const auto data = outcome(download);
        EXPECT_FALSE(data.hasException()) << data.exception().message();
        // A download without a save is a success without data, which is different from a failed
        // one.
        return data.value() ? data.value()->Notifier.at(0) : "nobody";
    }
    // An installation with the account of its device.
    static Ref<PlayFabController> play(const std::string& device) {
        // The id stays set after the return. Playing twice on one device gives two controllers
        // with the same account, like a game that was installed again.
        engine::Device::current().id = device;
        const auto controller = make<PlayFabController>();
        EXPECT_TRUE(outcome(controller->initLogin()).value());
        return controller;
    }
    static void upload(const Ref<PlayFabController>& controller, const std::string& owner) {
        EXPECT_TRUE(outcome(controller->uploadData(saveOf(owner))).value());
    }

    const std::shared_ptr<SignIn> signIn = std::make_shared<SignIn>();
};

}  // namespace

TEST_F(Account, IsThereAsSoonAsTheNetworkIs) {
    int logins = 0;
    const auto controller = make<PlayFabController>();
    const auto following = controller->onLoginEvent.register_([&](const TorqLoginResult&) { ++logins; });
    engine::Web::setReachable(false);
    const auto first = controller->initLogin();
    EXPECT_EQ(failure(first), "Exception_WebRequest_NetworkError");
    EXPECT_EQ(failure(controller->getTime()), "Client Not Log In");
    engine::Web::setReachable(true);
    // The same future comes back although it has failed, so asking again starts no further
    // attempts beside the ones already under way.
    EXPECT_EQ(controller->initLogin(), first);  // no second chain
    // The next attempt is due about 300 steps after the failure: after 299 there is no login yet,
    // five steps later there is exactly one.
    steps(299);
    EXPECT_EQ(logins, 0);
    steps(5);
    EXPECT_EQ(logins, 1);
    // A future completes only once, so the later success is told by onLoginEvent alone.
    EXPECT_TRUE(first->isFailure());
    EXPECT_FALSE(outcome(controller->getTime()).hasException());
}

TEST_F(Account, TellsThePlayersNameAtEachLogin) {
    EXPECT_EQ(outcome(play("phone")->updatePlayerDisplayName("Anna")).value(), "Anna");
    const auto statistics = StatisticController::instance();
    // This is another controller than the one that set the name, but the device is still the
    // phone. The name can therefore only have come with the login to the same account.
    outcome(PlayFabController::instance()->initLogin());
    EXPECT_EQ(statistics->getStatistic<std::string>(StatisticController::USERNAME), "Anna");
}

TEST_F(Account, ItsSaveIsReplacedAsAWholeOrNotAtAll) {
    const auto controller = play("phone");
    EXPECT_EQ(ownerOf(controller->downloadCurrentCloudData()), "nobody");
    upload(controller, "first");
    struct Case {
        const char* call;
        int code;
        const char* failure;  // none: it succeeds after all
    };
    // Fails each stage of an upload in turn: asking for it, sending the file and finishing it.
    // Only the second case gets through, so the save is "first" after the first case and
    // "InitiateFileUploads" after the other three.
    const Case cases[] = {{"InitiateFileUploads", 600, "Exception_PlayFab_600"},
                          {"InitiateFileUploads", 1350, ""},  // somebody else's upload gives way
                          {"PUT", 404, "Exception_WebRequest_HttpError"},
                          {"FinalizeFileUploads", 600, "Exception_PlayFab_600"}};
    std::string last = "first";
    for (const Case& each : cases) {
        OutsideWorld::instance()->failNext(each.code, each.call);
        EXPECT_EQ(failure(controller->uploadData(saveOf(each.call))), each.failure) << each.call;
        // Each save is named after the call that fails, and becomes the expected one only if its
        // upload succeeded.
        if (!*each.failure) last = each.call;
        EXPECT_EQ(ownerOf(controller->downloadCurrentCloudData()), last) << each.call;
    }
    upload(controller, "last");  // also after one that was given up half way
    // A new controller has nothing in memory, so this save comes from the backend.
    EXPECT_EQ(ownerOf(play("phone")->downloadCurrentCloudData()), "last");
}

TEST_F(Account, APlatformLeadsToAnotherOneAndThePlayerChooses) {
    const auto phone = play("phone"), tablet = play("tablet");
    // Shared by all controllers, so it tells of the last change to the links, whichever device
    // made it.
    const auto& platforms = *PlatformController::instance()->linkedPlatform;
    // FaceBook leads to no account yet, so there is no save to offer and nothing for
    // overwriteAccount to take over.
    EXPECT_EQ(ownerOf(phone->loginAndDownloadData(UserPlatform::FaceBook)), "nobody");
    EXPECT_FALSE(phone->overwriteAccount());
    EXPECT_TRUE(outcome(phone->withdrawTempAccountAndForceLink(UserPlatform::FaceBook)).value());
    EXPECT_TRUE(platforms.at(UserPlatform::FaceBook));
    EXPECT_EQ(ownerOf(phone->loginAndDownloadData(UserPlatform::FaceBook)), "nobody");  // it is this very account
    upload(phone, "phone");
    upload(tablet, "tablet");

    // The tablet goes on with the phone's account
    EXPECT_EQ(ownerOf(tablet->loginAndDownloadData(UserPlatform::FaceBook)), "phone");
    // The account found through the platform is only held beside the current one. The tablet's own
    // save stays in use until overwriteAccount switches over.
    EXPECT_EQ(ownerOf(tablet->downloadCurrentCloudData()), "tablet");
    EXPECT_TRUE(tablet->overwriteAccount());
    EXPECT_EQ(ownerOf(tablet->downloadCurrentCloudData()), "phone");

    // or keeps its own and takes the sign-in with it
    const auto other = play("tablet");
    EXPECT_EQ(ownerOf(other->loginAndDownloadData(UserPlatform::FaceBook)), "phone");
    EXPECT_TRUE(outcome(other->withdrawTempAccountAndForceLink(UserPlatform::FaceBook)).value());
    // The forced link took FaceBook away from the phone's account, so the same sign-in now leads
    // to the tablet's.
    EXPECT_EQ(ownerOf(phone->loginAndDownloadData(UserPlatform::FaceBook)), "tablet");

    signIn->name = "";
    EXPECT_EQ(failure(phone->loginAndDownloadData(UserPlatform::FaceBook)), "Exception_Platform_LoginCancel");
    // GameCenter is turned down because it is not supported, before the empty name could matter.
    EXPECT_EQ(failure(phone->loginAndDownloadData(UserPlatform::GameCenter)), "Exception_InvalidPlatform");
}

TEST_F(Account, ThatLogsInLateIsFoundToBeTheSame) {
    const auto phone = play("phone");
    EXPECT_TRUE(outcome(phone->withdrawTempAccountAndForceLink(UserPlatform::FaceBook)).value());
    upload(phone, "phone");

    const auto late = make<PlayFabController>();
    engine::Web::setReachable(false);
    EXPECT_EQ(failure(late->initLogin()), "Exception_WebRequest_NetworkError");
    engine::Web::setReachable(true);
    // The platform login works although the one by device has failed and its next attempt is still
    // to come. At this point the controller cannot know that both lead to one account.
    EXPECT_EQ(ownerOf(late->loginAndDownloadData(UserPlatform::FaceBook)), "phone");
    EXPECT_TRUE(engine::Engine::runUntil([&] { return late->activeClient().isLoggedIn(); }));
    // Forgets the links, so that the one expected at the end must have been set by the call below.
    PlatformController::instance()->overwriteLinkedPlatform(0);
    const int asked = signIn->questions;
    EXPECT_TRUE(outcome(late->withdrawTempAccountAndForceLink(UserPlatform::FaceBook)).value());
    // Both logins turned out to be the same account, so it is linked without asking the player to
    // sign in again.
    EXPECT_EQ(signIn->questions, asked);
    EXPECT_TRUE(PlatformController::instance()->linkedPlatform->at(UserPlatform::FaceBook));
}

TEST_F(Account, AnUnreadableListOfFriendsKeepsNobodyOut) {
    const auto phone = play("phone"), tablet = play("tablet");
    EXPECT_TRUE(outcome(phone->withdrawTempAccountAndForceLink(UserPlatform::FaceBook)).value());
    upload(phone, "phone");
    {
        BackendFolder edited(engine::Paths::data() + "/backend");
        // This is no JSON, so reading the list of friends fails at every login from here on.
        for (BackendAccount& account : edited.accounts) account.ReadOnlyData["Referrals"] = "anna, bert";
        edited.save();
    }
    play("phone");
    EXPECT_EQ(ownerOf(tablet->loginAndDownloadData(UserPlatform::FaceBook)), "phone");
    // Starts at -1 to tell a login that counted no friends from an event that never came.
    int friends = -1;
    const auto following =
        tablet->onLoginEvent.register_([&](const TorqLoginResult& login) { friends = login.referralCount; });
    EXPECT_TRUE(tablet->overwriteAccount());
    EXPECT_EQ(friends, 0);
}

TEST_F(Account, AGameCenterPlayerIsKnownByTheirSignature) {
    signIn->more = UserPlatform::GameCenter;
    Service<IGameKit>::install(std::make_shared<LocalGameKit>());
    const auto phone = play("phone"), tablet = play("tablet");
    EXPECT_TRUE(outcome(phone->withdrawTempAccountAndForceLink(UserPlatform::GameCenter)).value());
    upload(phone, "phone");
    // Both devices sign in as anna, so the link made on the phone leads the tablet to the phone's
    // account.
    EXPECT_EQ(ownerOf(tablet->loginAndDownloadData(UserPlatform::GameCenter)), "phone");
}

TEST_F(Account, GameCenterKeepsOneSaveAtATime) {
    auto& center = *TorqGameKit::instance();
    EXPECT_EQ(failure(center.saveGame("tower", "a")), "Exception_InvalidPlatform");
    Service<IGameKit>::install(std::make_shared<LocalGameKit>());
    const auto save = center.saveGame("tower", "a");
    // The engine has not run since the first call, so that one is still under way. The second is
    // refused without disturbing it, as the load below shows by returning "tower".
    EXPECT_EQ(failure(center.saveGame("other", "a")), "TorqGameKit save game is in progress");
    EXPECT_EQ(outcome(save).value().name, "a");
    EXPECT_EQ(outcome(center.loadGame("a")).value(), "tower");
    EXPECT_TRUE(outcome(center.loadGame("b")).hasException());
    engine::Web::setReachable(false);
    EXPECT_TRUE(outcome(center.loadGame("a")).hasException());
}

TEST_F(Account, AppleIsAskedOnlyWhereItIs) {
    auto& apple = *TorqAppleSignIn::instance();
    EXPECT_EQ(failure(apple.quickLogin()), "Exception_InvalidPlatform");
    signIn->more = UserPlatform::Apple;
    EXPECT_EQ(failure(apple.quickLogin()), "Nobody has signed in there");
    // A quick login fails when nobody has signed in before, rather than opening a login.
    EXPECT_EQ(signIn->questions, 0);

    // Whoever passes the check needs no login any more, until they fail it.
    auto& platforms = *PlatformController::instance();
    EXPECT_TRUE(outcome(apple.checkCredential("anna")).value());
    const auto known = outcome(platforms.manualLogin(UserPlatform::Apple)).value().credential;
    // The token is empty, where a login through SignIn would have given "anna/anna". This
    // credential was remembered from the check.
    EXPECT_EQ(known.userId + "/" + known.token, "anna/");
    EXPECT_EQ(signIn->questions, 0);
    // Bert is not the one signed in, so the remembered credential is dropped and the next manual
    // login has to ask again.
    EXPECT_FALSE(outcome(apple.checkCredential("bert")).value());
    signIn->name = "";
    signIn->refusal = SignInError::Reason::OtherCredential;
    EXPECT_EQ(failure(platforms.manualLogin(UserPlatform::Apple)), "Exception_Platform_UserAlreadyLogin");
}

TEST_F(Account, AnUploadEndsAlsoWhenTheBackendStaysBusy) {
    // Aborting succeeds each time and yet the next start is still refused. An upload that went on
    // until it got its turn would never end.
    struct Busy : IBackend {
        Answer<Texts> initiateFileUploads(const Client&, const std::vector<std::string>&) override {
            return Future<>::failure<Texts>(Exception(BackendError(PlayFabErrorCode::EntityFileOperationPending, "")));
        }
        Answer<bool> abortFileUploads(const Client&, const std::vector<std::string>&) override {
            return Future<>::success(true);
        }
    };
    Service<IBackend>::install(std::make_shared<Busy>());
    // No login is needed, as Busy ignores the client. The temporary CloudFile lives until failure
    // returns, and so through the whole upload.
    EXPECT_EQ(failure(CloudFile({"id", "session"}, "GameData").upload("save")),
              "Exception_PlayFab_EntityFileOperationPending");
}

TEST_F(Account, ASlowNetworkIsSlowForFilesTooAndGivesUpAfterHalfAMinute) {
    const auto controller = play("phone");
    upload(controller, "first");
    const auto download = controller->downloadCurrentCloudData();
    // Set after the download has begun, and still it is held up: after 15 steps it is not done.
    engine::Web::setDelay(2);
    steps(15);
    EXPECT_FALSE(download->isCompleted());
    EXPECT_EQ(ownerOf(download), "first");
    // Longer than the half minute that a request may take, so this upload has to fail however long
    // it is left running.
    engine::Web::setDelay(40);
    const auto late = controller->uploadData(saveOf("late"));
    steps(1200);
    EXPECT_EQ(failure(late), "Exception_WebRequest_NetworkError");
    engine::Web::setDelay(2);
    const auto asleep = controller->uploadData(saveOf("asleep"));
    steps(25);
    // The clock jumps while the upload is under way. It has to be given up, as going on could
    // replace a newer save with this old one.
    WallClock::advance(TimeSpan::fromHours(8));  // somebody may have played on elsewhere
    EXPECT_EQ(failure(asleep), "Exception_WebRequest_NetworkError");
    engine::Web::setDelay(0);
    // Neither "late" nor "asleep" has left anything behind.
    EXPECT_EQ(ownerOf(controller->downloadCurrentCloudData()), "first");
}

namespace {

// The member's name becomes the key that the script looks for, so it cannot be renamed here alone.
struct Referral {
    std::string referralCode;
};
// Lists the members for reflection; one left out here would be missing from what is sent.
BOOST_DESCRIBE_STRUCT(Referral, (), (referralCode))

}  // namespace

TEST_F(Account, ScriptsAnswerWithWhatTheyGiveOrTheCodeOfTheirRefusal) {
    const auto host = play("host"), guest = play("guest");
    const auto redeem = [&] {
        return guest->executeCloudScript<std::string>("redeemReferral", Referral{host->activeClient().playFabId});
    };
    EXPECT_EQ(outcome(redeem()).value(), host->activeClient().playFabId);
    // The guest has already redeemed an invitation, so the same call is now refused with a code of
    // the script's own.
    const auto refused = outcome(redeem());
    ASSERT_TRUE(refused.exception().as<PlayFabWebException>());
    EXPECT_EQ(refused.exception().as<PlayFabWebException>()->errorCode, 1002);
    {
        BackendFolder edited(engine::Paths::data() + "/backend");
        // Makes the script below stumble over its data, which is reported as 500 with the script's
        // name, unlike a deliberate refusal such as 1002.
        edited.titleData["Development_WeeklyInvasionDetail"] = "no event";
        edited.save();
    }
    const auto broken = outcome(guest->executeCloudScript<std::string>("generateDevelopmentInvasion", Referral{}));
    ASSERT_TRUE(broken.exception().as<PlayFabWebException>());
    EXPECT_EQ(broken.exception().as<PlayFabWebException>()->errorCode, 500);
    EXPECT_EQ(broken.exception().as<PlayFabWebException>()->stackTrace, "generateDevelopmentInvasion");
    int friends = 0;
    // The host logged in before the guest redeemed, so only a new login brings the friend. It is
    // made by hand instead of with play, because the event has to be followed before the login
    // starts.
    const auto again = make<PlayFabController>();
    const auto following =
        again->onLoginEvent.register_([&](const TorqLoginResult& login) { friends = login.referralCount; });
    // The guest played last, so without this the login would be to the guest's account.
    engine::Device::current().id = "host";
    outcome(again->initLogin());
    EXPECT_EQ(friends, 1);
}
