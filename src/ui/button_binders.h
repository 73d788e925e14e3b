#pragma once

#include "engine/widgets.h"
#include "ui/widget_binder.h"

namespace TorqStage::UI {

// Focus and hover of a control that can be selected.
class WidgetSelectableBinder : public WidgetBinder, public engine::HoverHandler, public engine::SelectHandler {
protected:
    void onCreated() override { findControl(mySelectable_); }
    void monitorProperties() override;
    void onSelect() override { callBack(BinderProperty::selectCallbackProperty); }
    void onDeselect() override { callBack(BinderProperty::deselectCallbackProperty); }
    void onCancel() override { callBack(BinderProperty::cancelCallbackProperty); }
    void onEnter(engine::PointerEvent&) override;
    void onExit(engine::PointerEvent&) override { callBack(BinderProperty::hoverCBProperty, {false}); }
    bool usable() const { return mySelectable_ && mySelectable_->usable(); }

    engine::Link<engine::Selectable> mySelectable_;
    bool canSelectElement_ = true;
    bool canChangeInteractable_ = false;
    bool selectOnHover_ = false;

private:
    void withSelectable(const std::function<void(engine::Selectable&)>& act);

    BOOST_DESCRIBE_CLASS(WidgetSelectableBinder, (WidgetBinder), (),
                         (mySelectable_, canSelectElement_, canChangeInteractable_, selectOnHover_), ())
};

// Clicks, double clicks, submits and their sound. On phones a long press shows the hover state instead of a click.
class WidgetButtonBinder : public WidgetSelectableBinder, public engine::PressHandler {
protected:
    void onCreated() override;
    void onFrame(float delta) override;
    void onDown(engine::PointerEvent& event) override;
    void onUp(engine::PointerEvent& event) override;
    void onClick(engine::PointerEvent& event) override { click(event); }
    void onSubmit() override { submit(); }

    void click(const engine::PointerEvent& event);
    void submit();

private:
    static constexpr double never = 1e300;

    bool selectOnLeftClick_ = false;
    bool useDoubleClick_ = false;
    std::string onSubmitSoundEvent_;
    double pressedAt_ = never;  // on phones
    bool hovering_ = false;

    BOOST_DESCRIBE_CLASS(WidgetButtonBinder, (WidgetSelectableBinder), (), (),
                         (selectOnLeftClick_, useDoubleClick_, onSubmitSoundEvent_))
};

// Clicks at the press and again and again while it is held. However fast it repeats, an ordinary click stays one.
class WidgetButtonHoldBinder final : public WidgetButtonBinder {
    void onFrame(float delta) override;
    void onDown(engine::PointerEvent& event) override;
    void onUp(engine::PointerEvent&) override { held_ = {}; }
    void onClick(engine::PointerEvent&) override {}
    void onSubmit() override;
    void onDeselect() override;
    void onDisabled() override;

    float repeatDelay_ = 0.3f;
    Ref<engine::PointerEvent> held_;
    bool submitHeld_ = false;
    double lastActionTime_ = 0;
    bool repeating_ = false;

    BOOST_DESCRIBE_CLASS(WidgetButtonHoldBinder, (WidgetButtonBinder), (), (), (repeatDelay_))
};

// A press that lasts calls the long-press callback instead of a click.
class WidgetButtonLongPressBinder final : public WidgetButtonBinder {
    void onFrame(float delta) override;
    void onDown(engine::PointerEvent& event) override;
    void onUp(engine::PointerEvent& event) override;
    void onClick(engine::PointerEvent& event) override;
    void onDisabled() override { pressing_ = false; }

    float longPressTime_ = 1;
    bool pressing_ = false, fired_ = false;
    int pressedButton_ = 0;
    double pointerDownTime_ = 0;

    BOOST_DESCRIBE_CLASS(WidgetButtonLongPressBinder, (WidgetButtonBinder), (), (), (longPressTime_))
};

// Presses and releases beside the clicks.
class WidgetButtonUpDownBinder final : public WidgetButtonBinder {
    void onDown(engine::PointerEvent& event) override;
    void onUp(engine::PointerEvent& event) override;
    BOOST_DESCRIBE_CLASS(WidgetButtonUpDownBinder, (WidgetButtonBinder), (), (), ())
};

// Clicks at the press.
class WidgetPointerDownBinder final : public WidgetButtonBinder {
    void onDown(engine::PointerEvent& event) override { click(event); }
    void onClick(engine::PointerEvent&) override {}
    BOOST_DESCRIBE_CLASS(WidgetPointerDownBinder, (WidgetButtonBinder), (), (), ())
};

}  // namespace TorqStage::UI
