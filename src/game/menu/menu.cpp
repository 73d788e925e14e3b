#include "game/features.h"
#include "game/menu/boost_soul_inventory_ui_panel.h"
#include "game/menu/farm_detail_ui_panel.h"
#include "game/menu/menu_ui_panel.h"
#include "game/menu/overview_ui_panel.h"
#include "game/menu/upgrade_ui_panel.h"

// The screens of the bars around the tower, and the screens that look over all of it.
namespace Kelmar::inline Hoardkeep {

void addMenu(Features& game) {
    Service<IShellService>::install(std::make_shared<Shell>());
    game.panel<MenuUIPanel>("PanelUI/Menu/menu_panel");
    game.panel<UpgradeUIPanel>("PanelUI/Upgrade/upgrade_panel");
    game.panel<FarmDetailUIPanel>("PanelUI/FarmDetail/farm_detail_panel");
    game.panel<OverviewUIPanel>("PanelUI/Overview/overview_panel");
    game.panel<BoostSoulInventoryUIPanel>("PanelUI/BoostSoulInventory/boost_soul_inventory_panel");
    game.states<UpgradeState, FarmDetailState, OverviewState, BoostSoulInventoryState>();
}

}  // namespace Kelmar::inline Hoardkeep
