#include "game/menu/bottom_ui_element.h"

#include "game/account/request_ad_popup_ui_panel.h"

namespace Kelmar::inline Hoardkeep {

BottomUIElement::BottomUIElement() {
    watch_.setLeftClick([] {
        if (Service<IShellService>::get().tutorialActive()) return;
        RequestAdPopupUIPanel::instance()
            ->inquire(DailyLimitType::AdBoost_watchAd)
            ->onFailure([](const Exception& error) { Service<IPopups>::get().inquireException(error); });
    });
}

}  // namespace Kelmar::inline Hoardkeep
