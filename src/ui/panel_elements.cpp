#include "ui/panel_elements.h"

#include "ui/ui_controller.h"

namespace TorqStage::UI {

void UIPanelElement::setEnabled(bool enabled) {
    write(BinderProperty::enabledProperty, enabled);
    if (onEnable) onEnable(enabled);
}

PopupPanelElement::~PopupPanelElement() { std::erase(UIController::instance()->popupUIStack, this); }

void PopupPanelElement::showPanel() {
    auto& stack = UIController::instance()->popupUIStack;
    std::erase(stack, this);  // shown again it comes to the top; a second entry would outlive its hiding
    stack.push_back(this);
    bringToFront();
    UIPanelElement::showPanel();
}

void PopupPanelElement::hidePanel() {
    std::erase(UIController::instance()->popupUIStack, this);  // first: whoever hears of it may open the popup again
    UIPanelElement::hidePanel();
}

}  // namespace TorqStage::UI
