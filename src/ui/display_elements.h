#pragma once

#include "core/pair.h"
#include "engine/sprite.h"
#include "ui/ui_element.h"

namespace TorqStage::UI {

// Models of what a screen only shows. Each setter writes one property.

class TextElement : public UIElement {
public:
    void setText(const std::string& text) { write(BinderProperty::textProperty, text); }
    // With placeholders, each the name of a property in braces.
    void setTemplate(const std::string& text) { write(BinderProperty::templateProperty, text); }
};

class LabelElement : public UIElement {
public:
    explicit LabelElement(std::string labelPropertyName = BinderProperty::textProperty)
        : labelProperty_(std::move(labelPropertyName)) {}
    LabelElement(std::string labelPropertyName, const Value& labelValue) : LabelElement(std::move(labelPropertyName)) {
        setLabel(labelValue);
    }
    void setLabel(const Value& value) { write(labelProperty_, value); }
    void setLabel(const Value& value, const std::string& styleId) {
        write(labelProperty_, "<" + styleId + " " + value.toString() + ">");
    }
    void setTemplate(const std::string& text) { write(BinderProperty::templateProperty, text); }

private:
    std::string labelProperty_;
};

class MultiFieldLabelElement : public WidgetElement {
public:
    void setLabel(const std::string& propertyName, const Value& value) { write(propertyName, value); }
    std::string getText(const std::string& propertyName) const { return map()->getOrElse(propertyName, {}).toString(); }
};

class SpriteElement : public UIElement {
public:
    SpriteElement() = default;
    explicit SpriteElement(const std::string& spriteName) { setSpriteName(spriteName); }
    void setSpriteName(const std::string& name) { write(BinderProperty::spriteNameProperty, name); }
    void setSprite(const Ref<engine::Sprite>& sprite) { write(BinderProperty::spriteProperty, sprite); }
    void setFill(float fillAmount) { write(BinderProperty::fillPercentProperty, fillAmount); }
    void setColor(Colour colour) { write(BinderProperty::colorProperty, colour); }
};

class TextureElement : public UIElement {
public:
    TextureElement() = default;
    explicit TextureElement(const std::string& texturePath) { setTexture(texturePath); }
    void setTexture(const std::string& texturePath) { write(BinderProperty::texture2dProperty, texturePath); }
    void setColor(Colour colour) { write(BinderProperty::colorProperty, colour); }
};

class MaterialElement : public TextureElement {
public:
    using Parameters = OrderedMap<std::string, Value>;
    void setParameter(const std::string& name, const Value& value) {
        parameters_.set(name, value);
        write(BinderProperty::materialParameterProperty, parameters_);
    }
    void setTilingScale(const std::string& propertyName, Vector2 scale) {
        write(BinderProperty::textureTilingProperty, Pair<std::string, Vector2>{propertyName, scale});
    }
    void setTilingOffset(const std::string& propertyName, Vector2 offset) {
        write(BinderProperty::textureOffsetProperty, Pair<std::string, Vector2>{propertyName, offset});
    }

private:
    Parameters parameters_;
};

class CanvasGroupElement : public UIElement {
public:
    bool interactable() const { return interactable_; }
    void setInteractable(bool interactable) {
        interactable_ = interactable;
        write(BinderProperty::interactableProperty, interactable);
    }
    void setAlpha(float alpha) { write(BinderProperty::alphaProperty, alpha); }

private:
    bool interactable_ = true;
};

class CurveElement : public UIElement {
public:
    void setOutputName(const std::string& output) { write(BinderProperty::curveOutputNameProperty, output); }
    void setCurveValue(float input) { write(BinderProperty::curveInputProperty, input); }
};

class TweenElement : public UIElement {
public:
    void startTween(const std::string& tweenID) { write(BinderProperty::playTweenProperty, tweenID); }
    void resetTween(const std::string& tweenID) { write(BinderProperty::playTweenResetProperty, tweenID); }
    void setTweenFinishCallback(Procedure<std::string> action) {
        onInput(BinderProperty::tweenFinishCBProperty, std::move(action));
    }
};

class AnimatorElement : public UIElement {
public:
    void setAnimatorState(const std::string& state) { write(BinderProperty::animatorStateProperty, state); }
    void setTrigger(const std::string& triggerName) { write(BinderProperty::animatorTriggerProperty, triggerName); }
    void setParameter(const std::string& name, const Value& value) {
        write(BinderProperty::animatorParameterProperty, Pair<std::string, Value>{name, value});
    }
    void setSpeed(float speed) { write(BinderProperty::animatorSpeedProperty, speed); }
    void setFinishCallback(Procedure<> action) {
        onInput(BinderProperty::animationEndCallbackProperty, std::move(action));
    }
};

class TypeWriterElement : public UIElement {
public:
    void setText(const std::string& text) { write(BinderProperty::textProperty, text); }
    std::string getText() const { return read<std::string>(BinderProperty::textProperty); }
    void setInstantText(const std::string& text) { write(BinderProperty::typewriterInstantProperty, text); }
    void setSpeed(int charsPerSecond) { write(BinderProperty::typewriterSpeedProperty, charsPerSecond); }
    void setDuration(float duration) { write(BinderProperty::typewriterDurationProperty, duration); }
};

}  // namespace TorqStage::UI
