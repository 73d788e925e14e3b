// The bars around the tower and what comes back to it from other screens.

#include "game/features.h"
#include "game/menu/menu_ui_panel.h"
#include "game/tower/battle_state.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/adjusted_level_info.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;
using enum HoardkeepState;

namespace {

UserProfileController& profile() { return *UserProfileController::instance(); }
DevStateMachine& flow() { return *DevStateMachine::instance(); }

class Menu : public testing::Test {
protected:
    Menu() {
        Features::instance();
        engine::Options options;
        options.headless = true;
        options.scene = "main";
        options.seed = 1;
        engine::Engine::start(options);
        EXPECT_TRUE(engine::Engine::runUntil([] { return flow().currentState() == Battle; }));
    }
    ~Menu() override { engine::Engine::reset(); }

    static std::string shown(const std::string& key) {
        return MenuUIPanel::instance()->map()->at(key).get<std::string>();
    }
    static bool visible(const std::string& part) { return MenuUIPanel::instance()->read<bool>(part + ".enable"); }
};

}  // namespace

TEST_F(Menu, MoneyIsThatOfTheWorldOnScreen) {
    profile().addMoney(CurrencyType::Soft0, 12345);
    const std::string money = shown("top.money");
    EXPECT_TRUE(money.ends_with("k")) << money;
    profile().addMoney(CurrencyType::Soft1, 5000000);
    EXPECT_EQ(shown("top.money"), money);
    const BigInt gems = profile().currencyMap->at(CurrencyType::HardCurrency);
    profile().addMoney(CurrencyType::HardCurrency, 7);
    EXPECT_EQ(shown("top.hardCurrency"), BigIntHelper::toDisplayString(gems + 7));
}

TEST_F(Menu, BoostsAreShownForAsLongAsTheyRun) {
    EXPECT_FALSE(visible("top.activeBoost"));
    profile().activateBoost(5, 20, BoostType::Normal);
    profile().activateBoost(2, 40, BoostType::Normal);
    EXPECT_TRUE(visible("top.activeBoost"));
    EXPECT_EQ(shown("top.activeBoost.multiplier"), "x7");
    EXPECT_EQ(shown("top.idleBoost.multiplier"), "x7");
    engine::Engine::runUntil([] { return false; }, 25);
    EXPECT_EQ(shown("top.activeBoost.multiplier"), "x2");
    engine::Engine::runUntil([] { return false; }, 25);
    EXPECT_FALSE(visible("top.activeBoost"));
    EXPECT_FALSE(visible("top.idleBoost"));
}

TEST_F(Menu, EachScreenChoosesItsBars) {
    const auto bars = [] { return std::vector{visible("top"), visible("bottom"), visible("left")}; };
    EXPECT_EQ(bars(), (std::vector{true, true, true}));
    MenuUIPanel::instance()->showPanel(static_cast<MenuUIType>(5));
    EXPECT_EQ(bars(), (std::vector{true, false, true}));
    MenuUIPanel::instance()->showPanel(MenuUIType::None);
    EXPECT_EQ(bars(), (std::vector{false, false, false}));
}

TEST_F(Menu, AButtonIsThereWhenItsScreenIs) {
    EXPECT_FALSE(ScreenButton(UI_Invasion).enabled());
    ScreenButton tower(Battle);
    EXPECT_TRUE(tower.enabled());
    tower.setEnabled(false);
    EXPECT_FALSE(tower.enabled());
}

TEST_F(Menu, ABadgeFollowsItsOwnNews) {
    const auto& news = *NotifyController::instance();
    NotifierElement badge(NotifyController::EXPEDITION);
    EXPECT_FALSE(badge.enabled());
    NotifyController::instance()->activateNotifier(NotifyController::GALLERY);
    EXPECT_FALSE(badge.enabled());
    NotifyController::instance()->activateNotifier(NotifyController::EXPEDITION);
    EXPECT_TRUE(badge.enabled());
    EXPECT_TRUE(visible("bottom.map.notifier"));
    EXPECT_TRUE(news.notifierSet()->contains(NotifyController::MENU_WORLD));
    NotifyController::instance()->deactivateNotifier(NotifyController::EXPEDITION);
    EXPECT_FALSE(badge.enabled());
    EXPECT_FALSE(visible("bottom.map.notifier"));
}

// Who works where after the player has chosen it elsewhere.
class Places : public Menu {
protected:
    Places() {
        for (int floor = 1; floor <= 3; ++floor) {
            profile().addMoney(CurrencyType::Soft0, AdjustedEggRowInfo::get("1", floor)->softCurrencyCost);
            EXPECT_FALSE(profile().unlockFloorWithSoftCurrency("1", floor).hasException()) << floor;
        }
        for (Guid& dragon : dragons) dragon = hire("sproddle", CharacterType::Dragon);
    }
    static Guid hire(const std::string& id, CharacterType type) {
        return InventoryController::instance()->addCharacterItem(id, type).value()->itemID;
    }
    // Leaves the tower and comes back.
    static void comeBack(const Ref<TorqStage::StateParam>& param) { flow().goToState(Battle, param); }
    static std::vector<Guid> atWork() {
        std::vector<Guid> ids;
        for (int floor = 1; floor <= 3; ++floor) ids.push_back(profile().getFloorRecord("1", floor)->characterID);
        return ids;
    }
    std::array<Guid, 4> dragons;
};

TEST_F(Places, AreFilledFromTheLowestFloorUpAndLeftAsTheyAreWhereSomebodyWorks) {
    comeBack(std::make_shared<BattleStateCharacterSelectedParam>(CharacterType::Dragon, dragons[0], 2));
    EXPECT_EQ(atWork(), (std::vector<Guid>{{}, dragons[0], {}}));
    comeBack(std::make_shared<BattleStateEquipAllSelectedParam>(Guid{}, Guid{},
                                                                std::vector<Guid>{dragons[1], dragons[2], dragons[3]}));
    EXPECT_EQ(atWork(), (std::vector<Guid>{dragons[2], dragons[0], dragons[1]}));
    comeBack(std::make_shared<BattleStateUnequipAllSelectedParam>());
    EXPECT_EQ(atWork(), (std::vector<Guid>(3)));
    comeBack(std::make_shared<BattleStateEquipAllSelectedParam>(Guid{}, Guid{}, std::vector<Guid>{dragons[3]}));
    EXPECT_EQ(atWork(), (std::vector<Guid>{{}, {}, dragons[3]}));
}
