// The screens that look over the tower, without their templates: what they show follows whoever works there now.

#include "game/menu/boost_soul_inventory_ui_panel.h"
#include "game/menu/overview_ui_panel.h"
#include "game/menu/power_saving_ui_panel.h"
#include "game/menu/upgrade_ui_panel.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/texts/options_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// The first world with all three floors open, and a panel that was made before it, as in the game.
template <class Panel>
class Screen : public OwnedThings {
protected:
    // The panel is made first, so everything that follows reaches it as a change and not as a
    // state it starts from. The third floor is also blocked, and has to be started, skipped and
    // completed before it can be unlocked like the other two.
    Screen() {
        panel = Panel::instance();
        purse->setMapID("1");
        purse->addMoney(CurrencyType::Soft0, 1000000);
        purse->addMoney(CurrencyType::HardCurrency, 20);
        for (int floor = 1; floor <= 3; ++floor) {
            if (floor == 3) {
                purse->startUnblockFloor("1", floor);
                purse->skipUnblockWithCurrency("1", floor);
                purse->completeUnblockFloor("1", floor);
            }
            EXPECT_FALSE(purse->unlockFloorWithSoftCurrency("1", floor).hasException());
        }
    }
    // Reads from the model that the panel fills, so a test sees a change without the panel being
    // opened again.
    template <class T>
    T shown(const std::string& key) const {
        return panel->template read<T>(key);
    }
    std::string text(const std::string& key) const { return shown<std::string>(key); }
    void click(const std::string& button) {
        panel->map()->at(button + "." + BinderProperty::leftClickCBProperty).template get<OnElementCallback>()({}, {});
    }

    Ref<Panel> panel;
};
using Overview = Screen<OverviewUIPanel>;
using Upgrade = Screen<UpgradeUIPanel>;
using BoostsScreen = Screen<BoostSoulInventoryUIPanel>;
using DarkScreen = Screen<PowerSavingUIPanel>;

}  // namespace

TEST_F(Overview, AllSkillsAreThoseOfWhoeverWorksThereNow) {
    panel->showPanel();
    // Asked anew at each step, since the answer must follow the workers while the panel stays
    // open.
    const auto ready = [this] { return shown<bool>("activateButton.interactable"); };
    EXPECT_FALSE(ready());
    purse->setDragon("1", 1, dragon("ember"));
    EXPECT_TRUE(ready());

    const Guid second = dragon("ember");
    purse->setDragon("1", 1, second);
    // Only the second dragon's skill is used up. The first has left the floor, and its skill must
    // not keep the button alive.
    EXPECT_FALSE(inventory->invokeCharacterSkill(second).hasException());
    EXPECT_FALSE(ready());  // though the first one's skill still is

    purse->setDragon("1", 2, dragon("ember"));
    EXPECT_TRUE(ready());
    click("activateButton");
    EXPECT_FALSE(ready());
    // An empty id takes the worker off the floor.
    purse->setDragon("1", 2, {});
    EXPECT_FALSE(ready());
}

TEST_F(Overview, SharesOfAllFloorsFollowEveryLevel) {
    IdleCashController::instance()->initialize();
    panel->showPanel();
    const Guid first = dragon("ember");
    purse->setDragon("1", 1, first);
    purse->setDragon("1", 2, dragon("ember"));
    const auto shares = [this] {
        std::vector<std::string> all;
        for (const auto& row : *shown<Ref<TorqStage::UI::RowList>>("Scroll View.overviewList.list"))
            all.push_back(row->at("percentage").template get<std::string>());
        return all;
    };
    // Stands in for the view, which asks for rows once it knows how many it can hold. With three
    // there is one for each floor, even for the empty one.
    shown<OnElementCallback>("Scroll View.overviewList.scrollGetItemCountCallback")({}, {3});  // so many fill the view
    EXPECT_EQ(shares(), (std::vector<std::string>{"50.00%", "50.00%", "0.00%"}));
    inventory->upgradeDragon(first, 1);  // each egg brings twice as much
    // With twice the income on the first floor the shares are 2 of 3 and 1 of 3, and the second
    // floor's share falls although nothing changed there.
    EXPECT_EQ(shares(), (std::vector<std::string>{"66.67%", "33.33%", "0.00%"}));
}

TEST_F(Upgrade, ArrowsLeadPastAllWhoWorkInTheWorld) {
    purse->setDragon("1", 1, dragon("ember"));
    // An id that belongs to nobody in the inventory. The arrows have to step over this floor
    // instead of showing an empty page.
    purse->setDragon("1", 2, Guid::make());  // it isn't there any more
    purse->setDragon("1", 3, dragon("frost"));
    panel->showElevator();
    std::string way;
    for (const char* arrow : {"arrowRight", "arrowRight", "arrowRight", "arrowRight", "arrowLeft", "arrowLeft"}) {
        click(arrow);
        way += text("state") + (text("state") == "Dragon" ? text("dragon_damage") : "") + " ";
    }
    // The way is a ring: from the elevator it passes the dragons of floors 1 and 3 and the bank,
    // and returns to the elevator. The damage of 10 or 30 tells which of the dragons is shown.
    EXPECT_EQ(way, "Dragon10 Dragon30 BankManager ElevatorManager BankManager Dragon30 ");
}

TEST_F(Upgrade, AmountsMayEndAtRoundLevels) {
    purse->setDragon("1", 1, dragon("ember"));
    panel->showDragon(1);
    click("Upgrade10");
    click("upgradeButton");
    EXPECT_EQ(text("level"), "11");
    OptionsController::instance()->setPreference(OptionsController::OPTION_ROUNDUP_LEVELING, true);
    panel->showDragon(1);
    // From level 11 the amount is shortened to end at a multiple of itself: 9 levels lead to 20,
    // and 89 lead to 100. Single levels stay as they are.
    const struct {
        const char *amount, *levels;
    } cases[] = {{"Upgrade1", "1"}, {"Upgrade10", "9"}, {"Upgrade100", "89"}};
    for (const auto& [amount, levels] : cases) {
        click(amount);
        EXPECT_EQ(text("upgradeButton.levelInc"), levels);
    }
}

TEST_F(Upgrade, OnlyWhatGrowsIsPromised) {
    purse->setDragon("1", 1, dragon("ember"));
    panel->showDragon(1);
    EXPECT_TRUE(shown<bool>("dragon_damageInc.enable"));
    // A level adds to the damage but not to the speed of attack, so only the damage may carry an
    // increase.
    EXPECT_FALSE(shown<bool>("dragon_attackSpeedInc.enable"));
    panel->showBank();
    click("Upgrade100");
    // At the last level there is nothing left to gain, so none of the bank's figures may show an
    // increase.
    click("upgradeButton");  // to the last level
    for (const char* figure : {"totalTransport", "transporter", "loadPerTransporter", "loadingSpeed", "walkingSpeed"})
        EXPECT_FALSE(shown<bool>(std::string("bank_") + figure + "Inc.enable")) << figure;
}

TEST_F(Upgrade, MilestonesPayOnceWhoeverIsShown) {
    const Guid worker = dragon("ember");
    purse->setDragon("1", 1, worker);
    const BigInt before = balance(CurrencyType::HardCurrency);
    panel->showDragon(1);
    EXPECT_EQ(text("nextRewardLevel"), "50");
    // Fifty levels at once lead from 1 to 51, past two rewards that bring 11 gems together. If the
    // open panel paid them as well, there would be 22.
    inventory->upgradeDragon(worker, 50);  // past the levels 50 and 51
    EXPECT_EQ(balance(CurrencyType::HardCurrency), before + 11);
    panel->hidePanel();
    inventory->upgradeDragon(worker, 1);  // to 52
    // Level 52 brings 6 more, from 11 to 17, and does so with the panel closed, so the payment
    // doesn't depend on what is shown.
    EXPECT_EQ(balance(CurrencyType::HardCurrency), before + 17);
}

TEST_F(Upgrade, MaxFollowsTheBalance) {
    // Takes away everything that the fixture gave, so that the number of levels depends on the
    // next payment alone.
    purse->reduceMoney(CurrencyType::Soft0, balance(CurrencyType::Soft0));
    panel->showBank();
    EXPECT_TRUE(shown<bool>("nextReward.enable"));
    click("UpgradeMax");
    EXPECT_EQ(text("upgradeButton.levelInc"), "0");
    EXPECT_FALSE(shown<bool>("upgradeButton.interactable"));
    // The 33 coins are exactly the price of two levels, so the purchase leaves nothing. The amount
    // must rise without another click on UpgradeMax.
    purse->addMoney(CurrencyType::Soft0, 33);
    EXPECT_EQ(text("upgradeButton.levelInc"), "2");
    click("upgradeButton");
    EXPECT_EQ(balance(CurrencyType::Soft0), 0);
    EXPECT_EQ(text("upgradeButton.levelInc"), "0");  // that was the last one
    EXPECT_FALSE(shown<bool>("nextReward.enable"));
}

TEST_F(BoostsScreen, WhatIsBoughtForGoodRunsForEver) {
    panel->showPanel();
    // The controller hands this value out for reading, so the test casts it to its mutable type in
    // order to set it directly.
    const auto& forever = as<MutableSingleSeq<int>>(ShopController::instance()->foreverIncomeMultiplier);
    const struct {
        int multiplier;
        const char* state;
    } cases[] = {{0, "inactive"}, {2, "active"}, {1, "inactive"}};
    // A multiplier of 1 changes no income and therefore counts as inactive, just like 0.
    for (const auto& [multiplier, state] : cases) {
        forever->setContent(multiplier);
        EXPECT_EQ(text("activeBoostState.state"), state);
        EXPECT_EQ(shown<bool>("overviewButton.enable"), std::string(state) == "active");
    }
}

TEST_F(BoostsScreen, SoulsLieInTheOrderOfTheirDragons) {
    // The souls are given out of order and each in a different amount, so the amounts alone tell
    // which is which.
    for (const char* soul : {"DragonSoul(Specific,2,6)", "DragonSoul(General,3,2)", "DragonSoul(Specific,1,5)",
                             "DragonSoul(Specific,3,7)", "DragonSoul(General,1,1)"})
        RewardDispatcher::dispatch(RewardDispatcher::decodeReward(soul));
    panel->showPanel();
    std::string amounts;
    for (const auto& row : *shown<Ref<RowList>>("Souls.list")) amounts += row->at("amount").toString() + " ";
    // The general souls of dragons 1 and 3 come first, then the specific ones of 1, 2 and 3.
    EXPECT_EQ(amounts, "x1 x2 x5 x6 x7 ");
}

TEST_F(DarkScreen, ShowsWhatComesInWithEveryBoost) {
    const auto& idle = IdleCashController::instance();
    // The rates are set up before the dragon starts to work, and the value read below already
    // includes it.
    idle->initialize();
    purse->setDragon("1", 1, dragon("ember"));
    const BigIntFloat rate = idle->totalMultipliedIdleCash->at(CurrencyType::Soft0);
    EXPECT_EQ(text("rate"), rate.toString());
    boosts->activateBoost(5, 60, BoostType::Normal);
    EXPECT_EQ(text("rate"), (rate * 5).toString());
    // One second more than the boost lasts. The step after it lets the game notice the end, and
    // the rate must return to exactly what it was.
    WallClock::advance(TimeSpan::fromSeconds(61));
    steps(1);
    EXPECT_EQ(text("rate"), rate.toString());
}
