#pragma once

#include <deque>

#include "game/items/reward_views.h"
#include "game/shell/model_binders.h"
#include "game/shell/question.h"
#include "rules/flow/receipt_service.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

// Shows what the player received, one reward after the other. Whatever is handed out waits in its queue; the screen
// that has time for it calls `showQueue`. Boosts and instant cash can be used at once.
class ConfirmReceiveInventoryPopupUIPanel final : public AnimatedPopupPanel<ConfirmReceiveInventoryPopupUIPanel> {
public:
    ConfirmReceiveInventoryPopupUIPanel();
    void enqueue(const Ref<const IReward>& reward) { queue_.push_back(reward); }
    // True once the player has seen everything, false at once when there is nothing to show or the tutorial runs. The
    // next call makes one fail that still waits, and goes on with the queue.
    Ref<Future<bool>> showQueue();
    // What is left in the queue waits for the next call.
    void cleanUp() override { question_.answer(true); }

    Part<ButtonElement> useButton{*this, "useButton"}, confirmButton{*this, "confirmButton"};

private:
    void displayNext();
    void fill(const Ref<const IReward>& reward);
    void onClickUse(const IReward& reward);
    static Validation<bool> useItem(const IReward& reward);

    StateControl<RewardType> state_;
    Property<std::string> itemName_{*this, "itemName"}, count_{*this, "count"};
    Part<SubUIElement<RewardItemInnerElement>> rewardItem_{*this, "rewardItem"};
    Part<SubUIElement<SpriteElement>> iapItem_{*this, "iap"};
    Part<UISpineModelElement> character_{*this, "Character"};
    Part<AutoPlayTweenElement> rotateTween_{*this, "rotateBg", "rotate", true};
    Part<BlingTweenElement> blingTween_{*this, "bling"};
    std::deque<Ref<const IReward>> queue_;
    double usedAt_ = -1;     // a double tap uses one thing
    bool coinsDue_ = false;  // for instant money that was used meanwhile
    Question<bool> question_;
};

// The popup, for rules that hand something out.
class Receipts final : public IReceipts {
    void enqueue(const Ref<const IReward>& reward) override {
        ConfirmReceiveInventoryPopupUIPanel::instance()->enqueue(reward);
    }
    Ref<Future<bool>> showQueue() override { return ConfirmReceiveInventoryPopupUIPanel::instance()->showQueue(); }
};

}  // namespace Kelmar::inline Hoardkeep
