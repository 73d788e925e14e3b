#pragma once

#include "engine/widgets.h"
#include "ui/button_binders.h"

namespace TorqStage::UI {

// The base of controls that hold a value.
class WidgetValueBinder : public WidgetSelectableBinder {
protected:
    // Tells the model how the control starts and of every change, also of those that the model made.
    template <class Control, class T>
    void tellValue(const engine::Link<Control>& control, const char* key, T (Control::*value)() const) {
        if (!control) return;
        const auto tell = [this, key](T now) { callBack(key, {now}); };
        changes_ = control->changed.register_(tell);
        tell((control.get()->*value)());
    }
    void unmonitorAllProperties() override {
        changes_ = {};
        WidgetSelectableBinder::unmonitorAllProperties();
    }

private:
    Ref<Registration> changes_;
    BOOST_DESCRIBE_CLASS(WidgetValueBinder, (WidgetSelectableBinder), (), (), ())
};

class WidgetToggleBinder final : public WidgetValueBinder {
    void onStarted() override;
    void monitorProperties() override;

    engine::Link<engine::Toggle> myToggle_;
    bool canChangeValue_ = false;
    BOOST_DESCRIBE_CLASS(WidgetToggleBinder, (WidgetValueBinder), (), (), (myToggle_, canChangeValue_))
};

class WidgetSliderBinder final : public WidgetValueBinder {
    void onStarted() override;
    void monitorProperties() override;

    engine::Link<engine::Slider> mySlider_;
    bool canChangeMinMax_ = false, canChangeCurrent_ = false;
    BOOST_DESCRIBE_CLASS(WidgetSliderBinder, (WidgetValueBinder), (), (),
                         (mySlider_, canChangeMinMax_, canChangeCurrent_))
};

class WidgetDropdownBinder final : public WidgetValueBinder {
    void onStarted() override;
    void monitorProperties() override;

    engine::Link<engine::Dropdown> myDropdown_;
    bool canChangeOptions_ = false, canSelectOption_ = false;
    BOOST_DESCRIBE_CLASS(WidgetDropdownBinder, (WidgetValueBinder), (), (),
                         (myDropdown_, canChangeOptions_, canSelectOption_))
};

// A text that the player types.
class WidgetMobileRichInputFieldBinder : public WidgetButtonBinder {
protected:
    void onCreated() override;
    void onStarted() override;
    void monitorProperties() override;

    engine::Link<engine::InputField> myInputField_;

private:
    Ref<Registration> typing_;
    BOOST_DESCRIBE_CLASS(WidgetMobileRichInputFieldBinder, (WidgetButtonBinder), (), (myInputField_), ())
};

// An entry line: it submits or cancels what was typed, and is empty again.
class WidgetInputFieldBinder final : public WidgetMobileRichInputFieldBinder {
    void onStarted() override;
    void onEndEdit();

    Ref<Registration> ended_;
    BOOST_DESCRIBE_CLASS(WidgetInputFieldBinder, (WidgetMobileRichInputFieldBinder), (), (), ())
};

class WidgetScrollRectBinder final : public WidgetBinder {
    void onCreated() override { findControl(myScrollRect_); }
    void monitorProperties() override;

    engine::Link<engine::ScrollView> myScrollRect_;
    bool canChangeVerticalPosition_ = false, canChangeHorizontalScroll_ = false, canChangeVerticalScroll_ = false;
    BOOST_DESCRIBE_CLASS(WidgetScrollRectBinder, (WidgetBinder), (), (),
                         (myScrollRect_, canChangeVerticalPosition_, canChangeHorizontalScroll_,
                          canChangeVerticalScroll_))
};

// Asks for more rows when the player comes within one view of the list's end, and tells how many fill a view.
class WidgetScrollCallbackBinder final : public WidgetBinder {
    void onCreated() override;
    void monitorProperties() override;
    void onFrame(float delta) override;
    int calculateItemsPerPage() const;
    void trackScrollValueChange(Vector2 position);

    engine::Link<engine::ScrollView> myScrollRect_;
    engine::Link<engine::Grid> myGridLayout_;
    Vector2 viewportRect_;
    Ref<Registration> scrolling_;
    BOOST_DESCRIBE_CLASS(WidgetScrollCallbackBinder, (WidgetBinder), (), (), (myScrollRect_, myGridLayout_))
};

// Moves a grid to one of its children.
class WidgetGridScrollBinder final : public WidgetBinder {
    void onCreated() override { findControl(myGrid_); }
    void monitorProperties() override;

    engine::Link<engine::Grid> myGrid_;
    bool scrollX_ = false, scrollY_ = false;
    BOOST_DESCRIBE_CLASS(WidgetGridScrollBinder, (WidgetBinder), (), (), (myGrid_, scrollX_, scrollY_))
};

// Calls back when a drag went far enough to the right or upwards.
class WidgetSwipeBinder final : public WidgetSelectableBinder, public engine::DragHandler {
    void onDragBegin(engine::PointerEvent& event) override { beginPos_ = event.position; }
    void onDragEnd(engine::PointerEvent& event) override;

    bool canDragVertical_ = true, canDragHorizontal_ = true;
    Vector2 swipeThreshold_;  // in pixels
    Vector2 beginPos_;
    BOOST_DESCRIBE_CLASS(WidgetSwipeBinder, (WidgetSelectableBinder), (), (),
                         (canDragVertical_, canDragHorizontal_, swipeThreshold_))
};

}  // namespace TorqStage::UI
