#pragma once

#include "game/shell/decorations.h"
#include "rules/items/reward.h"
#include "ui/element_collections.h"
#include "ui/state_control.h"
#include "ui/timer.h"

// Dragons, managers and souls as all screens show them. Each view says which piece of `Common` draws it.
namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

struct CharacterInfoResolver {
    static Ref<const BaseCharacterInfo> getCharacterInfo(const CharacterReward& reward) {
        return characterInfo(reward.characterType, reward.id);
    }
};

// Picture and name, to stand above a question.
std::string introduction(const BaseCharacterInfo& info);

// A face on the colour of its rarity, as a button: `character_icon`.
class CharacterIconElement : public StateButtonElement<Rarity> {
public:
    CharacterIconElement() = default;
    explicit CharacterIconElement(const std::string& spriteName) { setSpriteName(spriteName); }
    explicit CharacterIconElement(const BaseCharacterInfo& info) { setInfo(info); }
    void setSpriteName(const std::string& name) { icon.setSpriteName(name); }
    void setInfo(const BaseCharacterInfo& info);

    Part<SpriteElement> icon{*this, ""};
};

// The same in a place that may be empty: `character_slot`.
class CharacterStateIconElement : public StateControl<ActiveInactiveState> {
public:
    void setInfo(const BaseCharacterInfo& info);
    virtual void setLeftClick(Procedure<> click) { icon.content()->setLeftClick(std::move(click)); }
    // Whether whoever isn't there shows as a shadow, as in collections. To be said before `setInfo`.
    void enableLockedDetails(bool enabled);
    bool interactable() const { return icon.content()->interactable(); }
    void setInteractable(bool interactable) { icon.content()->setInteractable(interactable); }

    Part<SubUIElement<CharacterIconElement>> icon{*this, "", make<CharacterIconElement>()};

private:
    struct LockedDetails final : SpriteElement {
        Part<StateControl<Rarity>> rarity{*this, ""};
    };
    Ref<LockedDetails> lockedDetails_;  // few need them
};

// The same in a slot that is a button as a whole.
class CharacterStateButtonElement : public CharacterStateIconElement {
public:
    void setLeftClick(Procedure<> click) override;

    Part<ButtonElement> button{*this, ""};
};

// A character's skill, which a tap starts, and the time until it ends or is ready again: `skill`. Whoever shows it
// tells it of the character's changes.
class CharacterSkillTimerStateElement : public StateControl<SkillState> {
public:
    CharacterSkillTimerStateElement();
    void updateItem(const Ref<const CharacterItem>& item);
    void updateSkillState(const Ref<const CharacterItem>& item);
    void onSkillButtonClicked();
    static std::string getTimeString(TimeSpan time);  // in minutes and seconds

private:
    void updateSkillFill(double secondsLeft);
    void updateCooldownFill(double secondsLeft);

    Property<std::string> skillDuration_{*this, "skillDuration"}, skillEffect_{*this, "skillEffect"};
    Part<SpriteElement> skillIcon_{*this, "skillIcon"}, skillIconDisable_{*this, "skillIconDisable"},
        skillFill_{*this, "skillFill"}, cooldownFill_{*this, "cooldownFill"};
    Part<ButtonElement> skillButton_{skillIcon_, ""};
    Part<CountdownTimer> skillTimer_{*this, "skillTimer"}, cooldownTimer_{*this, "cooldownTimer"};
    Part<AutoPlayTweenElement> tween_{*this, "", "skillBg", true};
    Ref<const CharacterItem> charItem_;
};

// Souls of one dragon, or of all of a rarity: `soul`.
class DragonSoulItemElement : public StateControl<SoulType> {
public:
    DragonSoulItemElement(SoulType type, int index);  // a dragon's `dragonIndex`, or the rarity of general souls
    explicit DragonSoulItemElement(const DragonSoulItem& item);
    explicit DragonSoulItemElement(const DragonSoulReward& reward)
        : DragonSoulItemElement(reward.soulType, reward.index) {}
    explicit DragonSoulItemElement(const DragonSoulCost& cost)
        : DragonSoulItemElement(SoulType::Specific, cost.dragonIndex) {}

private:
    DragonSoulItemElement(SoulType type, const std::string& spriteName, Rarity rarity);

    Part<SpriteElement> dragonIcon_{*this, "dragonIcon"};
    Part<StateControl<Rarity>> rarity_{*this, "rarity"};
};

// A dragon's soul with a count. A dragon of any tier has the soul of its first one.
class SoulItemElement : public SpriteElement {
public:
    SoulItemElement() = default;
    explicit SoulItemElement(const std::string& spriteName) : SpriteElement(spriteName) {}
    explicit SoulItemElement(const DragonInfo& info) : SpriteElement(getBase(info)->iconName) {}
    SoulItemElement(const DragonItem& item, int displayCount);
    SoulItemElement(const std::string& spriteName, Rarity rarity, int displayCount);  // a count below 0 isn't shown
    static Ref<const DragonInfo> getBase(const DragonInfo& info);
    static Ref<const DragonInfo> getBase(const DragonItem& item) { return getBase(*item.dragonInfo()); }

    Part<StateControl<Rarity>> rarity{*this, ""};

private:
    Property<std::string> count_{*this, "count"};
};

}  // namespace Kelmar::inline Hoardkeep
