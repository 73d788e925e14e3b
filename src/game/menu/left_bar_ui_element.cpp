#include "game/menu/left_bar_ui_element.h"

#include "game/menu/tv_popup_ui_panel.h"
#include "game/tower/camera_controller.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/flow/shell_service.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/goals/main_mission_controller.h"
#include "rules/money/tv_drop_controller.h"
#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {

LeftBarUIElement::LeftBarUIElement() {
    gachaButton_.setLeftClick([this] { openGacha(); });
    achievementButton_.setLeftClick([] { DevStateMachine::instance()->goToState(HoardkeepState::UI_Achievement); });
    for (UIElement* button : std::initializer_list<UIElement*>{&mainMissionButton_, &tvButton_, &dailyRewardButton_})
        button->setEnabled(false);
    tvButton_.setLeftClick([] { TVPopupUIPanel::instance()->showPanel(); });
    tvTimer_.setTimeUpCallback([] { TVDropController::instance()->reset(); });
    tvBurstButton_.setLeftClick([] { TVBurstPopUIPanel::instance()->showPanel(); });
    upArrowButton_.setLeftClick([] { CameraController::instance()->goToTop(); });
    downArrowButton_.setLeftClick([] { CameraController::instance()->goToBottom(); });
    setActiveArrow(false, false);
    auto& profile = *UserProfileController::instance();
    worldReg_ = profile.mapIDVar->explicitHandle([this](const std::string&) { followTV(); });
    missionReg_ = MainMissionController::instance()->currentMission->explicitHandle(
        [this](const auto& mission) { mainMissionButton_.setEnabled(mission && mission->cleared()); });
    tutorialStartReg_ = profile.onStartTutorial().register_([this] {
        for (UIElement* button :
             std::initializer_list<UIElement*>{&achievementButton_, &dailyRewardButton_, &tvButton_, &tvBurstButton_})
            button->setEnabled(false);
        tvReg_ = dailyRewardReg_ = {};
        tvTimer_.reset();
    });
    tutorialEndReg_ = profile.onEndTutorial().register_([this] {
        achievementButton_.setEnabled(true);
        tvBurstButton_.setEnabled(true);
        followDailyReward();
        followTV();
    });
}

void LeftBarUIElement::setActiveArrow(bool up, bool down) {
    upArrowButton_.setEnabled(up);
    downArrowButton_.setEnabled(down);
}

void LeftBarUIElement::followDailyReward() {
    const auto& presentWaits = DailyRewardController::instance()->dailyRewardNotifierCheckSeq;
    const auto show = [this, presentWaits] { dailyRewardButton_.setEnabled(presentWaits->content()); };
    dailyRewardReg_ = Observable::onAnyChange(*presentWaits, show);
    show();
}

// The television of the world on screen.
void LeftBarUIElement::followTV() {
    const std::string& mapID = UserProfileController::instance()->mapID();
    tvReg_ = {};
    if (mapID.empty()) return;
    const auto show = [this, currency = currencyOf(mapID)](const TVRecord& tv) {
        tvButton_.setEnabled(tv.hasTV);
        tvButton_.setCurrentState(currency);
        if (tv.hasTV) tvTimer_.start(SynchronizedTime::timeUntil(tv.endTime).totalSeconds());
    };
    const auto& televisions = TVDropController::instance()->tvMap;
    tvReg_ = Observable::monitorNewValue(*televisions, mapID, show);
    show(televisions->at(mapID));
}

// Among the first steps it has a turn of its own.
void LeftBarUIElement::openGacha() {
    const auto& shell = Service<IShellService>::get();
    if (shell.tutorialActive() && shell.tutorialStep() > TutorialID::T2_GachaIcon) return;
    DevStateMachine::instance()->goToStateIfNotCurrentState(HoardkeepState::UI_Gacha);
    HoardkeepEventManager::instance()->triggerEvent(HoardkeepTutorialEventID::onGachaSelected);
}

}  // namespace Kelmar::inline Hoardkeep
