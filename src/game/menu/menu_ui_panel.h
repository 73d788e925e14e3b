#pragma once

#include "game/menu/bottom_ui_element.h"
#include "game/menu/left_bar_ui_element.h"
#include "game/menu/top_bar_ui_element.h"
#include "rules/flow/shell_service.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

// The bars around the tower and around most screens. Every screen says which of them it wants.
class MenuUIPanel final : public UIPanel<MenuUIPanel> {
public:
    using UIPanelElement::showPanel;
    void showPanel(MenuUIType bars);
    // The arrows that scroll the tower, each while there is more to see on its side.
    void setActiveArrow(bool up, bool down) { left_.setActiveArrow(up, down); }
    void setRoundButtonsAlpha(float alpha) { left_.write("alpha", alpha); }  // they lie over the dragons

private:
    Part<TopBarUIElement> top_{*this, "top"};
    Part<BottomUIElement> bottom_{*this, "bottom"};
    Part<LeftBarUIElement> left_{*this, "left"};
};

// The frame around the screens, for whoever asks for it from below.
class Shell final : public IShellService {
    bool tutorialActive() const override;
    TutorialID tutorialStep() const override;
    void showMenu(MenuUIType bars) override { MenuUIPanel::instance()->showPanel(bars); }
};

}  // namespace Kelmar::inline Hoardkeep
