#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/shop/banner_item_element.h"
#include "rules/shop/subscription_info.h"
#include "ui/element_collections.h"

namespace Kelmar::inline Hoardkeep {

// A delivery that is running, and its last day.
class SubscriptionOverviewItem final : public UIElement {
public:
    explicit SubscriptionOverviewItem(const SubscriptionRecord& subscription);

private:
    Part<BannerItemElement> banner_;
};

// All deliveries that the player has paid for.
class SubscriptionOverviewPopupUIPanel final : public AnimatedPanel<SubscriptionOverviewPopupUIPanel> {
public:
    SubscriptionOverviewPopupUIPanel();
    void showPanel() override;

private:
    Part<ButtonElement> backButton_{*this, "backBtn"};
    Part<ScrollRectElement> scrollView_{*this, ""};
    Part<UISequence<SubscriptionOverviewItem>> subscriptionItemList_{*this, "subscriptionItemList"};
};

class SubscriptionOverviewState final
    : public SheetState<SubscriptionOverviewState, SubscriptionOverviewPopupUIPanel, HoardkeepState::UI_SubOverview> {};

}  // namespace Kelmar::inline Hoardkeep
