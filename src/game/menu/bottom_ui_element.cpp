/*
 * Connects the watch button to the popup that offers a boost for an advertisement, except during
 * the tutorial.
 */
#include "game/menu/bottom_ui_element.h"

#include "game/account/request_ad_popup_ui_panel.h"

namespace Kelmar::inline Hoardkeep {

BottomUIElement::BottomUIElement() {
    watch_.setLeftClick([] {
        if (Service<IShellService>::get().tutorialActive()) return;
        RequestAdPopupUIPanel::instance()
            ->inquire(DailyLimitType::AdBoost_watchAd)
            ->onComplete([](const Validation<bool>& boosted) {
                // The failure is checked first, so value() is read only from a successful outcome.
                if (!tellFailure(boosted) && boosted.value())
                    TorqStage::UI::WidgetAudioManager::playOneShot("event:/Game/Power");
            });
    });
}

}  // namespace Kelmar::inline Hoardkeep
