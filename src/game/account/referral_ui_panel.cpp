#include "game/account/referral_ui_panel.h"

#include <cmath>

#include "core/format_text.h"
#include "core/scheduling/scheduler.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "rules/account/community_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {

ReferralUIPanel::ReferralUIPanel() {
    inviteButton_.setLeftClick([] { CommunityController::instance()->invite(); });
    cancelButton_.setLeftClick([] { ReferralState::instance()->physicalBackButton(); });
    refreshButton_.setLeftClick([this] { onRefreshButtonClicked(); });
    updateProgress(0);
    reg_ = CommunityController::instance()->record->explicitHandle(
        [this](const CommunityRecord& record) { updateProgress(record.referralMultiplier() - 1); });
}

void ReferralUIPanel::updateProgress(float percentage) {
    progressFill_.setFill(percentage);
    percentage_ = std::to_string(std::lround(percentage * 100)) + "%";
}

void ReferralUIPanel::onRefreshButtonClicked() {
    constexpr float pause = 10;  // seconds, or impatient players would keep the backend busy
    LoadingPopupUIPanel::instance()->inquire("LoadingLabel_Connecting");
    refreshButton_.setInteractable(false);
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(pause, [this] { refreshButton_.setInteractable(true); });
    CommunityController::instance()->getReferralCount()->onComplete([](const Validation<int>& count) {
        LoadingPopupUIPanel::instance()->hidePanel();
        if (!tellFailure(count) && count.value() > 0)
            ConfirmationPopupUIPanel::instance()->inquireCustomMessage(
                formatText(LocalizationInfoManager::instance()->getString("Message_NewReferralReward"), count.value()),
                "OK", ConfirmationType::Notification);
    });
}

}  // namespace Kelmar::inline Hoardkeep
