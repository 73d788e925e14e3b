/*
 * Draws characters, their skills and their souls from rule data. For a skill, updateItem sets the
 * texts and icons and hands over to updateSkillState, which stores the character, picks the state
 * and restarts the matching countdown. The countdown's callbacks then move the bars, measured
 * against the stored character's full durations. The soul views resolve a sprite and a rarity
 * once, when they are made.
 */
#include "game/items/character_views.h"

#include "core/format_text.h"
#include "engine/log.h"
#include "rules/items/inventory_controller.h"
#include "rules/texts/localization.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {
namespace {

Rarity rarityOf(const BaseCharacterInfo& info) { return static_cast<Rarity>(info.rarity); }

// The part of the whole that is left, kept within 0 and 1: 30 seconds of 120 give 0.25. A whole of
// zero gives 0 instead of a division by zero.
float share(double seconds, TimeSpan whole) {
    return whole > TimeSpan() ? static_cast<float>(std::clamp(seconds / whole.totalSeconds(), 0.0, 1.0)) : 0;
}

}  // namespace

std::string introduction(const BaseCharacterInfo& info) {
    return "<size=300%><sprite name=" + info.iconName + "></size>\n" + info.displayName.localized() + "\n";
}

void CharacterIconElement::setInfo(const BaseCharacterInfo& info) {
    setSpriteName(info.iconName);
    setCurrentState(rarityOf(info));
}

void CharacterStateIconElement::setInfo(const BaseCharacterInfo& info) {
    icon.content()->setInfo(info);
    // The shadow is filled only if it exists by now; one made later stays without sprite and
    // rarity until the next setInfo.
    if (!lockedDetails_) return;
    lockedDetails_->setSpriteName(info.iconName);
    lockedDetails_->rarity.setCurrentState(rarityOf(info));
}

void CharacterStateIconElement::enableLockedDetails(bool enabled) {
    // Made on the first request and kept from then on. Switching it off before that creates
    // nothing.
    if (enabled && !lockedDetails_) {
        lockedDetails_ = make<LockedDetails>();
        attach(*lockedDetails_, "lockedDetails");
    }
    if (lockedDetails_) lockedDetails_->setEnabled(enabled);
}

void CharacterStateButtonElement::setLeftClick(Procedure<> click) {
    // The face inside the slot is a button too, so both get the click. The first call takes a
    // copy, because the second moves it away.
    CharacterStateIconElement::setLeftClick(click);
    button.setLeftClick(std::move(click));
}

CharacterSkillTimerStateElement::CharacterSkillTimerStateElement() {
    skillButton_.setLeftClick([this] { onSkillButtonClicked(); });
    skillTimer_.setTimeChangeCallback([this](const float& left) { updateSkillFill(left); });
    cooldownTimer_.setTimeChangeCallback([this](const float& left) { updateCooldownFill(left); });
}

void CharacterSkillTimerStateElement::updateItem(const Ref<const CharacterItem>& item) {
    const std::string icon = item->skillSprite();
    skillIcon_.setSpriteName(icon);
    skillIconDisable_.setSpriteName(icon + "_disable");
    skillDuration_ = getTimeString(TimeSpan::fromSeconds(item->getSkillDuration()));
    skillEffect_ = item->info()->skillDescription.localized();
    updateSkillState(item);
}

void CharacterSkillTimerStateElement::updateSkillState(const Ref<const CharacterItem>& item) {
    // Without an item the previous character, state and countdown stay as they are.
    if (!item) return;
    // Stored before the bars are set, since they read its durations.
    charItem_ = item;
    setCurrentState(item->skillState);
    // Both are stopped whatever the new state is, so a skill that goes into cooldown doesn't leave
    // its old countdown running.
    skillTimer_.reset();
    cooldownTimer_.reset();
    if (item->skillState == SkillState::activated) {
        // The bar is set at once, so it is right before the countdown first reports.
        updateSkillFill(item->remainingSeconds());
        skillTimer_.start(item->remainingSeconds());
    } else if (item->skillState == SkillState::cooldown) {
        updateCooldownFill(item->remainingCooldownSeconds());
        cooldownTimer_.start(item->remainingCooldownSeconds());
    }
}

// One drains while the skill runs, the other fills up until it is ready.
void CharacterSkillTimerStateElement::updateSkillFill(double secondsLeft) {
    skillFill_.setFill(share(secondsLeft, charItem_->skillDuration));
}
void CharacterSkillTimerStateElement::updateCooldownFill(double secondsLeft) {
    // Turned round so that it grows: with 30 of 120 seconds left the bar stands at 0.75, and at 0
    // it is full.
    cooldownFill_.setFill(1 - share(secondsLeft, charItem_->cooldownDuration));
}

void CharacterSkillTimerStateElement::onSkillButtonClicked() {
    const auto invoked = InventoryController::instance()->invokeCharacterSkill(charItem_->itemID);
    // A refusal is only logged. After a success nothing is redrawn here; that waits for the next
    // updateSkillState.
    if (invoked.hasException()) engine::Log::error(invoked.exception().message());
}

std::string CharacterSkillTimerStateElement::getTimeString(TimeSpan time) {
    // Fractions of a second are cut off. 45 uses "Ss", 120 uses "Mm" with 2, and 90 uses "MmSs"
    // with 1 and 30. Zero counts as seconds because that test comes first, and an hour reads as 60
    // minutes.
    const auto seconds = static_cast<int>(time.totalSeconds());
    const auto filled = [](const char* format, const auto&... numbers) {
        return formatText(LocalizationInfoManager::instance()->getTimerFormatString(format), numbers...);
    };
    if (seconds < 60) return filled("Ss", seconds);
    if (seconds % 60 == 0) return filled("Mm", seconds / 60);
    return filled("MmSs", seconds / 60, seconds % 60);
}

DragonSoulItemElement::DragonSoulItemElement(SoulType type, const std::string& spriteName, Rarity rarity) {
    setCurrentState(type);
    dragonIcon_.setSpriteName(spriteName);
    rarity_.setCurrentState(rarity);
}
// The reward is a temporary one, made just to ask which rarity this type and index have.
DragonSoulItemElement::DragonSoulItemElement(SoulType type, int index)
    : DragonSoulItemElement(type, SpriteResolver::getDragonSoulSpriteName(type, index),
                            static_cast<Rarity>(DragonSoulReward(type, index, 1).rarity())) {}
DragonSoulItemElement::DragonSoulItemElement(const DragonSoulItem& item)
    : DragonSoulItemElement(item.soulType(), SpriteResolver::getSpriteName(item), item.rarity()) {}

SoulItemElement::SoulItemElement(const DragonItem& item, int displayCount) : SpriteElement(getBase(item)->iconName) {
    count_ = std::to_string(displayCount);
}
SoulItemElement::SoulItemElement(const std::string& spriteName, Rarity rarity, int displayCount)
    : SpriteElement(spriteName) {
    this->rarity.setCurrentState(rarity);
    // A count of 0 is written as "0", while a negative one leaves the text unset.
    if (displayCount >= 0) count_ = std::to_string(displayCount);
}

Ref<const DragonInfo> SoulItemElement::getBase(const DragonInfo& info) {
    // The same dragon index at Awaken0, so all awakened forms share one soul picture.
    return DragonInfoManager::instance()->get(info.dragonIndex, Awaken::Awaken0);
}

}  // namespace Kelmar::inline Hoardkeep
