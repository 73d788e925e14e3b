// The map of all worlds and what is bought there, without their templates.

#include "game/menu/prestige_popup_ui_panel.h"
#include "game/menu/world_map_ui_panel.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/save/save_steps.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// Tests read the panel's state through its binder map and press its buttons through the stored
// callbacks, so nothing has to be drawn or pointed at.
class WorldMap : public OwnedThings {
protected:
    WorldMap() {
        // The member map below is initialised before this body runs, so the panel exists before
        // expedition tables are loaded and the game starts.
        loadGamesOwn<ExpeditionInfoManager>();
        start({});  // as in the game, the panels are made first
    }
    template <class T>
    T shown(const std::string& key) const {
        return map->read<T>(key);
    }
    // What the player sees of a world: its tier is locked, too dear, for sale or open.
    std::string world(const std::string& id) const {
        const std::string island = "world_" + id;
        // The order of the questions matters: an open world answers before its button is looked
        // at, and a disabled button means a locked tier whatever interactable says. "too dear"
        // also covers a world that the player could pay for but has no dragon for.
        if (shown<std::string>(island + ".state") == "active") return "open";
        if (!shown<bool>(island + ".unlockButton.enable")) return "locked";
        return shown<bool>(island + ".unlockButton.interactable") ? "for sale" : "too dear";
    }
    static void click(const UIPanelElement& panel, const std::string& button) {
        // The callback is called straight from the map with empty arguments. Nothing here looks at
        // interactable, so a test that cares whether a button can be pressed has to check that
        // itself.
        panel.map()->at(button + "." + BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
    }
    static bool news() { return NotifyController::instance()->notifierSet()->contains(NotifyController::WORLD_2); }

    const Ref<WorldMapUIPanel> map = WorldMapUIPanel::instance();
};

}  // namespace

TEST_F(WorldMap, AWorldIsForSaleWithItsPriceAndADragonOfItsTier) {
    EXPECT_EQ(world("1"), "open");
    EXPECT_EQ(world("2"), "too dear");
    // This brings the purse to exactly the price of world 2, as the step down by 1 further below
    // shows.
    purse->addMoney(CurrencyType::Soft0, 1000);
    EXPECT_EQ(world("2"), "too dear");  // nobody could work there
    dragon("ember");
    EXPECT_EQ(world("2"), "for sale");
    EXPECT_TRUE(news());
    // The mark is wiped before the restart, so the news after it has to come from the saved state
    // and not from the purchase money added earlier.
    NotifyController::instance()->resetNotifierData();
    start(saved());
    EXPECT_TRUE(news());
    purse->reduceMoney(CurrencyType::Soft0, 1);
    EXPECT_EQ(world("2"), "too dear");
    // The purse was 1 short, so 1001 more leaves it 1000 above the price, and that remainder is
    // what the last check finds after the purchase.
    purse->addMoney(CurrencyType::Soft0, 1001);
    click(*map, "world_2.unlockButton");
    EXPECT_EQ(world("2"), "open");
    EXPECT_FALSE(news());
    EXPECT_EQ(balance(CurrencyType::Soft0), 1000);
}

TEST_F(WorldMap, ATierOpensWithItsFirstDragon) {
    const auto lock = [this] { return shown<bool>("awakenLock_Awaken1.enable"); };
    EXPECT_TRUE(lock());
    EXPECT_EQ(world("4"), "locked");
    // A dragon of the lowest tier does not count for the next one, so the lock stays.
    dragon("ember");
    EXPECT_TRUE(lock());
    const Guid proud = dragon("ember_proud");
    EXPECT_FALSE(lock());
    EXPECT_EQ(world("4"), "for sale");  // it costs nothing
    // The world must be bought before the dragon is sold: from then on the owned world alone keeps
    // the tier open.
    click(*map, "world_4.unlockButton");
    inventory->sellCharacter(proud, 1);
    EXPECT_FALSE(lock());  // the player has a world there
}

TEST_F(WorldMap, CampaignsOpenForGoodOnceThePlayerHasBeenRich) {
    // Each call also checks that the picture of the button and its readiness to be pressed agree,
    // so the two cannot drift apart unnoticed.
    const auto open = [this](const std::string& button) {
        EXPECT_EQ(shown<std::string>(button + ".state") == "active", shown<bool>(button + ".interactable"));
        return shown<bool>(button + ".interactable");
    };
    // A reference, not a copy: the same set is read again after the player has been changed, and
    // must then have lost the entry.
    const auto& news = *NotifyController::instance()->notifierSet();
    const BigInt rich = 180'000'000'000;
    EXPECT_EQ(shown<std::string>("expeditionBtn.softCost"), "180b");
    SaveSteps::afterLoading();
    // Subtracting the present balance puts the purse at exactly 179,999,999,999, whatever the game
    // gave at the start. One more coin then reaches the limit, which is inclusive.
    purse->addMoney(CurrencyType::Soft0, rich - 1 - balance(CurrencyType::Soft0));
    EXPECT_FALSE(open("expeditionBtn"));
    purse->addMoney(CurrencyType::Soft0, 1);
    EXPECT_TRUE(open("expeditionBtn"));
    // Bounty missions have a condition of their own, and this sum does not meet it.
    EXPECT_FALSE(open("bountyMissionBtn"));
    EXPECT_TRUE(news.contains(NotifyController::EXPEDITION));
    EXPECT_FALSE(shown<bool>("expeditionBtn.enable"));  // nobody has registered its screen
    // The purse held exactly this much, so it is now empty, and the campaign stays open: what
    // counts is having once reached the sum.
    purse->reduceMoney(CurrencyType::Soft0, rich);
    EXPECT_TRUE(open("expeditionBtn"));

    // Another player's money opens nothing for this one.
    ProfileData poor;
    poor.complete();
    // The order is the point here: the money arrives after the reset but before the poor player's
    // data is loaded, and must not be credited to the player who comes next.
    SaveSteps::resetting();
    purse->addMoney(CurrencyType::Soft0, rich);
    SaveSteps::loading(poor);
    SaveSteps::afterLoading();
    EXPECT_FALSE(open("expeditionBtn"));
    EXPECT_FALSE(news.contains(NotifyController::EXPEDITION));
}

TEST_F(WorldMap, ShowsHowLongAnExpeditionTakes) {
    const auto state = [this] { return shown<std::string>("expeditionBtn.expeditionState.state"); };
    auto& expeditions = *ExpeditionController::instance();
    expeditions.loadExpeditionDataFromLocal({});
    EXPECT_EQ(state(), "Selection");
    expeditions.startExpedition(*expeditions.expeditionRecordsSeq->at(1));
    EXPECT_EQ(state(), "InProgress");
    // The end is read from the running expedition, so the test does not depend on how long the
    // chosen record takes.
    const DateTime end = expeditions.activeExpeditionSeq->content()->expiryTime();
    EXPECT_EQ(shown<DateTime>("expeditionBtn.expeditionState.InProgress.dateTimeValue"), end);
    // The clock jumps by just the time that is left; the one step after it lets the game notice
    // that the expedition is over.
    WallClock::advance(SynchronizedTime::timeUntil(end));
    steps(1);
    EXPECT_EQ(state(), "Finish");
    expeditions.redeemExpedition();
    EXPECT_EQ(state(), "Selection");
}

TEST_F(WorldMap, PrestigeIsOfferedUpToItsHighestLevel) {
    // The list is read from the panel again at each call, so a row from before a prestige is not
    // looked at by mistake.
    const auto row = [this](const char* key) {
        return shown<Ref<TorqStage::UI::RowList>>("prestigePanel.prestigeList.list")->at(0)->at(key);
    };
    const auto offer = PrestigePopupUIPanel::instance();
    const auto congratulation = PrestigeCongratsPopUpUIPanel::instance();
    // The factor triples with each level: 3 after the first prestige and 9 after the second.
    for (const char* factor : {"3", "9"}) {
        click(*map, "prestigeBtn");
        EXPECT_TRUE(row("prestigeBtn.interactable").get<bool>());
        // The offer has to be told which tier it is about before its own button is pressed.
        offer->inquire(Awaken::Awaken0);
        click(*offer, "prestigeBtn");
        EXPECT_EQ(congratulation->read<std::string>("multiplier"), factor);
        EXPECT_FALSE(shown<bool>("prestigePanel.enable"));
        click(*congratulation, "backBtn");
        EXPECT_FALSE(offer->read<bool>("enable") || congratulation->read<bool>("enable"));
    }
    // Two rounds have brought the tier to level 2, the highest, so its row is still listed but can
    // no longer be pressed.
    EXPECT_EQ(row("level").get<int>(), 2);
    EXPECT_FALSE(row("prestigeBtn.interactable").get<bool>());
}
