#include "game/features.h"
#include "game/menu/boost_soul_inventory_ui_panel.h"
#include "game/menu/farm_detail_ui_panel.h"
#include "game/menu/idle_cash_gain_ui_panel.h"
#include "game/menu/language_popup_ui_panel.h"
#include "game/menu/left_arrow_controller.h"
#include "game/menu/menu_ui_panel.h"
#include "game/menu/options_ui_panel.h"
#include "game/menu/overview_ui_panel.h"
#include "game/menu/power_saving_ui_panel.h"
#include "game/menu/prestige_popup_ui_panel.h"
#include "game/menu/statistics_popup_ui_panel.h"
#include "game/menu/tv_popup_ui_panel.h"
#include "game/menu/upgrade_ui_panel.h"
#include "game/menu/world_map_ui_panel.h"

// The screens of the bars around the tower, and the screens that look over all of it.
namespace Kelmar::inline Hoardkeep {

void addMenu(Features& game) {
    Service<IShellService>::install(std::make_shared<Shell>());
    game.panel<MenuUIPanel>("PanelUI/Menu/menu_panel");
    game.panel<UpgradeUIPanel>("PanelUI/Upgrade/upgrade_panel");
    game.panel<FarmDetailUIPanel>("PanelUI/FarmDetail/farm_detail_panel");
    game.panel<OverviewUIPanel>("PanelUI/Overview/overview_panel");
    game.panel<BoostSoulInventoryUIPanel>("PanelUI/BoostSoulInventory/boost_soul_inventory_panel");
    game.panel<WorldMapUIPanel>("UIDragon/WorldMap/world_map_panel");
    game.panel<IdleCashGainUIPanel>("UIDragon/IdleCash/idle_cash_gain_panel");
    game.panel<PrestigePopupUIPanel>("UIDragon/Prestige/prestige_popup_panel");
    game.panel<PrestigeCongratsPopUpUIPanel>("UIDragon/Prestige/prestige_congrats_popup_panel");
    game.panel<StatisticsPopupUIPanel>("UIDragon/Statistics/statistics_popup_panel");
    game.panel<TVPopupUIPanel>("UIDragon/TV/tv_popup_panel");
    game.panel<TVBurstPopUIPanel>("UIDragon/TV/tv_burst_popup_panel");
    game.panel<PowerSavingUIPanel>("UIDragon/PowerSaving/power_saving_panel");
    game.panel<OptionsUIPanel>("PanelUI/Options/option_panel");
    game.panel<LanguagePopupUIPanel>("UIDragon/Options/languages_popup_panel");
    game.states<UpgradeState, FarmDetailState, OverviewState, BoostSoulInventoryState, WorldMapState, IdleCashGainState,
                PowerSavingState, OptionsState>();
    game.components<LeftArrowController>();
}

}  // namespace Kelmar::inline Hoardkeep
