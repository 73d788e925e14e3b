// Who is wanted, what he stands, what is paid for him, and the tickets.

#include "rules/campaigns/bounty_mission_controller.h"

#include <gmock/gmock.h>

#include "tests/rules/items/owned_things.h"

using namespace Kelmar;
using testing::ElementsAre;

namespace {

constexpr auto tickets = DailyLimitType::BountyMission_tickets;

// Gives the four difficulties the same two missions and loads an empty save, after which each
// difficulty already has a record. Mission 0 pays two of its three entries, mission 1 its single
// one.
class Bounties : public OwnedThings {
protected:
    Bounties() {
        const std::string missions = R"missions([
            {"index": 0, "hpMultiplier": 2.5, "rarity": 1, "rewardCount": 2, "_probability": 0.5,
             "rewardList": ["Currency(HardCurrency,3)", "Currency(HardCurrency,40)", "Boost(2,10m,1)"]},
            {"index": 1, "rarity": 1, "rewardCount": 1, "_probability": 0.5,
             "rewardList": ["Currency(HardCurrency,500)"]}])missions";
        std::string rows;
        // A comma goes before a row unless it is the first, so the joined rows form one JSON
        // array.
        for (const std::string difficulty : {"easy", "normal", "hard", "expert"})
            rows +=
                (rows.empty() ? "" : ",") + (R"({"difficulty": ")" + difficulty) + R"(", "list": )" + missions + "}";
        load<BountyMissionInfoManager>("[" + rows + "]");
        loadGamesOwn<RarityDpsInfoManager>();
        limits->loadDailyLimitDataFromLocal({});
        bounties->loadBountyMissionDataFromLocal({});
    }

    // Hands out the shared pointer itself. The tests compare these pointers, so two records with
    // equal contents still count as different.
    Ref<const BountyMissionRecord> record(Difficulty difficulty) const {
        return bounties->bountyMissionRecordMap->at(difficulty);
    }
    static Ref<const BountyMissionRecord> saved(Difficulty difficulty, int index, std::vector<std::string> rewards) {
        return std::make_shared<BountyMissionRecord>(BountyMissionRecord{difficulty, index, std::move(rewards)});
    }
    // Dragons of these levels.
    void own(const std::vector<int>& levels) {
        // Each call replaces the dragons of the call before, because the new profile holds just
        // these levels.
        ProfileData profile;
        for (std::size_t i = 0; i < levels.size(); ++i) {
            const auto dragon = std::make_shared<DragonItem>(Guid::make(), "ember");
            dragon->level = levels[i];
            profile.Inventory.push_back(dragon);
        }
        start(profile);
    }

    const Ref<BountyMissionController> bounties = BountyMissionController::instance();
    const Ref<DailyLimitController> limits = DailyLimitController::instance();
    const Ref<StatisticController> statistics = StatisticController::instance();
};

}  // namespace

TEST_F(Bounties, AnEnemyStandsAsMuchAsTheBestDragonsDeal) {
    // Without dragons the strength is 1, so an enemy still has hit points. A sixth dragon of level
    // 7 leaves the 88 of the five better ones as it is.
    const std::pair<std::vector<int>, double> cases[] = {
        {{}, 1}, {{10}, 10}, {{100, 42, 41, 39, 38}, 88}, {{100, 42, 41, 39, 38, 7}, 88}};
    for (const auto& [levels, expected] : cases) {
        own(levels);
        const auto strength = BountyMissionController::getHighestLevelTowerMultiplier(Awaken::Awaken0, 1);
        EXPECT_NEAR(static_cast<double>(static_cast<float>(strength)), expected, 1e-4);
    }
    own({10});
    // Takes mission 0 from the table, whichever mission was drawn, because its multiplier of 2.5
    // is known. The value is worked out anew at each call: 2.5 times a strength of 10 times 10 is
    // 250, and one prestige doubles it to 500.
    const auto hp = [this] { return BountyMissionController::getEggHP(record(Difficulty::easy)->info()->list[0]); };
    EXPECT_EQ(hp(), 2.5 * 10 * 10);  // ten from the table of rarities
    PrestigeController::instance()->prestigeLvUp(Awaken::Awaken0);
    EXPECT_EQ(hp(), 2 * 2.5 * 10 * 10);
}

TEST_F(Bounties, AWinPaysWhatWasPromisedAndReplacesAllPosters) {
    ProfileData profile;
    // Just one difficulty is in the save; the other three are drawn while it loads. The saved
    // rewards add up to 40 + 3 = 43.
    profile.BountyMission = {saved(Difficulty::normal, 0, {"Currency(HardCurrency,40)", "Currency(HardCurrency,3)"})};
    bounties->loadBountyMissionDataFromLocal(profile);
    std::vector<bool> heard;
    const auto hearing = bounties->onCompleteBountyMission.register_([&](bool win) { heard.push_back(win); });
    const auto all = [this] {
        const auto& records = *bounties->bountyMissionRecordMap->values();
        // Copies the pointers out of the map, so the list taken before the win still names the old
        // records after they were replaced.
        return std::vector(records.begin(), records.end());
    };
    const auto before = all();

    // A loss changes no record and pays nothing, but it is announced to listeners just as a win
    // is.
    bounties->completeBountyMission(Difficulty::normal, false);
    EXPECT_EQ(all(), before);
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 0);
    bounties->completeBountyMission(Difficulty::normal, true);
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 43);
    // A win gives all four difficulties new records, not just the one that was played. Because
    // pointers are compared, this holds even if the same mission and rewards are drawn again.
    for (const auto& record : all()) EXPECT_THAT(before, testing::Not(testing::Contains(record)));
    EXPECT_THAT(heard, ElementsAre(false, true));
}

TEST_F(Bounties, RewardsAreDifferentEntriesOfTheList) {
    std::set<std::vector<std::string>> drawn;
    // A hundred rolls give each possible outcome plenty of chances to turn up.
    for (int i = 0; i < 100; ++i) {
        bounties->rollBountyMissionList();
        const auto easy = record(Difficulty::easy);
        ASSERT_EQ(easy->rewards.size(), easy->index == 0 ? 2u : 1u);
        if (easy->index == 0) EXPECT_NE(easy->rewards[0], easy->rewards[1]);
        // The set keeps the order within a record, so (3, 40) and (40, 3) count as two outcomes.
        // Three entries taken two at a time in order make 3 * 2 = 6.
        drawn.insert(easy->rewards);
    }
    EXPECT_EQ(drawn.size(), 7u);  // six pairs and the other mission's only one
}

TEST_F(Bounties, NewPostersAreFreeOnceADay) {
    const auto before = record(Difficulty::easy);
    EXPECT_FALSE(bounties->refreshBountyMission().hasException());
    const auto refreshed = record(Difficulty::easy);
    EXPECT_NE(refreshed, before);
    // The second refresh within the day fails and leaves the records of the first one in place.
    EXPECT_TRUE(bounties->refreshBountyMission().hasException());
    EXPECT_EQ(record(Difficulty::easy), refreshed);
}

TEST_F(Bounties, ASaveKeepsWhatTheTableStillHas) {
    // One reward where the mission pays two: a record whose mission and rewards are in the table
    // is kept as the same object, and the number of rewards isn't corrected.
    const auto easy = saved(Difficulty::easy, 0, {"Currency(HardCurrency,3)"});
    ProfileData profile;
    // The order in the save doesn't matter, as each record names its difficulty. The hard one has
    // a reward its mission doesn't list, so it keeps mission 1 and gets that mission's single
    // entry. The normal one names mission 2, which the table lacks, so a mission is drawn. The
    // expert one isn't saved and is drawn too.
    profile.BountyMission = {saved(Difficulty::hard, 1, {"Treasure(7)"}), easy, saved(Difficulty::normal, 2, {})};
    bounties->loadBountyMissionDataFromLocal(profile);
    EXPECT_EQ(record(Difficulty::easy), easy);
    EXPECT_EQ(record(Difficulty::hard)->index, 1);
    EXPECT_THAT(record(Difficulty::hard)->rewards, ElementsAre("Currency(HardCurrency,500)"));
    EXPECT_LT(record(Difficulty::normal)->index, 2);
    EXPECT_FALSE(record(Difficulty::normal)->rewards.empty());
    EXPECT_FALSE(record(Difficulty::expert)->rewards.empty());
}

TEST_F(Bounties, ATicketComesBackEveryHour) {
    const DateTime now = SynchronizedTime::now();
    const auto ago = [&](double hours) { return now - TimeSpan::fromHours(hours); };
    // Whole hours become tickets and the rest carries over: 2 held and 3.5 hours give 3 more, with
    // half an hour already counted. From 4 held, 5 hours give just one, and the timestamp moves by
    // that one hour. A full wallet, a timestamp in the future or the minimum date give nothing and
    // set the timestamp to now.
    const struct {
        int held;
        DateTime last;
        int heldAfter;
        DateTime lastAfter;
    } cases[] = {{2, ago(3.5), 5, ago(0.5)}, {4, ago(5), 5, ago(4)}, {3, ago(0.9), 3, ago(0.9)},
                 {5, ago(2), 5, now},        {2, ago(-30), 2, now},  {2, DateTime::minimum(), 2, now}};
    for (const auto& each : cases) {
        limits->loadDailyLimitDataFromLocal({});
        // The empty save fills the wallet to five, and tickets are spent until the wanted number
        // is left: three of them for a case that holds 2.
        for (int i = each.held; i < 5; ++i) limits->useDailyLimit(tickets);
        statistics->setStatistic(StatisticController::LAST_REWARD_BOUNTY_TICKET_TIMESTAMP, Moment(each.last));
        bounties->calculateCountDownReward();
        EXPECT_EQ(limits->dailyLimitMap->at(tickets), each.heldAfter);
        EXPECT_EQ(BountyMissionController::nextTicketTime(), each.lastAfter + TimeSpan::fromHours(1));
    }
}

TEST_F(Bounties, TheFirstTicketOfAFullWalletBeginsToComeBackWhenItIsSpent) {
    const DateTime start = SynchronizedTime::now();
    WallClock::advance(TimeSpan::fromHours(3));
    EXPECT_FALSE(bounties->useTicket().hasException());
    WallClock::advance(TimeSpan::fromMinutes(20));
    EXPECT_FALSE(bounties->useTicket().hasException());
    // The hour begins when the wallet stops being full, three hours in, so the ticket is due at 3
    // + 1 = 4 hours. The second ticket, spent 20 minutes later, doesn't start the hour again.
    EXPECT_EQ(BountyMissionController::nextTicketTime(), start + TimeSpan::fromHours(4));
}
