/*
 * Takes a coupon code from the input field, has it redeemed and hands out the rewards that come
 * back. The claim button starts the request behind a loading popup, and `onRedeemed` handles
 * success and failure alike. The panel closes in both cases, before the outcome is shown.
 */
#include "game/account/redeem_coupon_popup_ui_panel.h"

#include "core/localized_exception.h"
#include "core/parse.h"
#include "futures/concurrent_extension.h"
#include "game/items/confirm_receive_inventory_popup_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "rules/account/redeem_package_controller.h"
#include "rules/items/reward.h"
#include "rules/save/auto_save_controller.h"

namespace Kelmar::inline Hoardkeep {

RedeemCouponPopupUIPanel::RedeemCouponPopupUIPanel() {
    cancelBtn_.setLeftClick([this] { cleanUpAndHide(); });
    claimBtn_.setLeftClick([this] { claimCouponClicked(); });
}

void RedeemCouponPopupUIPanel::showPanel() {
    PopupPanelElement::showPanel();
    couponInputField_.selectElement();
}

void RedeemCouponPopupUIPanel::claimCouponClicked() {
    const std::string code = couponInputField_.currentValue();
    // Blanks around the code don't count towards the minimum length, so a field of blanks is
    // turned down without a request.
    if (textLength(withoutBlanksAround(code)) < minLength) {
        ConfirmationPopupUIPanel::instance()->inquireException(LocalizedException("Exception_Redeem_CodeInvalid"));
        return;
    }
    LoadingPopupUIPanel::instance()->inquire("LoadingLabel_Connecting");
    claimBtn_.setInteractable(false);  // also when the player closes the popup that waits
    RedeemPackageController::instance()->redeemPackage(code, "")->onComplete(
        [this](const Validation<std::vector<std::string>>& rewards) { onRedeemed(rewards); });
}

void RedeemCouponPopupUIPanel::onRedeemed(const Validation<std::vector<std::string>>& rewards) {
    LoadingPopupUIPanel::instance()->hidePanel();
    claimBtn_.setInteractable(true);
    cleanUpAndHide();
    // `Validation` runs the inner function at once, so capturing `texts` by reference holds. What
    // decoding or dispatching throws becomes a failure too, and reaches `tellFailure` just as a
    // failed request does.
    const auto given = ConcurrentExtension::flatmap(rewards, [](const std::vector<std::string>& texts) {
        return Validation<bool>([&] { return RewardDispatcher::dispatch(RewardDispatcher::decodeRewards(texts)); });
    });
    if (!tellFailure(given)) ConfirmReceiveInventoryPopupUIPanel::instance()->showQueue();
    AutoSaveController::instance()->saveLocal();  // the code opens nothing a second time
}

}  // namespace Kelmar::inline Hoardkeep
