#pragma once

#include "ui/ui_element.h"

namespace TorqStage::UI {

// Models of the controls that a player uses. A callback that is set again replaces the one before.

class SelectableElement : public UIElement {
public:
    bool interactable() const { return interactable_; }
    void setInteractable(bool interactable);
    void selectElement() { write(BinderProperty::selectElementProperty, true); }
    virtual void setSelectCallback(Procedure<> action) {
        onInput(BinderProperty::selectCallbackProperty, std::move(action));
    }
    virtual void setDeselectCallback(Procedure<> action) {
        onInput(BinderProperty::deselectCallbackProperty, std::move(action));
    }
    virtual void setCancelCallback(Procedure<> action) {
        onInput(BinderProperty::cancelCallbackProperty, std::move(action));
    }
    virtual void setHover(Procedure<bool> action) { onInput(BinderProperty::hoverCBProperty, std::move(action)); }

private:
    bool interactable_ = true;  // published with the first change
};

class ButtonElement : public SelectableElement {
public:
    virtual void setLeftClick(Procedure<> action) { onInput(BinderProperty::leftClickCBProperty, std::move(action)); }
    // `action` starts something and returns its future, such as that of a film. Until it is done the button waits.
    template <class F>
        requires requires(F action) { action()->isCompleted(); }
    void setLeftClick(F action) {
        setLeftClick(Procedure<>([action, running = std::make_shared<std::invoke_result_t<F&>>()]() mutable {
            if (!*running || (*running)->isCompleted()) *running = action();
        }));
    }
    virtual void setRightClick(Procedure<> action) { onInput(BinderProperty::rightClickCBProperty, std::move(action)); }
    virtual void setDoubleClick(Procedure<> action) {
        onInput(BinderProperty::doubleClickCBProperty, std::move(action));
    }
    virtual void setSubmitCallback(Procedure<> action) {
        onInput(BinderProperty::submitCallbackProperty, std::move(action));
    }
};

class ButtonUpDownElement : public ButtonElement {
public:
    virtual void setLeftMouseDown(Procedure<> action) {
        onInput(BinderProperty::leftMouseDownCBProperty, std::move(action));
    }
    virtual void setRightMouseDown(Procedure<> action) {
        onInput(BinderProperty::rightMouseDownCBProperty, std::move(action));
    }
    virtual void setLeftMouseUp(Procedure<> action) {
        onInput(BinderProperty::leftMouseUpCBProperty, std::move(action));
    }
    virtual void setRightMouseUp(Procedure<> action) {
        onInput(BinderProperty::rightMouseUpCBProperty, std::move(action));
    }
};

class ToggleElement : public SelectableElement {
public:
    ToggleElement();
    bool currentValue() const { return currentValue_; }
    void setCurrentValue(bool value);
    SmartEvent<bool> onToggle{this};  // the player changed it

protected:
    virtual void _onToggle(bool) {}

private:
    bool currentValue_ = false;
};

class SliderElement : public SelectableElement {
public:
    SliderElement();
    void setMinMax(float min, float max);
    void setSliderValue(float value);
    float currentValue() const { return currentValue_; }  // as the player left it
    SmartEvent<float> onSliderChanged{this};

private:
    float currentValue_ = 0;
};

class DropdownElement : public SelectableElement {
public:
    DropdownElement();
    void setOptions(std::vector<std::string> options) {
        write(BinderProperty::popupListOptionsProperty, std::move(options));
    }
    void setValue(int index);
    int currentValue() const { return currentValue_; }
    Procedure<int> onOptionChange;

private:
    int currentValue_ = 0;
};

class ValueInputElement : public ButtonElement {
public:
    ValueInputElement();
    explicit ValueInputElement(const std::string& defaultValue) : ValueInputElement() {
        ValueInputElement::setValue(defaultValue);
    }
    virtual void setValue(const std::string& value) { setCurrentValue(value); }
    const std::string& currentValue() const { return currentValue_; }
    void setCurrentValue(const std::string& value);
    SmartEvent<std::string> onValueChange{this};

private:
    std::string currentValue_;
};

class SwipeElement : public SelectableElement {
public:
    virtual void setSwipeCallback(Procedure<> action) {
        onInput(BinderProperty::dragClickCBProperty, std::move(action));
    }
};

// Acts on the press instead of the click.
class PointerDownElement : public SelectableElement {
public:
    virtual void setPointerDownCallback(Procedure<> action) {
        onInput(BinderProperty::leftClickCBProperty, std::move(action));
    }
};

class ScrollRectElement : public UIElement {
public:
    void setVerticalPosition(float position) { write(BinderProperty::yPositionProperty, position); }  // 1 is the top
    void scrollToTop() { setVerticalPosition(1); }
    void scrollToBottom() { setVerticalPosition(0); }
    void setScrollHorizontalEnabled(bool enabled) { write(BinderProperty::scrollHorizontalProperty, enabled); }
    void setScrollVerticalEnabled(bool enabled) { write(BinderProperty::scrollVerticalProperty, enabled); }
};

}  // namespace TorqStage::UI
