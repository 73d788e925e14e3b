#include "ui/button_binders.h"

#include "core/parse.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/time.h"

namespace TorqStage::UI {
namespace {

constexpr double longPress = 1;
constexpr float ordinaryClick = 0.3f;

const char* oneOf(const engine::PointerEvent& event, const char* left, const char* right) {
    return event.button == 0 ? left : event.button == 1 ? right : "";
}

}  // namespace

void WidgetSelectableBinder::withSelectable(const std::function<void(engine::Selectable&)>& act) {
    if (mySelectable_)
        act(*mySelectable_);
    else
        engine::Log::error("Selectable is Null at SceneObject: " + object().name(), &object());
}

void WidgetSelectableBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (!mySelectable_) return;
    if (canSelectElement_)
        monitorProperty(BinderProperty::selectElementProperty, [this](const Value&) {
            withSelectable([](engine::Selectable& control) { control.select(); });
        });
    if (canChangeInteractable_)
        watch<bool>(BinderProperty::interactableProperty, [this](bool on) {
            withSelectable([on](engine::Selectable& control) { control.setInteractable(on); });
        });
}

void WidgetSelectableBinder::onEnter(engine::PointerEvent&) {
    if (selectOnHover_ && usable()) mySelectable_->select();
    callBack(BinderProperty::hoverCBProperty, {true});
}

void WidgetButtonBinder::onCreated() {
    WidgetSelectableBinder::onCreated();
    onSubmitSoundEvent_ = std::string(trimmed(onSubmitSoundEvent_));
}

void WidgetButtonBinder::click(const engine::PointerEvent& event) {
    if (!usable()) return;
    if (event.button == 1) return callBack(BinderProperty::rightClickCBProperty);
    if (event.button != 0) return;
    const char* key = useDoubleClick_ && event.clicks == 2 ? BinderProperty::doubleClickCBProperty
                                                           : BinderProperty::leftClickCBProperty;
    if (selectOnLeftClick_) mySelectable_->select();
    WidgetAudioManager::playOneShot(onSubmitSoundEvent_);
    callBack(key);
}

void WidgetButtonBinder::submit() {
    const Ref<Object> self = shared_from_this();  // the callback may destroy it
    callBack(BinderProperty::submitCallbackProperty);
    WidgetAudioManager::playOneShot(onSubmitSoundEvent_);
}

void WidgetButtonBinder::onDown(engine::PointerEvent&) {
    if (engine::Device::current().mobile) pressedAt_ = engine::Time::now();
}

void WidgetButtonBinder::onUp(engine::PointerEvent& event) {
    if (!engine::Device::current().mobile) return;
    if (std::exchange(hovering_, false) || engine::Time::now() - pressedAt_ > longPress) event.clickable = false;
    pressedAt_ = never;
    callBack(BinderProperty::hoverCBProperty, {false});
}

void WidgetButtonBinder::onFrame(float) {
    if (hovering_ || engine::Time::now() - pressedAt_ <= longPress) return;
    hovering_ = true;
    callBack(BinderProperty::hoverCBProperty, {true});
}

void WidgetButtonHoldBinder::onDown(engine::PointerEvent& event) {
    held_ = refTo(&event);
    repeating_ = false;
    lastActionTime_ = engine::Time::now();
    click(event);
}

void WidgetButtonHoldBinder::onSubmit() {
    submitHeld_ = true;
    repeating_ = false;
    lastActionTime_ = engine::Time::now();
    submit();
}

void WidgetButtonHoldBinder::onDeselect() {
    held_ = {};
    submitHeld_ = false;
    WidgetButtonBinder::onDeselect();
}

void WidgetButtonHoldBinder::onDisabled() {
    held_ = {};
    submitHeld_ = false;
}

void WidgetButtonHoldBinder::onFrame(float) {
    submitHeld_ = submitHeld_ && engine::Input::buttonHeld("Submit");
    const float delay = repeating_ ? repeatDelay_ : std::max(repeatDelay_, ordinaryClick);
    if ((!held_ && !submitHeld_) || engine::Time::now() - lastActionTime_ <= delay) return;
    repeating_ = true;
    lastActionTime_ = engine::Time::now();
    const auto event = held_;
    event ? click(*event) : submit();
}

void WidgetButtonLongPressBinder::onDown(engine::PointerEvent& event) {
    if (pressing_) return;
    pressing_ = true;
    fired_ = false;
    pressedButton_ = event.button;
    pointerDownTime_ = engine::Time::now();
}

void WidgetButtonLongPressBinder::onUp(engine::PointerEvent& event) {
    pressing_ = false;
    WidgetButtonBinder::onUp(event);
}

void WidgetButtonLongPressBinder::onFrame(float) {
    if (!pressing_ || engine::Time::now() - pointerDownTime_ <= longPressTime_) return;
    pressing_ = false;
    fired_ = true;
    if (pressedButton_ == 0) callBack(BinderProperty::leftLongPressCBProperty);
    if (pressedButton_ == 1) callBack(BinderProperty::rightLongPressCBProperty);
}

void WidgetButtonLongPressBinder::onClick(engine::PointerEvent& event) {
    if (!fired_) click(event);
}

void WidgetButtonUpDownBinder::onDown(engine::PointerEvent& event) {
    const std::string key =
        oneOf(event, BinderProperty::leftMouseDownCBProperty, BinderProperty::rightMouseDownCBProperty);
    if (usable() && !key.empty()) callBack(key);
}

void WidgetButtonUpDownBinder::onUp(engine::PointerEvent& event) {
    const std::string key = oneOf(event, BinderProperty::leftMouseUpCBProperty, BinderProperty::rightMouseUpCBProperty);
    if (usable() && !key.empty()) callBack(key);
}

}  // namespace TorqStage::UI
