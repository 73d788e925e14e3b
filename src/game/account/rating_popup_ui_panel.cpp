/*
 * Runs the rating dialog in two states, the question and the thanks. `inquire` opens it if the
 * record allows; submitting notes when the player was asked, then either closes or opens the
 * store's review and moves on to the thanks. The boost is given when the thanks are dismissed,
 * guarded by a flag in the saved record.
 */
#include "game/account/rating_popup_ui_panel.h"

#include "game/items/confirm_receive_inventory_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "online/store_manager.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/items/reward.h"
#include "rules/save/misc_data_controller.h"

namespace Kelmar::inline Hoardkeep {

RatingPopupUIPanel::RatingPopupUIPanel() {
    std::vector<Ref<Star>> stars;
    for (int i = 0; i < 5; ++i) {
        stars.push_back(make<Star>());
        // Stars count from 0: a click on the third passes 2 and lights 0, 1 and 2.
        stars.back()->setLeftClick([this, i] { setRatingStar(i); });
    }
    starList_.setSequence(stars);
    setRatingStar(-1);
    confirmButton_.setLeftClick([this] { onSubmit(true); });
    laterButton_.setLeftClick([this] { onSubmit(false); });
    okButton_.setLeftClick([this] { onClickedOK(); });
}

void RatingPopupUIPanel::inquire() {
    if (MiscDataController::instance()->canShowRatingPopup()) showPanel();
}

void RatingPopupUIPanel::showPanel() {
    AnimatedPopupUIPanelElement::showPanel();
    // The last visit may have ended on the thanks.
    state_.setCurrentState(UIState::normal);
}

void RatingPopupUIPanel::setRatingStar(int rating) {
    starList_.forEachIdx([rating](int i, const Ref<Star>& star) { star->setCurrentState(activeIf(i <= rating)); });
    confirmButton_.setInteractable(rating >= 0);
}

void RatingPopupUIPanel::onSubmit(bool confirm) {
    // Noted for "later" as well as for a confirmation, before either path leaves; without a reward
    // so far it is 0.
    MiscDataController::instance()->miscRecord.lastShowRatingPopupDailyRewardIdx =
        DailyRewardController::instance()->lastRewardIndex(DailyRewardType::Standard).value_or(0);
    if (!confirm) return cleanUpAndHide();
    LoadingPopupUIPanel::instance()->inquire("LoadingLabel_Connecting");
    TorqStoreManager::instance()->openInAppReview()->onComplete([this](const Validation<bool>& review) {
        LoadingPopupUIPanel::instance()->hidePanel();
        // Only an error leads to the store page; the thanks follow in either case, whatever value
        // the review returned.
        if (review.hasException()) TorqStoreManager::instance()->openStoreReviewURL();
        state_.setCurrentState(UIState::thanks);
    });
}

void RatingPopupUIPanel::onClickedOK() {
    cleanUpAndHide();
    bool& thanked = MiscDataController::instance()->miscRecord.hasShowRatingPopup;
    // `exchange` sets the flag and returns the old one: false the first time, so the boost
    // follows, true from then on.
    if (std::exchange(thanked, true)) return;
    RewardDispatcher::dispatch(make<BoostReward>(2, 60, 1));
    ConfirmReceiveInventoryPopupUIPanel::instance()->showQueue();
}

}  // namespace Kelmar::inline Hoardkeep
