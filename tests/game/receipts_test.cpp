// The popup that shows what the player received.

#include "game/items/confirm_receive_inventory_popup_ui_panel.h"

#include "tests/rules/items/owned_things.h"
#include "ui/ui_controller.h"

using namespace Kelmar;

namespace {

class ReceiptsTest : public OwnedThings {
protected:
    static void tap(const ButtonElement& button) {
        button.map()->at(BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
    }
    // Only queues the reward for display; nothing appears until showQueue is called.
    void receive(const std::string& reward) { popup.enqueue(RewardDispatcher::decodeReward(reward)); }
    std::string shown() const { return popup.enabled() ? popup.read<std::string>("count") : "nothing"; }

    ConfirmReceiveInventoryPopupUIPanel& popup = *ConfirmReceiveInventoryPopupUIPanel::instance();
};

}  // namespace

TEST_F(ReceiptsTest, ShowsOneRewardAfterTheOther) {
    // With an empty queue there is nothing to wait for, and false says that nothing was shown.
    EXPECT_FALSE(popup.showQueue()->value());  // at once

    receive("Currency(HardCurrency,1500)");
    receive("Currency(Soft0,1500)");
    // One future stands for the whole queue, including what is added while it is open, and
    // completes after the last confirmation.
    const auto seen = popup.showQueue();
    EXPECT_EQ(shown(), "x1500");
    receive("Chest(RareChest,2)");  // joins them
    tap(popup.confirmButton);
    // The same 1500 as before, but this currency is shortened on display.
    EXPECT_EQ(shown(), "x1.50k");
    tap(popup.confirmButton);
    EXPECT_EQ(shown(), "x2");
    EXPECT_FALSE(seen->isCompleted());
    tap(popup.confirmButton);
    EXPECT_EQ(shown(), "nothing");
    EXPECT_TRUE(seen->value());
}

TEST_F(ReceiptsTest, TheNextOneWhoAsksGoesOnWithTheQueue) {
    for (const char* reward : {"Chest(RareChest,1)", "Chest(RareChest,2)", "Chest(RareChest,3)"}) receive(reward);
    // The second call takes over: the first future fails, and the reward it was showing, x1,
    // counts as seen, so x2 is next.
    const auto first = popup.showQueue(), second = popup.showQueue();
    EXPECT_TRUE(first->isFailure());
    EXPECT_EQ(shown(), "x2");

    UIController::instance()->back();  // whoever waits goes on, and the rest comes later
    EXPECT_TRUE(second->value());
    EXPECT_EQ(shown(), "nothing");
    // The third reward has stayed in the queue after the back key and appears on this call.
    popup.showQueue();
    EXPECT_EQ(shown(), "x3");
}

TEST_F(ReceiptsTest, ABoostIsUsedOnceAndOnlyIfItIsThere) {
    inventory->addBoost(5, 60, 1);
    // Two receipts for a boost of which the inventory holds only one. The first use spends it and
    // moves on to the next receipt; the second finds none and leaves that receipt open.
    for (int i = 0; i < 2; ++i) receive("Boost(5,60,1)");
    popup.showQueue();
    tap(popup.useButton);
    EXPECT_EQ(boosts->getCurrentMultiplier(), 5);
    EXPECT_EQ(shown(), "x1");
    tap(popup.useButton);  // there is no second one
    EXPECT_EQ(shown(), "x1");
}
