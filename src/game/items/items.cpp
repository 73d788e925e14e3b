#include "game/features.h"
#include "game/items/confirm_receive_inventory_popup_ui_panel.h"
#include "game/items/treehouse_ui_panel.h"

// The screens of dragons, what they wear, where they live, and what is drawn.
namespace Kelmar::inline Hoardkeep {

void addItems(Features& game) {
    game.panel<ConfirmReceiveInventoryPopupUIPanel>("PanelUI/Popup/confirmation_receive_inventory_popup_panel");
    game.panel<TreehouseUIPanel>("PanelUI/Treehouse/treehouse_panel");
    game.states<TreehouseState>();
}

}  // namespace Kelmar::inline Hoardkeep
