/*
 * Lets a model drive sprites, scales and clickable objects of the scene through named properties.
 * Elements write a value under a key, and the binder that watches this key applies it. Binders
 * find their control or note its original state in onCreated, and their watches rely on that, so
 * creation has to come before the start. Flags set in the template decide which properties are
 * watched.
 */
#pragma once

#include "engine/input.h"
#include "ui/display_elements.h"
#include "ui/graphic_binders.h"
#include "ui/list_binders.h"
#include "ui/stateful_binder.h"

// The tower itself is drawn by sprites of the scene. These binders and elements carry properties into it.
namespace TorqStage::UI {

namespace ExtendedBinderProperty = Kelmar::Hoardkeep::ExtendedBinderProperty;

class SpriteBinder : public WidgetBinder, public SpriteLookup {
protected:
    // An override must call this before it touches mySprite_, as FillableSpriteBinder does to read
    // the size.
    void onCreated() override { findControl(mySprite_); }
    void monitorProperties() override;

    engine::Link<engine::SpriteRenderer> mySprite_;

private:
    // Covers name, sprite, colour and size together; the flags of derived classes work
    // independently of it.
    bool canChangeSprite_ = true;
    BOOST_DESCRIBE_CLASS(SpriteBinder, (WidgetBinder), (), (mySprite_), (canChangeSprite_))
};

// Shows the sprite listed for the current state, and switches the renderer off for a state that
// isn't listed.
class StatefulSpriteBinder final : public WidgetStatefulBase<Ref<engine::Sprite>> {
    void onCreated() override { WidgetStatefulBase::onCreated(), findControl(mySprite_); }
    StateDict generateStateDict() override { return dictOf(sprites_, &SpriteState::sprite); }
    void doChangeState(const std::string& state) override;

    engine::Link<engine::SpriteRenderer> mySprite_;
    std::vector<SpriteState> sprites_;
    BOOST_DESCRIBE_CLASS(StatefulSpriteBinder, (WidgetBinder), (), (), (mySprite_, sprites_))
};

// Fills a part of the size that the sprite was given, at once or, where somebody sees it, within `glide` seconds.
class FillableSpriteBinder final : public SpriteBinder {
    void onCreated() override;
    void onStarted() override;
    void monitorProperties() override;
    void onFrame(float delta) override;
    void fill(Vector2 part);

    bool canChangeFillHorizontal_ = false, canChangeFillVertical_ = false;
    // left_ is the time that remains of glide_. Each fill sets it back to the full time, so a
    // value that arrives during a glide starts from the size reached so far.
    float glide_ = 0, left_ = 0;
    // defaultSize_ is what part 1 means. Both start as the size at creation, so onStarted leaves
    // the sprite as it is when no fill value came.
    Vector2 defaultSize_, target_;
    BOOST_DESCRIBE_CLASS(FillableSpriteBinder, (SpriteBinder), (), (),
                         (canChangeFillHorizontal_, canChangeFillVertical_, glide_))
};

class FlippableSpriteBinder final : public SpriteBinder {
    void monitorProperties() override;

    bool canFlipX_ = false, canFlipY_ = false;
    BOOST_DESCRIBE_CLASS(FlippableSpriteBinder, (SpriteBinder), (), (), (canFlipX_, canFlipY_))
};

class WorldSpaceScaleBinder final : public WidgetBinder {
    // Must be read before a factor is applied; otherwise it would hold a scaled value and later
    // factors would multiply with it.
    void onCreated() override { defaultScale_ = object().localScale(); }
    void monitorProperties() override;

    bool canChangeScaleHorizontal_ = false, canChangeScaleVertical_ = false;
    Vector3 defaultScale_;
    BOOST_DESCRIBE_CLASS(WorldSpaceScaleBinder, (WidgetBinder), (), (),
                         (canChangeScaleHorizontal_, canChangeScaleVertical_))
};

// Something of the scene that the player may click.
class WorldSpaceButtonBinder : public WidgetBinder, public engine::PressHandler {
protected:
    void onCreated() override { findControl(myCollider_); }
    void monitorProperties() override;
    void onClick(engine::PointerEvent& event) override;
    // Called from the watch on the interactable property; an override should call the base, which
    // switches the collider.
    virtual void changeInteractable(bool interactable);

private:
    // Without a collider, clicks are ignored and the interactable property isn't watched.
    engine::Link<engine::BoxCollider> myCollider_;
    bool canChangeInteractable_ = false, useDoubleClick_ = false;
    std::string onSubmitSoundEvent_;
    BOOST_DESCRIBE_CLASS(WorldSpaceButtonBinder, (WidgetBinder), (), (),
                         (myCollider_, canChangeInteractable_, useDoubleClick_, onSubmitSoundEvent_))
};

// Also shows one object while clicks are allowed and another while they aren't; either may be left
// out. Both stay as the template has them until the first interactable value arrives, which takes
// canChangeInteractable_.
class WorldSpaceButtonInteractableBinder final : public WorldSpaceButtonBinder {
    void changeInteractable(bool interactable) override;

    engine::Link<engine::SceneObject> enableState_, disableState_;
    BOOST_DESCRIBE_CLASS(WorldSpaceButtonInteractableBinder, (WorldSpaceButtonBinder), (), (),
                         (enableState_, disableState_))
};

// Rows at equal steps.
class WorldSpaceListBinder final : public WidgetListBinder {
    void initializeSeq() override;
    void handleAdded(int index, const Ref<PropertySource>& row) override;
    void handleRemove(int index, const Ref<PropertySource>& old) override;
    // Places all rows and not just the changed one, since adding or removing a row shifts the
    // index of those behind it.
    void arrange();

    // The step from one row to the next on each axis. A negative value runs the other way, and
    // with all three at 0 the rows lie on top of each other.
    float spacingX_ = 0, spacingY_ = 0, spacingZ_ = 0;
    BOOST_DESCRIBE_CLASS(WorldSpaceListBinder, (WidgetListBinder), (), (), (spacingX_, spacingY_, spacingZ_))
};

// The writing side of FillableSpriteBinder: 1 is the full size and 0.5 half of it. Neither side
// clamps the part.
class WorldSpaceFillableSpriteElement : public UIElement {
public:
    void setFillHorizontal(float part) { write(ExtendedBinderProperty::spriteFillHorizontal, part); }
    void setFillVertical(float part) { write(ExtendedBinderProperty::spriteFillVertical, part); }
};

// The values are states and not toggles: setting true twice leaves the sprite flipped.
class WorldSpaceFlippableSpriteElement : public SpriteElement {
public:
    void setFlipX(bool flip) { write(ExtendedBinderProperty::spriteFlipX, flip); }
    void setFlipY(bool flip) { write(ExtendedBinderProperty::spriteFlipY, flip); }
};

// Factors refer to the scale at creation, so 1 brings that scale back.
class WorldSpaceScaleElement : public SpriteElement {
public:
    void setScaleX(float factor) { write(ExtendedBinderProperty::scaleHorizontal, factor); }
    void setScaleY(float factor) { write(ExtendedBinderProperty::scaleVertical, factor); }
};

}  // namespace TorqStage::UI
