#pragma once

#include "engine/input.h"
#include "game/shell/decorations.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/inventory_item.h"
#include "rules/texts/localization.h"
#include "ui/state_control.h"
#include "ui/timer.h"
#include "ui/world_binders.h"

// Buttons and bars that several parts of the tower have.
namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// The skill of a dragon or manager: ready, running down, or filling up again.
class SkillButtonElement : public ActiveButton {
public:
    // Shows what the character's skill does right now, from here on by itself.
    void show(const Ref<const CharacterItem>& item);
    void setUsable(bool usable);

private:
    void countDown(double seconds, float duration, bool running);

    Part<WorldSpaceScaleElement> spriteMask_{*this, "spriteMask"};
    Part<SpriteElement> skillIcon_{*this, "skillSprite"};
    Part<SpriteElement> cooldownSkillIcon_{*this, "cooldownSkillSprite"};
    Part<AutoPlayTweenElement> glow_{*this, "skillGlow", "skillBg", true};
    Part<LocalizedCountdown> timer_{*this, ""};
};

// Level and level-up button, with a badge while the next level can be paid.
class LevelUpButtonElement : public ButtonElement {
public:
    void setCurrentLevel(int level, bool maxed);
    void setNotifier(bool enabled);

private:
    Part<AnimatorElement> notifier_{*this, ""};
    bool notified_ = false;
};

// What a chest, a cage, a carrier or a manager wears: the accessory of its kind that the player has chosen.
class AccessoryElement : public SpriteElement {
public:
    explicit AccessoryElement(AccessoriesType type);

private:
    Ref<Registration> chosen_;
};

// Gives way when it is pressed, and springs back.
class PressBounce final : public engine::Component, public engine::PressHandler {
    void onDown(engine::PointerEvent&) override { time_ = 0; }
    void onFrame(float delta) override;

    float time_ = 1;  // since the press
    BOOST_DESCRIBE_CLASS(PressBounce, (engine::Component), (), (), ())
};

// How far a cage or a carrier has loaded.
class LoadMoneyBarElement : public UIElement {
public:
    LoadMoneyBarElement() {
        setBarFill(0);
        setEnabled(false);
    }
    void setBarFill(float part) { bar_.setFillHorizontal(part); }

private:
    Part<WorldSpaceFillableSpriteElement> bar_{*this, "bar"};
};

// Coins that hop from one chest or bag to another for as long as somebody loads.
class HoppingCoinsElement : public AnimatorElement {
public:
    void setCurrency(const std::string& sprite) { write(BinderProperty::spriteNameProperty, sprite); }
    void setHopping(bool hopping) { setParameter("enable", hopping); }
};

}  // namespace Kelmar::inline Hoardkeep
