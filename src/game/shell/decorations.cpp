#include "game/shell/decorations.h"

#include "core/process_wide.h"
#include "engine/device.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ProcessWide<bool> firstSelected;

}  // namespace

void AvoidNotchScript::onCreated() {
    engine::Rect& rect = *object().rect();
    const engine::Canvas& canvas = *object().getInParents<engine::Canvas>();
    const float hiddenPixel =
        engine::Device::current().safeArea.y - (engine::Device::current().screen.y - rect.corners()[2].y);
    if (hiddenPixel <= 0) return;
    const Vector2 down{0, -hiddenPixel / canvas.factor()};
    if (moveUpper_) rect.setUpper(rect.upper() + down);
    if (moveLower_) rect.setLower(rect.lower() + down);
}

void ButtonSelectedGraphic::resetFirstSelected() { *firstSelected = false; }

void ButtonSelectedGraphic::onEnabled() {
    if (isSelected()) return onSelect();
    Highlight::onEnabled();
}
void ButtonSelectedGraphic::onDisabled() {
    if (isSelected()) hide();
    resetFirstSelected();
}
void ButtonSelectedGraphic::onSelect() {
    if (std::exchange(*firstSelected, true)) return;
    selected_ = true;
    show();
}
void ButtonSelectedGraphic::onDeselect() {
    selected_ = false;
    if (!dontDisableOnDeselect_) hide();
}
void ButtonSelectedGraphic::onClick(engine::PointerEvent&) {
    const auto control = object().get<engine::Selectable>();
    if (!control || !control->interactable()) return;
    selected_ = true;
    show();
}
engine::Link<engine::SceneObject> ButtonSelectedGraphic::graphicOf(engine::SceneObject& selected) const {
    const auto other = selected.get<ButtonSelectedGraphic>();
    return other ? other->graphic() : engine::Link<engine::SceneObject>();
}

}  // namespace Kelmar::inline Hoardkeep
