// The screens of what there is to win, without their templates: nothing is paid twice, and closed or open they cost
// next to nothing while money comes in.

#include "tests/rules/goals/goals.h"
#include "game/goals/achievement_ui_panel.h"
#include "game/goals/daily_reward_ui_panel.h"
#include "game/goals/main_mission_ui_panel.h"
#include "observable/monitors.h"
#include "rules/flow/receipt_service.h"

using namespace Kelmar;

namespace {

// Calls the click callback stored in the model, just as a real click would. The button's name is
// put directly before the property's name, so it has to end with a dot, as in "claimAllButton.";
// an empty name taps the row itself.
void tap(const PropertySource& model, const std::string& button = {}) {
    model.at(button + BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
}

// One fixture for three panels. The controllers get their tables and an otherwise empty profile
// before any test opens the panel, so progress starts from nothing and gems() counts just what a
// test has added or claimed.
template <class Panel>
class GoalScreen : public Goals {
protected:
    GoalScreen() {
        loadGamesOwn<DailyMissionInfoManager, AchievementInfoManager>();
        // These two tables are small and written out here, so that the sums in the tests below can
        // be followed by hand, while the daily missions and achievements come from the game's own
        // tables.
        load<DailyRewardInfoManager>(R"rows([
            {"type": "Standard", "list": [{"day": 1, "reward": "Currency(HardCurrency,30)"},
                                          {"day": 2, "reward": "Boost(2,30m,1)"}]},
            {"type": "Premium", "productId": "Royal_Rewards",
             "list": [{"day": 1, "reward": "Currency(HardCurrency,90)"}, {"day": 2, "reward": "Character(Dragon,ember)"}]}])rows");
        load<MainMissionInfoManager>(R"rows([
            {"missionId": 1, "type": "CollectCurrency", "value": 10, "parameters": ["HardCurrency"],
             "reward": "Currency(HardCurrency,10)"},
            {"missionId": 2, "type": "CollectCurrency", "value": 20, "parameters": ["HardCurrency"],
             "reward": "Currency(HardCurrency,20)"},
            {"missionId": 3, "type": "CollectCurrency", "value": 1000, "parameters": ["HardCurrency"],
             "reward": "Currency(HardCurrency,40)"},
            {"missionId": 4, "type": "LevelUpDragon", "value": 1, "reward": "Currency(HardCurrency,80)"}])rows");
        // The synchronized time and the profile's stamp are both set to the present, so that
        // loading doesn't find a gap between them.
        SynchronizedTime::synchronize(WallClock::now());
        ProfileData profile;
        profile.TimeStamp = WallClock::now();
        AchievementController::instance()->loadAchievementDataFromLocal(profile);
        MainMissionController::instance()->loadMainMissionDataFromLocal(profile);
        DailyRewardController::instance()->loadDailyRewardDataFromLocal(profile);
        DailyMissionController::instance()->loadDailyMissionDataFromLocal(profile);
        DailyMissionController::instance()->initAfterLoad();
    }
    // The main missions keep their rows in a keyed list, of which only the row of each pair is
    // needed. The other panels hold a plain list of rows already.
    Ref<RowList> rows() const {
        if constexpr (std::is_same_v<Panel, MainMissionUIPanel>)
            return Observable::map(panel->template read<Ref<KeyedRowList>>("list"),
                                   [](const auto& row) { return row.b; });
        else
            return panel->template read<Ref<RowList>>("list");
    }
    // One text per row, in the order of the list, which makes a moved row as visible as a changed
    // one.
    std::vector<std::string> shown(const std::string& key) const {
        std::vector<std::string> texts;
        for (const auto& row : Observable::asEnumerable(rows())) texts.push_back(row->at(key).toString());
        return texts;
    }
    // How often the rows write something meanwhile.
    template <class Act>
    int writes(Act act) const {
        // Only the rows that exist before the act are followed, and a row added by it isn't
        // counted. The registrations are kept in a local vector so that they last until the act is
        // over.
        int count = 0;
        std::vector<Ref<Registration>> following;
        for (const auto& row : Observable::asEnumerable(rows()))
            following.push_back(Observable::onAnyChange(*row, [&count] { ++count; }));
        act();
        return count;
    }

    const Ref<Panel> panel = Panel::instance();
};
using AchievementScreen = GoalScreen<AchievementUIPanel>;
using MainMissionScreen = GoalScreen<MainMissionUIPanel>;
using DailyRewardScreen = GoalScreen<DailyRewardUIPanel>;
using Texts = std::vector<std::string>;

}  // namespace

TEST_F(AchievementScreen, WhatWasDoneTodayIsPaidOnce) {
    for (int i = 0; i < 2; ++i) {
        purse->collectIdleCash("1", 1);
        Boosts::instance()->activateBoost(2, 60, BoostType::Normal);
    }
    panel->showPanel();
    EXPECT_EQ(shown("state"), (Texts{"Current", "Current", "Normal", "Normal", "Normal", "Normal"}));
    // The row is held on to, because a claimed row moves to the end of the list. Asking for row 0
    // again would give the next mission, and the second tap would rightly be paid.
    const auto first = rows()->at(0);
    for (int i = 0; i < 2; ++i) tap(*first);
    EXPECT_EQ(gems(), 3);
    EXPECT_EQ(shown("state"), (Texts{"Current", "Normal", "Normal", "Normal", "Normal", "Claimed"}));
    // One mission worth 3 is left, so the first tap brings the gems from 3 to 6 and the second
    // finds nothing to claim.
    for (int i = 0; i < 2; ++i) tap(*panel->map(), "claimAllButton.");
    EXPECT_EQ(gems(), 6);
    EXPECT_EQ(shown("state"), (Texts{"Normal", "Normal", "Normal", "Normal", "Claimed", "Claimed"}));
    // The button follows the list.
    EXPECT_FALSE(panel->read<bool>("claimAllButton.interactable"));
    purse->addMoney(CurrencyType::Soft0, 1'000'000);
    purse->levelUpElevator("1", 1);
    EXPECT_FALSE(panel->read<bool>("claimAllButton.interactable"));
    // Two completed bounties finish another daily mission, which the button has to notice while
    // the panel stays open.
    for (int i = 0; i < 2; ++i) BountyMissionController::instance()->onCompleteBountyMission.fire(true);
    EXPECT_TRUE(panel->read<bool>("claimAllButton.interactable"));
}

TEST_F(AchievementScreen, ShowsWhatCameInThoughAClaimFails) {
    struct Receipts final : IReceipts {
        // The counter is raised before it is compared, so the future always succeeds and shown
        // tells how often the queue was asked for.
        Ref<Future<bool>> showQueue() override { return Future<>::success(++shown > 0); }
        int shown = 0;
    };
    const auto receipts = make<Receipts>();
    Service<IReceipts>::install(receipts);
    for (int i = 0; i < 2; ++i) {
        purse->collectIdleCash("1", 1);
        Boosts::instance()->activateBoost(2, 60, BoostType::Normal);
    }
    panel->showPanel();
    // The observer throws as soon as the map of missions changes, which breaks into the claim
    // while it is under way. What was already won must be shown all the same.
    auto broken = Observable::onAnyChange(*DailyMissionController::instance()->dailyMissionMap,
                                          [] { throw Error("a broken screen"); });
    tap(*panel->map(), "claimAllButton.");
    EXPECT_EQ(receipts->shown, 1);
    // Letting go of the registration ends the disturbance. The next tap claims what is left, and 6
    // gems in all mean that both missions were paid, each of them once.
    broken = {};
    tap(*rows()->at(0));
    EXPECT_EQ(receipts->shown, 2);
    EXPECT_EQ(gems(), 6);
}

TEST_F(AchievementScreen, OnlyWhatLooksDifferentIsWritten) {
    purse->addMoney(CurrencyType::Soft0, 10'000'000);
    SynchronizedTime::setInitialized(false);
    SynchronizedTime::setInitialized(true);
    panel->showPanel();  // without the server's clock
    EXPECT_EQ(panel->read<std::string>("state"), "Achievement");
    // One coin on top of ten million alters neither a text nor a bar, so nothing may be written.
    EXPECT_EQ(writes([&] { purse->addMoney(CurrencyType::Soft0, 1); }), 0);
    EXPECT_EQ(writes([&] { purse->addMoney(CurrencyType::Soft1, 1'000'000); }), 2);  // a text and its bar
    panel->hidePanel();
    // Hiding empties the list, so a closed panel has no rows left that could follow the money.
    EXPECT_EQ(rows()->count(), 0);
}

TEST_F(MainMissionScreen, ATapOnTheLastMissionDoesNotClaimTheNext) {
    // Ten gems complete mission 1, whose reward of 10 makes 20 and thereby completes mission 2 as
    // well. If the second tap on the same row went through to mission 2, there would be 40 gems
    // instead of 20.
    purse->addMoney(CurrencyType::HardCurrency, 10);
    panel->showPanel();
    EXPECT_EQ(shown("state"), (Texts{"Current", "Normal"}));
    const auto first = rows()->at(0);
    for (int i = 0; i < 2; ++i) tap(*first, "claimButton.");
    EXPECT_EQ(gems(), 20);
    EXPECT_EQ(shown("state"), (Texts{"Claimed", "Current", "Normal"}));
    EXPECT_EQ(shown("claimButton.state"), (Texts{"inactive", "active", "inactive"}));
    tap(*rows()->at(1), "claimButton.");
    // The second claim has brought the gems to 40, and mission 3 asks for 1000, so a single gem
    // more makes no visible difference.
    EXPECT_EQ(writes([&] { purse->addMoney(CurrencyType::HardCurrency, 1); }), 0);
    purse->addMoney(CurrencyType::HardCurrency, 1000);
    tap(*rows()->at(2), "claimButton.");
    // The list grows by one row with each claim until all four missions are there. The line leads
    // on to the next mission, so the last row has none.
    EXPECT_EQ(shown("nextMissionLine.enable"), (Texts{"True", "True", "True", "False"}));
    dragon("ember");
    // Having the dragon isn't enough for the top to appear; it takes the claim of the last
    // mission.
    EXPECT_FALSE(panel->read<bool>("top.enable"));
    tap(*rows()->at(3), "claimButton.");
    EXPECT_TRUE(panel->read<bool>("top.enable"));
}

TEST_F(DailyRewardScreen, OnePresentIsThereToday) {
    panel->showPanel(DailyRewardType::Standard);
    EXPECT_EQ(shown("state").at(0), "Current");
    // The second tap must not reach into the next day, whose row stays Normal.
    for (int i = 0; i < 2; ++i) tap(*panel->map(), "collectButton.");
    EXPECT_EQ(gems(), 30);
    EXPECT_EQ(shown("state").at(0), "Claimed");
    EXPECT_EQ(shown("state").at(1), "Normal");
    panel->showPanel(DailyRewardType::Premium);
    EXPECT_EQ(panel->read<std::string>("state"), "Preview");
    // Without a quota the premium rewards can only be looked at. One quota allows one collection,
    // after which the panel falls back to Preview.
    DailyRewardController::instance()->addDailyRewardQuota(DailyRewardReward(DailyRewardType::Premium, 1));
    EXPECT_EQ(panel->read<std::string>("state"), "Normal");
    tap(*panel->map(), "collectButton.");
    EXPECT_EQ(panel->read<std::string>("state"), "Preview");
}
