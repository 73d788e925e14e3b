#include "game/features.h"
#include "game/menu/menu_ui_panel.h"

// The screens of the bars around the tower, and the screens that look over all of it.
namespace Kelmar::inline Hoardkeep {

void addMenu(Features& game) {
    Service<IShellService>::install(std::make_shared<Shell>());
    game.panel<MenuUIPanel>("PanelUI/Menu/menu_panel");
}

}  // namespace Kelmar::inline Hoardkeep
