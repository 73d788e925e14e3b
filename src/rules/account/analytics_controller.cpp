#include "rules/account/analytics_controller.h"

#include "rules/account/play_fab_controller.h"
#include "rules/flow/tutorial_id.h"

namespace Kelmar::inline Hoardkeep {

void AnalyticsController::sendTutorialEvent(TutorialID tutorialID) {
    PlayFabController::instance()->makeEventRequest(
        FTUE_TUTORIAL,
        {{"TutorialState", static_cast<int>(tutorialID)}, {"isFinal", tutorialID == TutorialID::TotalTutorialNum}});
}

void AnalyticsController::sendStartEndRewardedAdEvent(const std::string& offer, bool start) {
    PlayFabController::instance()->makeEventRequest(start ? AD_START : AD_END, {{"adOffer", offer}});
}

}  // namespace Kelmar::inline Hoardkeep
