/*
 * Registers the shop's panels, each with the path of its template, together with its two states
 * and the binder that loads offer art.
 */
#include "game/features.h"
#include "game/shop/bundle_content_popup_ui_panel.h"
#include "game/shop/confirm_purchase_popup_ui_panel.h"
#include "game/shop/on_demand_popup_package.h"
#include "game/shop/package_popup_ui_panel.h"
#include "game/shop/shop_ui_panel.h"
#include "game/shop/subscription_overview_popup_ui_panel.h"

// The shop, its deliveries and its offers.
namespace Kelmar::inline Hoardkeep {

// The other shop code reaches panels such as `PackagePopupUIPanel` through `instance()` and names
// no paths, so a template that moves is changed here alone.
void addShop(Features& game) {
    game.panel<ShopUIPanel>("PanelUI/Shop/shop_panel");
    game.panel<ConfirmPurchasePopupUIPanel>("UIDragon/ConfirmationPopup/confirmation_purchase_popup_panel");
    game.panel<BundleContentPopupUIPanel>("PanelUI/Shop/Bundle/bundle_content_popup_panel");
    game.panel<SubscriptionOverviewPopupUIPanel>("UIDragon/IAP/subscription_overview_popup_panel");
    game.panel<PackagePopupUIPanel>("UIDragon/Package/package_popup_panel");
    game.states<ShopState, SubscriptionOverviewState>();
    game.components<WidgetOnDemandPopupPackageBinder>();
}

}  // namespace Kelmar::inline Hoardkeep
