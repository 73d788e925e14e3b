/*
 * Follows the package record to keep the price and art of the offer ready before the popup is
 * opened. Buying or cancelling closes it through `cleanUpAndHide`, and `cleanUp` starts the
 * offer's countdown.
 */
#include "game/shop/package_popup_ui_panel.h"

#include "game/shop/bundle_content_popup_ui_panel.h"
#include "game/shop/shop_product_elements.h"
#include "rules/shop/package_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

PackageController& offers() { return *PackageController::instance(); }

}  // namespace

PackagePopupUIPanel::PackagePopupUIPanel() {
    openButton_.setLeftClick([this] { buy(); });
    cancelButton_.setLeftClick([this] { cleanUpAndHide(); });
    packageReg_ = offers().package->explicitHandle([this](const auto& record) { onPackageUpdated(*record); });
}

void PackagePopupUIPanel::inquire() {
    // The id is copied first, as `needToDisplayPopup` can put another offer in its place.
    const std::string before = offers().package->getValue()->currentId;
    if (!offers().needToDisplayPopup() || offers().package->getValue()->currentId != before) return;
    if (frame_.isPackageLoaded(art_)) showPanel();
}

void PackagePopupUIPanel::cleanUp() { offers().startCountdown(); }

void PackagePopupUIPanel::onPackageUpdated(const PackageRecord& record) {
    const auto offer = record.info();
    // An open popup closes when its offer is gone, or has popped up and no longer runs.
    if (enabled() && (!offer || (record.hasPop && !record.isRunning()))) return cleanUpAndHide();
    if (!offer) return;
    price_ = offer->productInfo()->costText();
    // `exchange` stores the new name and yields the old one, so the art is set only when the
    // template differs.
    if (offer->templateName != std::exchange(art_, offer->templateName)) frame_.setModel(art_);
}

void PackagePopupUIPanel::buy() {
    // The product is taken before closing, which starts the countdown and may change the record.
    const auto product = offers().package->getValue()->info()->productInfo();
    cleanUpAndHide();
    purchase(product, BundleContentPopupUIPanel::instance()->inquire(product));
}

}  // namespace Kelmar::inline Hoardkeep
