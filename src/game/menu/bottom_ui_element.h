#pragma once

#include "game/menu/boost_soul_inventory_ui_panel.h"
#include "game/shell/currency_item_element.h"
#include "game/shell/decorations.h"
#include "rules/flow/notify_controller.h"

namespace Kelmar::inline Hoardkeep {

// The lower bar: five large buttons. They rest while a new player is led through the first steps.
class BottomUIElement : public UIElement {
public:
    BottomUIElement();

private:
    Part<ShopButton> iap_{*this, "iap"};
    Part<NotifierElement> shopNotifier_{iap_, "notifier", NotifyController::MENU_SHOP};
    Part<ScreenButton> boost_{*this, "boost", HoardkeepState::UI_BoostSoulInventory, Ref<StateParam>(),
                              [] { BoostSoulInventoryUIPanel::instance()->goToState(BoostSoulState::Boosts); }};
    Part<ButtonElement> watch_{*this, "watch"};
    Part<ScreenButton> overview_{*this, "overview", HoardkeepState::UI_Overview};
    Part<ScreenButton> map_{*this, "map", HoardkeepState::UI_WorldMap};
    Part<NotifierElement> worldNotifier_{map_, "notifier", NotifyController::MENU_WORLD};
};

}  // namespace Kelmar::inline Hoardkeep
