// Players are asked for a rating when they have been around for a while, not too often, and never again after the
// thanks.

#include "game/account/rating_popup_ui_panel.h"

#include "core/date_time.h"
#include "engine/device.h"
#include "engine/preferences.h"
#include "game/items/confirm_receive_inventory_popup_ui_panel.h"
#include "game/menu/tv_popup_ui_panel.h"
#include "online/outside_world.h"
#include "rules/flow/game_run.h"
#include "rules/goals/daily_reward_controller.h"
#include "tests/game/tower_fixture.h"

using namespace Kelmar;

namespace {

// Time is made to pass in two ways, as minutes of play and as days on the wall clock, since the
// question depends on both.
class Ratings : public Tower {
protected:
    Ratings() { engine::Settings::set("links.store", "https://store"); }
    // Delivers all the minutes in one update: 14 become a single step of 840 seconds.
    static void playFor(int minutes) { GameRun::instance()->onUpdate.fire(static_cast<float>(minutes) * 60); }
    // Claims first and then moves on a day, so each call leaves a fresh present behind for the
    // next. The second of play lets the game notice the new date.
    static void collectPresents(int days) {
        for (int day = 0; day < days; ++day) {
            EXPECT_FALSE(DailyRewardController::instance()->claimDailyReward(DailyRewardType::Standard).hasException());
            WallClock::advance(TimeSpan::fromDays(1));
            play(1);
        }
    }
    // Not a mere query: if the time has come, this opens the popup and leaves it open.
    bool asked() const {
        popup->inquire();
        return popup->enabled();
    }
    template <class Panel>
    static void click(const Ref<Panel>& panel, const std::string& button) {
        panel->map()->at(button + "." + BinderProperty::leftClickCBProperty).template get<OnElementCallback>()({}, {});
        play(0.5f);
    }
    // An entry that does not exist yet counts as none.
    static int boosts() {
        const auto* boost = InventoryController::instance()->boostItemMap->tryGetValue({2, 60});
        return boost ? (*boost)->quantity : 0;
    }

    const Ref<RatingPopupUIPanel> popup = RatingPopupUIPanel::instance();
};

}  // namespace

TEST_F(Ratings, AreAskedForNowAndThenUntilThePlayerHasBeenThanked) {
    collectPresents(5);
    playFor(14);
    EXPECT_FALSE(asked());
    // The fifteenth minute makes the difference, as five presents with 14 minutes were not enough.
    playFor(1);
    EXPECT_TRUE(asked());
    popup->cleanUpAndHide();  // the back key is no answer
    EXPECT_TRUE(asked());
    click(popup, "laterButton");
    // After "later" four more days pass in silence, and the fifth brings the question back.
    for (int day = 1; day < 5; ++day) {
        collectPresents(1);
        EXPECT_FALSE(asked()) << day;
    }
    collectPresents(1);
    EXPECT_TRUE(asked());

    EXPECT_FALSE(popup->read<bool>("confirmButton.interactable"));
    // The request for a review inside the app fails once, so the store page has to be opened
    // instead. The player is thanked all the same.
    OutsideWorld::instance()->failNext(1, "RequestReview");
    click(popup, "confirmButton");
    EXPECT_EQ(popup->read<std::string>("state"), "thanks");
    EXPECT_EQ(engine::Device::opened(), std::vector<std::string>{"https://store/store/apps/details?id=game.hoardkeep"});
    const int before = boosts();
    click(popup, "okButton");
    EXPECT_EQ(boosts(), before + 1);
    // A second tap on the thanks must not hand out the boost again.
    click(popup, "okButton");
    EXPECT_EQ(boosts(), before + 1);
    // Twice the wait that followed "later", and still no question.
    collectPresents(10);
    EXPECT_FALSE(asked());
}

TEST_F(Ratings, AreAskedForAfterATelevisionsPresent) {
    collectPresents(5);
    playFor(15);
    // The present is shown in the receipt popup first. The rating must wait until the last receipt
    // has been confirmed, however many there are.
    click(TVPopupUIPanel::instance(), "watchButton");
    EXPECT_FALSE(popup->enabled());
    const auto received = ConfirmReceiveInventoryPopupUIPanel::instance();
    while (received->enabled()) click(received, "confirmButton");
    EXPECT_TRUE(popup->enabled());
}
