#pragma once

#include "game/flow/screen_button.h"
#include "game/flow/shop_state_param.h"
#include "game/shell/decorations.h"
#include "game/shop/offer_button.h"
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
    void followDailyReward();
    void followTV();

    // Draws the eye now and then, and has a badge for its news.
    struct NewsButton : ScreenButton {
        NewsButton(HoardkeepState screen, const std::string& news)
            : ScreenButton(screen), notifier(*this, "notifier", news) {
            setEnabled(true);  // the tween's own says nothing of the screen
        }
        Part<AutoPlayTweenElement> tween{*this, "", "shine", true};
        Part<NotifierElement> notifier;
    };

    Part<NewsButton> gachaButton_{*this, "gachaButton", HoardkeepState::UI_Gacha, NotifyController::GACHA};
    Part<NewsButton> mainMissionButton_{*this, "mainMissionButton", HoardkeepState::UI_MainMission,
                                        NotifyController::MAIN_MISSION};
    Part<StateButtonElement<CurrencyType>> tvButton_{*this, "tvButton"};
    Part<LocalizedCountdown> tvTimer_{tvButton_, ""};
    Part<ButtonElement> tvBurstButton_{*this, "tvBurstButton"};
    Part<AutoPlayTweenElement> tvBurstTween_{tvBurstButton_, "", "shine", true};
    Part<OfferButton> packageButton_{*this, "packageButton"};
    Part<ScreenButton> dailyRewardButton_{*this, "dailyRewardButton", HoardkeepState::UI_Shop,
                                          make<ShopStateParam>(0.4f)};
    Part<NewsButton> achievementButton_{*this, "achievementButton", HoardkeepState::UI_Achievement,
                                        NotifyController::MENU_GOALS};
    Part<ButtonElement> upArrowButton_{*this, "upArrow"}, downArrowButton_{*this, "downArrow"};
    Ref<Registration> tutorialStartReg_, tutorialEndReg_, worldReg_, missionReg_, dailyRewardReg_, tvReg_;
};

}  // namespace Kelmar::inline Hoardkeep
