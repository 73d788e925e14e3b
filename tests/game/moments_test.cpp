// Draws and chests, as hurried players meet them.

#include "engine/script.h"
#include "game/items/chest_ui_panel.h"
#include "game/items/gacha_ui_panel.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "online/ad_service.h"
#include "rules/goals/daily_limit_controller.h"
#include "tests/game/tower_fixture.h"

using namespace Kelmar;
using enum HoardkeepState;

namespace {

// Answers with a future that is complete already. The flag is read at each call, so a test can
// change the outcome between two taps without installing another service.
struct Advertising : IAdService {
    Ref<Future<bool>> showRewardedAd(const std::string&) override { return Future<>::success(watchedToTheEnd); }
    bool watchedToTheEnd = false;
};

class Moments : public Tower {
protected:
    static void go(HoardkeepState state) { DevStateMachine::instance()->goToState(state); }
    // Goes through the input queue rather than calling the button's callback, so whatever lies
    // over the button or blocks it counts too. Corners 0 and 2 are opposite each other, which
    // makes their mean the middle. The short play lets the events be handled.
    static void tap(const std::string& button) {
        const auto object = engine::Script::find(button);
        ASSERT_TRUE(object) << button;
        const auto corners = object->rect()->corners();
        const Vector2 middle = (corners[0] + corners[2]) / 2;
        for (const auto kind : {engine::Input::Event::Kind::Down, engine::Input::Event::Kind::Up})
            engine::Input::push({kind, middle});
        play(0.1f);
    }
    static int dragons() { return InventoryController::instance()->dragonMap->count(); }
    static bool introduced() { return PortraitPopupUIPanel::instance()->enabled(); }
    // Counts the copies ever received, not just those in stock, because levelling up uses them. An
    // item at level 3 with 4 in stock, whose first two levels cost 2 and 5, counts as 4 + 2 + 5 =
    // 11.
    static int copies() {
        int sum = 0;
        for (const auto& [id, item] : *AccessoriesController::instance()->accessoriesMap) {
            sum += item->currentAmount;
            for (int level = 1; level < item->level; ++level)
                sum += AccessoriesLevelInfoManager::instance()->get(item->tier)->list[level - 1].numberToLevelUp;
        }
        return sum;
    }
};

}  // namespace

TEST_F(Moments, ADragonIsIntroducedOnceHoweverTheDrawEnds) {
    // One ticket for each of the three draws below: the first runs its course, the second is
    // skipped and the third is left for another screen.
    UserProfileController::instance()->addMoney(CurrencyType::GachaTicket, 3);
    const auto& draw = *GachaUIPanel::instance();
    const auto start = [&] { GachaUIPanel::instance()->startGacha("dragonTicket", false); };
    go(UI_Gacha);
    start();
    play(4);
    EXPECT_FALSE(introduced());
    play(0.3f);
    EXPECT_TRUE(introduced());
    // This tap comes too soon after the dragon has appeared and is ignored. After another 0.7
    // seconds the same tap closes the introduction and ends the draw.
    tap("gacha_panel/skipBtn");
    EXPECT_TRUE(introduced());  // nobody is tapped away unseen
    play(0.7f);
    tap("gacha_panel/skipBtn");
    EXPECT_FALSE(introduced() || draw.isGacha());

    start();
    play(1);
    // Skipping after one second cuts the hatching short but still leads to the introduction.
    tap("gacha_panel/skipBtn");
    EXPECT_TRUE(introduced());
    play(0.7f);
    tap("gacha_panel/skipBtn");
    // Longer than a whole hatching, so a timer left over from the skipped one would have brought
    // the dragon up a second time.
    play(5);
    EXPECT_FALSE(introduced());

    start();
    play(1);
    DevStateMachine::instance()->backButton();  // not while the egg hatches
    EXPECT_EQ(DevStateMachine::instance()->currentState(), UI_Gacha);
    // Unlike the back button, a direct change of state does leave the screen. The introduction
    // must not follow the player into battle, but the dragon is kept, hence three in the end.
    go(Battle);
    play(5);
    EXPECT_FALSE(introduced() || draw.isGacha());
    EXPECT_EQ(dragons(), 3);
}

TEST_F(Moments, OnlyAnAdvertisementWatchedToItsEndUsesUpTodaysEgg) {
    const auto advertising = std::make_shared<Advertising>();
    Service<IAdService>::install(advertising);
    // Looked up anew at each call, as the count changes during the test.
    const auto left = [] { return DailyLimitController::instance()->dailyLimitMap->at(DailyLimitType::DailyGacha); };
    const int eggs = left();
    go(UI_Gacha);
    play(0.1f);
    tap("dragon/freeGachaBtn");
    // A broken-off film costs nothing and gives nothing: the egg is still there and no dragon has
    // come.
    EXPECT_EQ(std::pair(left(), dragons()), std::pair(eggs, 0));
    advertising->watchedToTheEnd = true;
    tap("dragon/freeGachaBtn");
    EXPECT_EQ(std::pair(left(), dragons()), std::pair(eggs - 1, 1));
}

TEST_F(Moments, AChestIsOpenedOnceAndItsContentsAreTheirOwnersAtOnce) {
    auto& chests = *ChestController::instance();
    const auto panel = ChestUIPanel::instance();
    const auto left = [&] { return chests.chestMap->at(ChestTier::NormalChest); };
    chests.addChest(ChestTier::NormalChest, 2);
    go(UI_Chest);
    // Each roll yields one copy, so a chest adds rollTimes to the sum.
    const int before = copies(), inOne = ChestInfoManager::instance()->get(ChestTier::NormalChest)->rollTimes;
    panel->onClickOpen(ChestTier::NormalChest);
    // The result of the first chest is still open, so this click must not take the second one. The
    // copies are counted without any time passing, which means they are handed over before the
    // opening has been played.
    panel->onClickOpen(ChestTier::NormalChest);
    EXPECT_EQ(left(), 1);
    EXPECT_EQ(copies(), before + inOne);

    panel->onCloseResultClick();
    panel->onClickOpen(ChestTier::NormalChest);
    panel->onCloseResultClick();
    // Both chests are used up by now: nothing opens and neither number moves.
    panel->onClickOpen(ChestTier::NormalChest);
    EXPECT_FALSE(panel->isOpened());
    EXPECT_EQ(left(), 0);
    EXPECT_EQ(copies(), before + 2 * inOne);
}
