#include "ui/panel_elements.h"

#include <algorithm>

#include "ui/ui_controller.h"

namespace TorqStage::UI {

void UIPanelElement::setEnabled(bool enabled) {
    write(BinderProperty::enabledProperty, enabled);
    if (onEnable) onEnable(enabled);
}

PopupPanelElement::~PopupPanelElement() { std::erase(UIController::instance()->popupUIStack, this); }

void PopupPanelElement::showPanel() {
    UIController::instance()->popupUIStack.push_back(this);
    UIPanelElement::showPanel();
}

void PopupPanelElement::hidePanel() {
    UIPanelElement::hidePanel();
    auto& stack = UIController::instance()->popupUIStack;
    // Its topmost entry; the others keep their order.
    const auto at = std::find(stack.rbegin(), stack.rend(), this);
    if (at != stack.rend()) stack.erase(std::next(at).base());
}

}  // namespace TorqStage::UI
