#include "game/shop/subscription_overview_popup_ui_panel.h"

#include "rules/shop/shop_controller.h"
#include "rules/texts/localization_resolver.h"

namespace Kelmar::inline Hoardkeep {

SubscriptionOverviewItem::SubscriptionOverviewItem(const SubscriptionRecord& subscription)
    : banner_(*this, "banner", subscription.info()->productInfo()) {
    banner_.setInteractable(false);
    write("description", LocalizationResolver::localizedSubscription(subscription.type));
    write("date", LocalizationResolver::localizeDate(subscription.expiryTime()));
}

SubscriptionOverviewPopupUIPanel::SubscriptionOverviewPopupUIPanel() {
    backButton_.setLeftClick([] { SubscriptionOverviewState::instance()->physicalBackButton(); });
    subscriptionItemList_.setSequence(Observable::map(
        ShopController::instance()->subscriptionMap->values(),
        [](const Ref<const SubscriptionRecord>& record) { return make<SubscriptionOverviewItem>(*record); }));
}

void SubscriptionOverviewPopupUIPanel::showPanel() {
    scrollView_.scrollToTop();
    AnimatedUIPanelElement::showPanel();
}

}  // namespace Kelmar::inline Hoardkeep
