#include "ui/value_binders.h"

#include <cmath>

#include "engine/log.h"

namespace TorqStage::UI {
namespace {

// A change by the model that comes when the control has gone is reported.
template <class T, class F>
void withControl(const engine::Link<T>& control, const std::string& kind, engine::SceneObject& object, F act) {
    control ? act(*control) : engine::Log::error(kind + " is Null at SceneObject: " + object.name(), &object);
}

}  // namespace

void WidgetToggleBinder::onStarted() {
    findControl(myToggle_);
    WidgetSelectableBinder::onStarted();
    tellValue(myToggle_, BinderProperty::toggleProperty, &engine::Toggle::on);
}
void WidgetToggleBinder::monitorProperties() {
    WidgetSelectableBinder::monitorProperties();
    if (canChangeValue_)
        watch<bool>(BinderProperty::valueProperty, [this](bool on) {
            withControl(myToggle_, "Toggle", object(), [on](engine::Toggle& toggle) { toggle.setOn(on); });
        });
}

void WidgetSliderBinder::onStarted() {
    findControl(mySlider_);
    WidgetSelectableBinder::onStarted();
    tellValue(mySlider_, BinderProperty::sliderValueCallbackProperty, &engine::Slider::value);
}
void WidgetSliderBinder::monitorProperties() {
    WidgetSelectableBinder::monitorProperties();
    const auto follow = [this](const char* key, void (engine::Slider::*set)(float)) {
        watch<float>(key, [this, set](float value) {
            withControl(mySlider_, "Slider", object(), [=](engine::Slider& slider) { (slider.*set)(value); });
        });
    };
    if (canChangeMinMax_) {
        follow(BinderProperty::minProperty, &engine::Slider::setMin);
        follow(BinderProperty::maxProperty, &engine::Slider::setMax);
    }
    if (canChangeCurrent_) follow(BinderProperty::valueProperty, &engine::Slider::setValue);
}

void WidgetDropdownBinder::onStarted() {
    findControl(myDropdown_);
    WidgetSelectableBinder::onStarted();
    tellValue(myDropdown_, BinderProperty::popupListIndexCallbackProperty, &engine::Dropdown::index);
}
void WidgetDropdownBinder::monitorProperties() {
    WidgetSelectableBinder::monitorProperties();
    if (canChangeOptions_)
        watch<std::vector<std::string>>(
            BinderProperty::popupListOptionsProperty, [this](const std::vector<std::string>& more) {
                withControl(myDropdown_, "Dropdown", object(), [&](engine::Dropdown& dropdown) {
                    std::vector<std::string> options = dropdown.options();
                    options.insert(options.end(), more.begin(), more.end());
                    dropdown.setOptions(std::move(options));
                });
            });
    if (canSelectOption_)
        watch<int>(BinderProperty::popupListIndexProperty, [this](int index) {
            withControl(myDropdown_, "Dropdown", object(),
                        [index](engine::Dropdown& dropdown) { dropdown.setIndex(index); });
        });
}

void WidgetMobileRichInputFieldBinder::onCreated() {
    findControl(myInputField_);
    WidgetButtonBinder::onCreated();
}
void WidgetMobileRichInputFieldBinder::onStarted() {
    WidgetButtonBinder::onStarted();
    if (myInputField_)
        typing_ = myInputField_->changed.register_(
            [this](const std::string& text) { callBack(BinderProperty::inputCallbackProperty, {text}); });
}
void WidgetMobileRichInputFieldBinder::monitorProperties() {
    WidgetButtonBinder::monitorProperties();
    watch<std::string>(BinderProperty::inputValueProperty,
                       [this](const std::string& text) { myInputField_->setText(text); });
}

void WidgetInputFieldBinder::onStarted() {
    WidgetMobileRichInputFieldBinder::onStarted();
    if (myInputField_) ended_ = myInputField_->ended.register_([this](const std::string&) { onEndEdit(); });
}
void WidgetInputFieldBinder::onEndEdit() {
    if (const auto events = engine::EventSystem::current()) events->select({});
    if (engine::Input::buttonDown("Submit"))
        submit();
    else if (engine::Input::buttonDown("Cancel"))
        WidgetSelectableBinder::onCancel();
    myInputField_->clear();
}

void WidgetScrollRectBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeVerticalPosition_)
        watch<float>(BinderProperty::yPositionProperty, [this](float y) {
            myScrollRect_->setPosition({myScrollRect_->position().x, y});
        });
    if (canChangeHorizontalScroll_)
        watch<bool>(BinderProperty::scrollHorizontalProperty, [this](bool on) { myScrollRect_->setHorizontal(on); });
    if (canChangeVerticalScroll_)
        watch<bool>(BinderProperty::scrollVerticalProperty, [this](bool on) { myScrollRect_->setVertical(on); });
}

void WidgetScrollCallbackBinder::onCreated() {
    if (!myScrollRect_) {
        myScrollRect_ = object().getInParents<engine::ScrollView>();
        if (myScrollRect_)
            scrolling_ =
                myScrollRect_->changed.register_([this](Vector2 position) { trackScrollValueChange(position); });
    }
    if (!myGridLayout_) myGridLayout_ = object().getInParents<engine::Grid>();
}

void WidgetScrollCallbackBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    // Whoever asks for the first time, or anew, is told in the next frame.
    monitorProperty(BinderProperty::scrollGetItemCountCallbackProperty, [this](const Value&) { viewportRect_ = {}; });
}

int WidgetScrollCallbackBinder::calculateItemsPerPage() const {
    const engine::Grid& grid = *myGridLayout_;
    const auto fitting = [&](float room, float cell, float spacing) {
        return std::max(
            1, static_cast<int>(std::floor((room - 2 * grid.padding() + spacing + 0.001f) / (cell + spacing))));
    };
    const Vector2 view = myScrollRect_->window().size();
    return fitting(view.x, grid.cell().x, grid.spacing().x) * fitting(view.y, grid.cell().y, grid.spacing().y);
}

void WidgetScrollCallbackBinder::onFrame(float) {
    const Vector2 view = myScrollRect_->window().size();
    if (view == viewportRect_ || !myScope_ || !myScope_->contains(BinderProperty::scrollGetItemCountCallbackProperty))
        return;
    viewportRect_ = view;
    callBack(BinderProperty::scrollGetItemCountCallbackProperty, {calculateItemsPerPage()});
    const Vector2 now = myScrollRect_->position();
    myScrollRect_->setPosition({myScrollRect_->horizontal() ? 0 : now.x, myScrollRect_->vertical() ? 1 : now.y});
}

// More rows come whenever the last page shows, also after a jump there.
void WidgetScrollCallbackBinder::trackScrollValueChange(Vector2 position) {
    for (const auto& bar : myScrollRect_->bars()) {
        const bool down = bar->direction() == engine::ScrollDirection::Vertical;
        if (down ? !myScrollRect_->vertical() : !myScrollRect_->horizontal()) continue;
        // Lists end at the bottom and on the right.
        const bool atTheEnd = down ? position.y <= bar->size() : position.x >= 1 - bar->size();
        if (atTheEnd) callBack(BinderProperty::scrollExpandCallbackProperty, {calculateItemsPerPage()});
    }
}

void WidgetGridScrollBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<int>(BinderProperty::scrollValueProperty, [this](int child) {
        const Vector2 step = (myGrid_->cell() + myGrid_->spacing()) * static_cast<float>(child);
        object().rect()->setAt({scrollX_ ? step.x : 0, scrollY_ ? step.y : 0});
    });
}

void WidgetSwipeBinder::onDragEnd(engine::PointerEvent& event) {
    const Vector2 way = event.position - beginPos_;
    if ((canDragHorizontal_ && way.x >= swipeThreshold_.x) || (canDragVertical_ && way.y >= swipeThreshold_.y))
        callBack(BinderProperty::dragClickCBProperty);
}

}  // namespace TorqStage::UI
