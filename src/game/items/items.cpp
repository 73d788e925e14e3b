#include "game/features.h"
#include "game/items/accessories_selection_ui_panel.h"
#include "game/items/chest_information_popup_ui_panel.h"
#include "game/items/chest_ui_panel.h"
#include "game/items/confirm_receive_inventory_popup_ui_panel.h"
#include "game/items/gacha_ui_panel.h"
#include "game/items/inventory_ui_panel.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "game/items/roster_popup_ui_panel.h"
#include "game/items/select_dragon_popup_ui_panel.h"
#include "game/items/training_station_ui_panel.h"
#include "game/items/treehouse_ui_panel.h"

// The screens of dragons, what they wear, where they live, and what is drawn.
namespace Kelmar::inline Hoardkeep {

void addItemVerbs();

void addItems(Features& game) {
    addItemVerbs();
    game.panel<ConfirmReceiveInventoryPopupUIPanel>("PanelUI/Popup/confirmation_receive_inventory_popup_panel");
    game.panel<TreehouseUIPanel>("PanelUI/Treehouse/treehouse_panel");
    game.panel<GachaUIPanel>("PanelUI/Gacha/gacha_panel");
    game.panel<ChestUIPanel>("UIDragon/Chest/chest_panel");
    game.panel<AccessoriesSelectionUIPanel>("UIDragon/Accessories/accessories_selection_panel");
    game.panel<ChestInformationPopupUIPanel>("PanelUI/Chest/ChestInfo/chest_information_popup_panel");
    game.panel<PortraitPopupUIPanel>("PanelUI/Portrait/portrait_popup_panel");
    game.panel<InventoryUIPanel>("PanelUI/CharacterInventory/character_panel");
    game.panel<RosterPopupUIPanel>("UIDragon/Roster/roster_popup_panel");
    game.panel<TrainingStationUIPanel>("UIDragon/TrainingStation/training_station_panel");
    game.panel<SelectDragonPopupUIPanel>("UIDragon/SelectTower/select_dragon_popup_panel");
    game.states<GachaState, ChestState, AccessoriesSelectionState, TreehouseState, InventoryState,
                TrainingStationState>();
}

}  // namespace Kelmar::inline Hoardkeep
