#pragma once

#include "game/flow/screen_button.h"
#include "game/flow/shop_state_param.h"
#include "game/shell/decorations.h"
#include "rules/flow/notify_controller.h"
#include "rules/money/currency.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

// The column of shortcuts beside the tower, some of them with a time that runs out, and the arrows that scroll it.
class LeftBarUIElement : public UIElement {
public:
    LeftBarUIElement();
    void setActiveArrow(bool up, bool down);

private:
    void openGacha();

    Part<ScreenButton> gachaButton_{*this, "gachaButton", HoardkeepState::UI_Gacha};
    Part<NotifierElement> gachaNotifier_{gachaButton_, "notifier", NotifyController::GACHA};
    Part<ScreenButton> mainMissionButton_{*this, "mainMissionButton", HoardkeepState::UI_MainMission};
    Part<NotifierElement> mainMissionNotifier_{mainMissionButton_, "notifier", NotifyController::MAIN_MISSION};
    Part<StateButtonElement<CurrencyType>> tvButton_{*this, "tvButton"};
    Part<LocalizedCountdown> tvTimer_{tvButton_, ""};
    Part<ButtonElement> tvBurstButton_{*this, "tvBurstButton"};
    Part<ButtonElement> packageButton_{*this, "packageButton"};
    Part<LocalizedCountdown> packageTimer_{packageButton_, ""};
    Part<ScreenButton> dailyRewardButton_{*this, "dailyRewardButton", HoardkeepState::UI_Shop,
                                          make<ShopStateParam>(0.4f)};
    Part<ScreenButton> achievementButton_{*this, "achievementButton", HoardkeepState::UI_Achievement};
    Part<NotifierElement> achievementNotifier_{achievementButton_, "notifier", NotifyController::DAILY_MISSION};
    Part<ButtonElement> upArrowButton_{*this, "upArrow"}, downArrowButton_{*this, "downArrow"};
};

}  // namespace Kelmar::inline Hoardkeep
