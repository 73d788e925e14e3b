// Whatever runs for a while takes its time, however often the clock is moved and corrected meanwhile.

#include "online/ad_service.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/flow/game_run.h"
#include "rules/money/tv_drop_controller.h"
#include "rules/save/misc_data_controller.h"
#include "rules/save/save_load_handler.h"
#include "rules/shop/shop_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// One thing that takes time: begin starts it, and runs tells whether it is still going. The tests
// want runs to be true a second before the given length and false a second after it.
struct Countdown {
    const char* name;
    double seconds;
    Procedure<> begin;
    Function<bool> runs;
};

UserProfileController& profile() { return *UserProfileController::instance(); }
TreehouseController& house() { return *TreehouseController::instance(); }
ExpeditionController& expeditions() { return *ExpeditionController::instance(); }
// The fixture gives the player a single dragon, so the first one is the one whose skill is used.
const CharacterItem& dragon() { return *InventoryController::instance()->dragonMap->values()->at(0); }
constexpr auto room = TreehouseType::dragonCooldownReduction;
constexpr auto delivery = SubscriptionType::StandardDailyDelivery;

struct Advertisements final : IAdService {
    Ref<Future<bool>> showRewardedAd(const std::string&) override { return Future<>::success(true); }
};

// The tests wait for one end after the other and move the clock forward in between, so the lengths
// must rise, with more than two seconds from one to the next. The functions look up their
// controllers when called, because this table is built before a fixture exists.
const Countdown countdowns[] = {
    // The shortest one first
    {"a burst", 30, [] { MiscDataController::instance()->watchTvBurst(); },
     [] { return MiscDataController::instance()->tvBurst->getValue() != DateTime::minimum(); }},
    {"a skill", 36, [] { InventoryController::instance()->invokeCharacterSkill(dragon().itemID, 1.2f); },
     [] { return dragon().skillState == SkillState::activated; }},
    {"a boost", 60, [] { Boosts::instance()->activateBoost(5, 60, BoostType::Normal); },
     [] { return Boosts::instance()->getCurrentMultiplier() % 100 == 5; }},
    {"a television", 480, [] { TVDropController::instance()->dropTV(); },
     [] { return SynchronizedTime::now() < TVDropController::instance()->tvMap->at("1").endTime; }},
    {"a room", 600, [] { house().startUpgrade(room); },
     [] { return house().treehouseMap->at(room)->currentLevel() == 0; }},
    {"the time before the first offer", 900, [] { PackageController::instance()->needToDisplayPopup(); },
     [] { return PackageController::instance()->package->getValue()->isActive(); }},
    {"a bounty ticket", 3600, [] { BountyMissionController::instance()->useTicket(); },
     [] { return SynchronizedTime::now() < BountyMissionController::nextTicketTime(); }},
    {"rocks", 7200, [] { profile().startUnblockFloor("1", 3); },
     [] { return !profile().getFloorRecord("1", 3)->isUnblocked(); }},
    {"an expedition", 10800, [] { expeditions().startExpedition(*expeditions().expeditionRecordsSeq->at(0)); },
     [] { return expeditions().activeExpeditionSeq->content()->isActive(); }},
    {"a delivery", 3 * 86400,
     [] {
         // Three days, the same as the 3 * 86400 seconds above.
         ShopController::instance()->giveSubscription({delivery, 3});
     },
     [] {
         // The entry may be missing from the map, and that counts as not running.
         const auto* there = ShopController::instance()->subscriptionMap->tryGetValue(delivery);
         return there && (*there)->isActive();
     }},
};

// What the player does with the clock once everything has begun.
struct Trick {
    const char* name;
    double ahead;                 // of the device's clock, in hours, as it begins
    std::vector<double> answers;  // of the server, in seconds from the right time
    double moved;                 // of the device's clock, in seconds; then the server is asked in vain
};
// GoogleTest finds this by the type of its argument and shows the name instead of the raw bytes of
// a Trick.
void PrintTo(const Trick& trick, std::ostream* out) { *out << trick.name; }

class RunningThings : public OwnedThings {
protected:
    RunningThings() {
        Service<IAdService>::install(std::make_shared<Advertisements>());
        GameRun::instance()->serviceMode = ServiceMode::Production;
        loadGamesOwn<ExpeditionInfoManager, SubscriptionInfoManager>();
        // Drawn routes vary in length. This one takes exactly three hours, as the 10800 seconds in
        // the table demand.
        const auto route = std::make_shared<ExpeditionRecord>();
        route->duration = TimeSpan::fromHours(3);
        ProfileData data;
        data.Expedition = {route};
        DailyLimitController::instance()->loadDailyLimitDataFromLocal(data);
        load(data);
        // Pays for what costs money among the countdowns.
        purse->addMoney(CurrencyType::Soft0, 200'000'000);
        dragon("ember");
    }
    // Hands one save to each of these controllers, both for the first start and after saveAndLoad.
    static void load(const ProfileData& data) {
        house().loadTreehouseDataFromLocal(data);
        expeditions().loadExpeditionDataFromLocal(data);
        MiscDataController::instance()->loadMiscDataFromLocal(data);
        PackageController::instance()->loadPackageDataFromLocal(data);
        ShopController::instance()->loadPurchaseDataFromLocal(data);
        StatisticController::instance()->loadStatisticFromLocal(data);
    }
    // Sends the state through the encoded form of a save, as closing and opening the game would,
    // so a countdown survives only if its times can be written and read back. Everything is
    // gathered in one ProfileData before encoding, and start comes before load.
    void saveAndLoad() {
        ProfileData data = saved();
        house().saveTreehouseDataToLocal(data);
        expeditions().saveExpeditionDataToLocal(data);
        PackageController::instance()->savePackageDataToLocal(data);
        ShopController::instance()->savePurchaseDataToLocal(data);
        StatisticController::instance()->saveStatisticToLocal(data);
        data = SaveLoadHandler::decodeSaveData(SaveLoadHandler::encodeSaveData(data));
        start(data);
        load(data);
    }
};

class Countdowns : public RunningThings, public testing::WithParamInterface<Trick> {};
class AnyClock : public RunningThings, public testing::WithParamInterface<int> {};

}  // namespace

TEST_P(Countdowns, TakeTheirTime) {
    const Trick& trick = GetParam();
    // The right time at the moment when passed() was zero. Moving the device's clock doesn't
    // change passed(), so this plus passed() is the right time at any later point.
    const DateTime truth = WallClock::now() - WallClock::passed();
    WallClock::move(TimeSpan::fromHours(trick.ahead));
    // Here the server is asked and gives no answer, which leaves the game with the device's clock.
    SynchronizedTime::setInitialized(true);
    // The moment from which idle cash is counted, used by the last check.
    const TimeSpan left = WallClock::passed();
    profile().startAccumulateIdleCash("1");
    for (const Countdown& each : countdowns) each.begin();
    WallClock::move(TimeSpan::fromSeconds(trick.moved));
    SynchronizedTime::setInitialized(true);
    steps(1);
    // Moving the clock, even by more than a countdown's whole length, must not end it.
    for (const Countdown& each : countdowns) EXPECT_TRUE(each.runs()) << each.name;
    // The server's answers come one after the other, each off by the given seconds, and the last
    // one stands.
    for (const double wrong : trick.answers)
        SynchronizedTime::synchronize(truth + WallClock::passed() + TimeSpan::fromSeconds(wrong));
    const TimeSpan start = WallClock::passed();
    for (const Countdown& each : countdowns) {
        // Ends are counted from the common start and not from the end before. The burst is checked
        // at 29 and 31 seconds, the skill at 35 and 37, so the clock moves just 4 seconds between
        // them.
        const TimeSpan end = start + TimeSpan::fromSeconds(each.seconds);
        WallClock::advance(end - WallClock::passed() - TimeSpan::fromSeconds(1));
        steps(1);
        EXPECT_TRUE(each.runs()) << each.name;
        WallClock::advance(TimeSpan::fromSeconds(2));
        steps(1);
        EXPECT_FALSE(each.runs()) << each.name;
    }
    // Once over, a countdown must not begin to run again while the longer ones finish.
    for (const Countdown& each : countdowns) EXPECT_FALSE(each.runs()) << each.name;
    const auto& world = profile().worldRecordMap->at("1");
    // Idle cash covers exactly the time that really passed, whatever the clocks said meanwhile.
    EXPECT_EQ(SynchronizedTime::timeSince(world->lastIdleCashUpdate), WallClock::passed() - left);
}
// The names become part of the test names, so they are made of letters alone. The device is ahead
// by hours, here up to 200,000 behind, nearly 23 years; the other values are seconds, and 1e6 of
// them are about eleven and a half days.
INSTANTIATE_TEST_SUITE_P(A, Countdowns,
                         testing::Values(Trick{"WithTheRightTime", 0, {0}, 0},
                                         Trick{"BegunWhileTheClockWasAhead", 72, {0}, 0},
                                         Trick{"BegunWhileTheClockWasBehind", -200'000, {0}, 0},
                                         Trick{"WhenTheServerSetsTheClockBack", 0, {0, -30}, 0},
                                         Trick{"WhenTheServerSetsTheClockAhead", 0, {0, 1e6, 0}, 0},
                                         Trick{"WhenThePlayerSetsTheClockBack", 0, {0}, -1800},
                                         Trick{"WithoutAServer", 0, {}, 1e6}),
                         [](const auto& info) { return info.param.name; });

// Nobody knows what the next answer is, or when it comes.
TEST_P(AnyClock, LeavesThemTheirTime) {
    // The parameter fixes both the game's random numbers and the dice below, so a failing seed can
    // be run again with the same story.
    Random::seed(static_cast<std::uint64_t>(GetParam()));
    Random dice("clocks");
    std::string story;
    const auto trouble = [&] {
        // Drawn on each call, even if the choice below doesn't use it.
        const TimeSpan wrong = TimeSpan::fromSeconds(dice.between(-1e6f, 1e6f));
        const auto what = dice.below(4);
        story += "mafs"[what];  // moved, answered, asked in vain, saved and loaded
        if (what == 0) WallClock::move(wrong);
        // Wrong relative to what the game believes now, so the errors of several answers add up.
        if (what == 1) SynchronizedTime::synchronize(SynchronizedTime::now() + wrong);
        if (what == 2) SynchronizedTime::setInitialized(true);
        // Saves only once a server has answered. Before that the letter s is in the story although
        // nothing was done.
        if (what == 3 && SynchronizedTime::setting().answered()) saveAndLoad();
    };
    // One trouble before the start, so the countdowns may begin under a wrong clock.
    trouble();
    for (const Countdown& each : countdowns) each.begin();
    const TimeSpan start = WallClock::passed();
    for (const Countdown& each : countdowns) {
        for (const double moment : {each.seconds - 1, each.seconds + 1}) {
            // What is left until this moment in time that really passes, taken before the troubles
            // because they don't use any.
            const TimeSpan left = start + TimeSpan::fromSeconds(moment) - WallClock::passed();
            trouble();
            // Half the wait lies between two troubles, and the rest is taken by subtraction so
            // that an odd tick isn't lost. With ten countdowns, two moments and two troubles each,
            // a full story has 1 + 40 letters.
            WallClock::advance({left.ticks / 2});
            steps(1);
            trouble();
            WallClock::advance({left.ticks - left.ticks / 2});
            steps(1);
            // Stops at the first wrong answer and shows the letters of the troubles that led to
            // it. The comparison is true for the moment a second before the end and false for the
            // one after.
            ASSERT_EQ(each.runs(), moment < each.seconds) << each.name << " after " << story;
        }
    }
}
// The upper bound is left out: seeds 1 to 10.
INSTANTIATE_TEST_SUITE_P(Seed, AnyClock, testing::Range(1, 11));
