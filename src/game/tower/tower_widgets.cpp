/*
 * Keeps the tower's small widgets in step with the game: skill buttons follow a character's skill
 * through a countdown, level buttons switch text and badge, accessories follow the player's
 * choice, and pressed things bounce along a short curve.
 */
#include "game/tower/tower_widgets.h"

#include "engine/curve.h"
#include "observable/monitors.h"

namespace Kelmar::inline Hoardkeep {

void SkillButtonElement::show(const Ref<const CharacterItem>& item) {
    const std::string icon = item->skillSprite();
    skillIcon_.setSpriteName(icon);
    cooldownSkillIcon_.setSpriteName(icon + "_disable");
    // Also resets mask and timer, so it must come before countDown, whose timer it would stop.
    setUsable(item->skillState == SkillState::ready);
    if (item->skillState == SkillState::activated)
        countDown(item->remainingSeconds(), item->getSkillDuration(), true);
    else if (item->skillState == SkillState::cooldown)
        countDown(item->remainingCooldownSeconds(), item->getCooldownDuration(), false);
}

void SkillButtonElement::setUsable(bool usable) {
    setActive(usable);
    glow_.setEnabled(usable);
    spriteMask_.setScaleY(1);
    timer_.reset();
}

// The picture drains while the skill runs, and fills again while it cools down.
void SkillButtonElement::countDown(double seconds, float duration, bool running) {
    timer_.setTimeChangeCallback([this, duration, running](const float& left) {
        // With 3 of 12 seconds left this is 0.25: the mask stands at 0.25 while the skill runs, at
        // 0.75 while it cools down.
        const float part = std::clamp(left / duration, 0.0f, 1.0f);
        spriteMask_.setScaleY(running ? part : 1 - part);
    });
    timer_.start(seconds);
}

void LevelUpButtonElement::setCurrentLevel(int level, bool maxed) {
    write("level", maxed ? LocalizationInfoManager::instance()->getString("FloorUI_Max_Level") : std::to_string(level));
}

void LevelUpButtonElement::setNotifier(bool enabled) {
    // The animator is touched only when the value changes, so callers may repeat themselves.
    if (std::exchange(notified_, enabled) != enabled) notifier_.setParameter("enable", enabled);
}

AccessoryElement::AccessoryElement(AccessoriesType type) {
    const auto& accessories = AccessoriesController::instance();
    const auto wear = [this, type, accessories = accessories.get()] {
        setSpriteName(accessories->getActiveAccessories(type)->info()->spineDecorationPath);
    };
    chosen_ = Observable::monitor(*accessories->activeAccessoriesMap, type, wear);
    // Sets the first picture; the monitor takes care of later choices.
    wear();
}

void PressBounce::onFrame(float delta) {
    static const engine::Curve curve({{0, 1}, {0.06f, 0.92f}, {0.14f, 1.04f}, {0.2f, 1}});
    // The time starts at 1, past the curve's 0.2 seconds, so nothing moves until a press sets it
    // to 0.
    if (time_ > curve.length()) return;
    time_ += delta;
    object().setLocalScale(Vector3{1, 1, 1} * curve.at(time_));
}

}  // namespace Kelmar::inline Hoardkeep
