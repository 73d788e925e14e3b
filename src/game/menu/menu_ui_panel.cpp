#include "game/menu/menu_ui_panel.h"

namespace Kelmar::inline Hoardkeep {

void MenuUIPanel::showPanel(MenuUIType bars) {
    const auto wanted = [bars](MenuUIType bar) { return (static_cast<int>(bars) & static_cast<int>(bar)) != 0; };
    top_.setEnabled(wanted(MenuUIType::TopBar));
    bottom_.setEnabled(wanted(MenuUIType::BottomBar));
    left_.setEnabled(wanted(MenuUIType::LeftBar));
    showPanel();
}

}  // namespace Kelmar::inline Hoardkeep
