/*
 * Holds small behaviours for screens: a news dot, a localized countdown, a shift away from the
 * notch and a highlight for the chosen button. The dot and the countdown are set up in their
 * constructors, the other two by calls from the engine. The highlights share one flag,
 * firstSelected, which lets a single selection show itself until the flag is reset.
 */
#include "game/shell/decorations.h"

#include "core/process_wide.h"
#include "engine/device.h"
#include "observable/bulk_change_extension.h"
#include "rules/flow/notify_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ProcessWide<bool> firstSelected;

}  // namespace

NotifierElement::NotifierElement(const std::string& id) : AutoPlayTweenElement("notifier", true) {
    // The base constructor has enabled the element and started its tween, so it is hidden again
    // until the id turns up in the set.
    setEnabled(false);
    reg_ = BulkChangeExtension::register_(
        *NotifyController::instance()->notifierSet(),
        [this, id](int, const std::string& added) {
            if (added == id) setEnabled(true);
        },
        [this, id](int, const std::string& removed) {
            if (removed == id) setEnabled(false);
        },
        [this, id](int, const std::string& now, const std::string& before) {
            // Replacing an entry can bring the id in or take it out, so the new and the old value
            // are both compared. Enabling starts the tween, hence the look at enabled() first.
            if (now == id && !enabled())
                setEnabled(true);
            else if (before == id && enabled())
                setEnabled(false);
        });
}

LocalizedCountdown::LocalizedCountdown() {
    setTimerFormatter(
        [](const TimeSpan& left) { return LocalizationInfoManager::instance()->localizedTimerFormatter(left); });
}

void AvoidNotchScript::onCreated() {
    engine::Rect& rect = *object().rect();
    // With a safeArea.y of 100, a screen 2400 high and the upper corner at 2350, 100 - (2400 -
    // 2350) = 50 pixels are hidden. Zero or less means that the edge is clear already.
    const float hiddenPixel =
        engine::Device::current().safeArea.y - (engine::Device::current().screen.y - rect.corners()[2].y);
    if (hiddenPixel <= 0) return;
    // Corners are in pixels but edges in canvas units: with a factor of 2, 50 pixels become 25
    // units downwards.
    const Vector2 down{0, -hiddenPixel / engine::Canvas::factor()};
    if (moveUpper_) rect.setUpper(rect.upper() + down);
    if (moveLower_) rect.setLower(rect.lower() + down);
}

void ButtonSelectedGraphic::resetFirstSelected() { *firstSelected = false; }

void ButtonSelectedGraphic::onEnabled() {
    if (isSelected()) return onSelect();
    Highlight::onEnabled();
}
// Disabling any of these highlights frees the shared flag, so the next selection may show itself
// again.
void ButtonSelectedGraphic::onDisabled() {
    if (isSelected()) hide();
    resetFirstSelected();
}
void ButtonSelectedGraphic::onSelect() {
    // The first selection takes the flag and shows; later ones leave here, neither marked nor
    // shown, until a reset. A click does not ask the flag.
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
