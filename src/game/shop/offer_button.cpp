/*
 * Keeps a button to the offer popup in step with the package record: it is enabled while the offer
 * runs, and the end of its countdown disables it.
 */
#include "game/shop/offer_button.h"

#include "game/shop/package_popup_ui_panel.h"
#include "rules/shop/package_controller.h"

namespace Kelmar::inline Hoardkeep {

OfferButton::OfferButton() {
    setLeftClick([] { PackagePopupUIPanel::instance()->showPanel(); });
    timer_.setTimeUpCallback([this] { setEnabled(false); });
    const auto& package = PackageController::instance()->package;
    packageReg_ = package->explicitHandle([this](const auto& record) { onPackageUpdated(*record); });
    // Sets the button by the present record at once, without waiting for a change.
    onPackageUpdated(*package->getValue());
}

void OfferButton::onPackageUpdated(const PackageRecord& record) {
    setEnabled(record.isRunning());
    if (record.isRunning())
        timer_.start(record.remainingSeconds());
    else
        timer_.reset();
}

}  // namespace Kelmar::inline Hoardkeep
