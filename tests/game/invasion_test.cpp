// The screen of the invasion, which isn't open to players yet: its model alone, and the whole game with it.

#include "game/campaigns/invasion_ui_panel.h"

#include "engine/script.h"
#include "game/items/select_dragon_popup_ui_panel.h"
#include "game/menu/world_map_ui_panel.h"
#include "game/program.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/input_text_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "game/shell/popups.h"
#include "game/shop/confirm_purchase_popup_ui_panel.h"
#include "rules/tower/statistic_controller.h"
#include "tests/rules/campaigns/open_invasion.h"

using namespace Kelmar;

namespace {

// Sets up the rules with goods of its own and drives the panels through their models, by calling
// the callbacks and reading the values that the screen would show.
class InvasionScreen : public OpenInvasion {
protected:
    InvasionScreen() {
        // Of the five products only the first three belong in the shop's lists: the gems fit none
        // of them, and the last one isn't sold for tokens.
        load<ProductInfoManager>(R"goods([
            {"productId": "potion", "cost": "Currency(InvasionToken,5)", "rewards": ["Boost(2,30m,1)"]},
            {"productId": "box", "cost": "Currency(InvasionToken,9)", "rewards": ["Chest(RareChest,1)"]},
            {"productId": "ember", "cost": "Currency(InvasionToken,9)", "rewards": ["Character(Dragon,ember)"]},
            {"productId": "gems", "cost": "Currency(InvasionToken,9)", "rewards": ["Currency(HardCurrency,1)"]},
            {"productId": "other", "cost": "Currency(HardCurrency,5)", "rewards": ["Boost(2,30m,1)"]}])goods");
    }
    static void click(const Element& panel, const std::string& button) { click(*panel.map(), button); }
    // The name of a button has to end with its dot, because the property is put directly behind
    // it. An empty name clicks the row or model itself.
    static void click(const PropertySource& shown, const std::string& button) {
        shown.at(button + BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
    }
    template <class T>
    static T shown(const std::string& key) {
        return InvasionUIPanel::instance()->read<T>(key);
    }
    static std::string text(const std::string& key) { return shown<std::string>(key); }
    // The list's name is given without its ending, and the index counts from 0 in the order shown.
    static Ref<PropertySource> row(const std::string& list, int index) {
        return shown<Ref<RowList>>(list + ".list")->at(index);
    }
};

// The whole game, with the invasion in it.
class OpenGame : public testing::Test {
protected:
    // The switch is static and outlives the test. It is turned on before the game starts and off
    // again after the engine is gone, so that other tests find the invasion closed.
    OpenGame() { InvasionController::isOpen = true; }
    ~OpenGame() override {
        engine::Engine::reset();
        InvasionController::isOpen = false;
    }
    // Starts the program as from a command line; the tests take a result of 0 for success.
    static int run(const std::vector<std::string>& arguments) { return runProgram("hoardkeep", arguments, "main"); }
};

}  // namespace

TEST_F(InvasionScreen, StaysClosed) {
    InvasionController::isOpen = false;
    engine::Engine::start({.headless = true});  // anew
    SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
    Service<IPopups>::install(std::make_shared<Popups>());
    // While the invasion is closed its panel can't even be made, so the button on the map must not
    // touch it. It leads to a message instead, with no loading popup left behind.
    EXPECT_THROW(InvasionUIPanel::instance(), NotImplementedError);
    WorldMapUIPanel::onClickInvasionBtn();
    const auto& popup = *ConfirmationPopupUIPanel::instance();
    EXPECT_TRUE(engine::Engine::runUntil([&] { return popup.enabled(); }));
    EXPECT_FALSE(LoadingPopupUIPanel::instance()->enabled());
}

TEST_F(InvasionScreen, ThePlayerSendsDragonsToARegionAndBuysWithItsTokens) {
    StatisticController::instance()->setStatistic(StatisticController::USERNAME, std::string("Ember"));
    announceEvent(1, 11);
    refresh();
    auto& panel = *InvasionUIPanel::instance();
    panel.showPanel();
    EXPECT_EQ(text("state"), "overview");
    click(panel, "overview.overviewMapButton.");
    EXPECT_EQ(row("expanded.expandedList", 4)->at("state").get<std::string>(), "Inactive");
    EXPECT_EQ(row("expanded.expandedList", 9)->at("state").get<std::string>(), "Active");
    // The row is the button here, hence the empty name.
    click(*row("expanded.expandedList", 9), "");
    EXPECT_EQ(text("state"), "region");
    EXPECT_EQ(text("region.eggDetails.eggCount"), "10");
    EXPECT_EQ(shown<BigInt>("region.eggDetails.reward.reward"), 5);

    dragon("ember");
    dragon("frost");
    click(panel, "region.deployButton.");
    click(*SelectDragonPopupUIPanel::instance(), "autoSelectBtn.");
    click(*SelectDragonPopupUIPanel::instance(), "confirmBtn.");
    // The automatic choice takes both dragons that the player owns. The region has room for more,
    // and its third place stays inactive.
    EXPECT_EQ(region(9).dragonList.size(), 2u);
    EXPECT_EQ(text("region.totalDps"), "32.5");
    EXPECT_EQ(row("region.dragon_list", 2)->at("state").get<std::string>(), "inactive");
    WallClock::advance(TimeSpan::fromSeconds(20));
    click(panel, "region.cancel.");
    EXPECT_EQ(text("state"), "expanded");
    // Leaving the region doesn't call the dragons back, and the harm they did in the first twenty
    // seconds has been counted.
    EXPECT_LT(region(9).currentTotalEggHp, 400);
    WallClock::advance(TimeSpan::fromSeconds(20));
    // The damage of the next twenty seconds is dealt by an explicit call, and its future has to be
    // finished before the lists are read.
    finished(invasion->allRegionDealMonsterDamage());
    EXPECT_EQ(row("expanded.expandedList", 9)->at("state").get<std::string>(), "Cleared");
    EXPECT_EQ(shown<int>("cleared"), 1);
    // These are the five tokens that the region promised above, and exactly the price of the
    // potion bought below.
    EXPECT_EQ(text("token"), "5");

    click(panel, "cancel.");
    click(panel, "shopButton.");
    for (const char* list : {"boost.boostList", "chest.chestList", "dragon.dragonList"})
        EXPECT_EQ(shown<Ref<RowList>>("shop.scrollView." + std::string(list) + ".list")->count(), 1) << list;
    click(*row("shop.scrollView.boost.boostList", 0), "");
    click(*ConfirmPurchasePopupUIPanel::instance(), "confirmButton.");
    // The purchase is given a few steps before its results are read: the tokens are gone and one
    // kind of boost has come in.
    steps(3);
    EXPECT_EQ(text("token"), "0");
    EXPECT_EQ(inventory->boostItemMap->count(), 1);
    click(panel, "shop.cancel.");
    EXPECT_EQ(text("state"), "overview");
}

TEST_F(InvasionScreen, WhoeverHasNoNameIsAskedForOne) {
    announceEvent(1, 3);
    refresh();
    InvasionUIPanel::instance()->showPanel();
    auto& popup = *InputTextPopupUIPanel::instance();
    EXPECT_TRUE(popup.enabled());
    // The name is written straight into the field's value, as if it had been typed, and is taken
    // over only on confirmation.
    popup.nameInputField.setValue("Ember the Brave");
    click(popup, "confirm.");
    // The panel moves on some time after the click, so the test runs the engine until the tutorial
    // appears.
    EXPECT_TRUE(engine::Engine::runUntil([] { return text("state") == "tutorial"; }));
    EXPECT_EQ(StatisticController::instance()->getStatistic<std::string>(StatisticController::USERNAME),
              "Ember the Brave");
    click(*InvasionUIPanel::instance(), "leaderboardButton.");
    EXPECT_EQ(text("leaderboard.rankItem.name"), "Ember the Brave");
    // The new name is already on the leaderboard, but without a rank.
    EXPECT_EQ(text("leaderboard.rankItem.icon.rank"), "???");
}

TEST_F(OpenGame, APlayerFreesARegion) {
    const std::string folder = testing::TempDir() + "invasion", script = folder + "/script.txt";
    // The same time is passed to the program below, so the event announced here is under way when
    // the game looks for it.
    WallClock::set(DateTime::of(2024, 5, 1, 12));
    // The backend leaves the event in the folder that the game is then given as its own backend.
    InvasionBackend(folder).announceEvent(1, 11);
    // A command for the script alone: it provides a dragon to send and presses the button on the
    // map. The condition it returns is true at once, so the script goes on without waiting, and
    // the next line waits for the state.
    engine::Script::add("invade", [](std::string_view) {
        InventoryController::instance()->addCharacterItem("humbly", CharacterType::Dragon);
        WorldMapUIPanel::onClickInvasionBtn();
        return [] { return true; };
    });
    // The same way as in the test of the model above, but through the real objects of the screen,
    // found by their paths. The short waits give popups and lists the time to appear, and the
    // longest one lets the dragon free all ten eggs.
    engine::Files::writeQuickly(script, R"script(
state Battle
invade
state UI_Invasion
wait 0.3
click input_text_popup_panel/frame/InputField
type Ember
click input_text_popup_panel/frame/confirm
click tutorial/tabs/reward
click tutorial/cancel
click overviewMapButton
click region[9]
wait 0.3
expect eggs/active/text <sprite name=egg> 0 / 10
click deployButton
wait 0.3
click autoSelectBtn
click confirmBtn
wait 2
expect eggs/active/text <sprite name=egg> 10 / 10
click region/cancel
click confirmation_receive_inventory_popup_panel/buttons/confirmButton
expect body/freed <sprite name=check> 1
expect tokens/text <sprite name=currency_InvasionToken> 5
click shopButton
wait 0.3
click shop/cancel
click leaderboardButton
expect rankItem/player Ember
)script");
    EXPECT_EQ(run({"--headless", "--clock", "2024-05-01T12:00", "--backend", folder, "--set", "tutorial=off", "--set",
                   "service.mode=Development", "--set", "cheats=none", "--script", script}),
              0);
}

// The check is run with the invasion open, since its panel refuses to be made otherwise.
TEST_F(OpenGame, EveryPartOfTheScreenHasItsModel) { EXPECT_EQ(run({"--check"}), 0); }
