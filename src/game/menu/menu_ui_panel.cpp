#include "game/menu/menu_ui_panel.h"

#include "game/tutorial/tutorial_controller.h"

namespace Kelmar::inline Hoardkeep {

void MenuUIPanel::showPanel(MenuUIType bars) {
    const auto wanted = [bars](MenuUIType bar) { return (static_cast<int>(bars) & static_cast<int>(bar)) != 0; };
    top_.setEnabled(wanted(MenuUIType::TopBar));
    bottom_.setEnabled(wanted(MenuUIType::BottomBar));
    left_.setEnabled(wanted(MenuUIType::LeftBar));
    showPanel();
}

bool Shell::tutorialActive() const { return TutorialController::isActive(); }
TutorialID Shell::tutorialStep() const { return TutorialController::currentStateId(); }

}  // namespace Kelmar::inline Hoardkeep
