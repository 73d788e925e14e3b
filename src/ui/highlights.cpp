#include "ui/highlights.h"

#include "engine/log.h"

namespace TorqStage::UI {

bool Highlight::isSelected() const {
    const auto events = engine::EventSystem::current();
    return events && events->selected() == engine::Link(&object());
}

void Highlight::onEnabled() {
    selected_ = isSelected();
    if (selected_) return show();
    const auto events = engine::EventSystem::current();
    const auto selected = events ? events->selected() : engine::Link<engine::SceneObject>();
    const bool othersHold = graphic_ && selected && graphicOf(*selected) == graphic_;
    if (!othersHold) hide();
}

void Highlight::show() {
    showGraphic();
    WidgetAudioManager::playOneShot(onSelectSoundEvent_);
}

void Highlight::showGraphic() {
    if (!graphic_) return;
    graphic_->setActive(true);
    if (relocate_) place();
}

void Highlight::hide() {
    if (graphic_) graphic_->setActive(false);
}

void Highlight::showAgain() {
    if (selected_) showGraphic();
}

void Highlight::place() {
    lastPosition_ = object().position();
    graphic_->setPosition(lastPosition_);
}

void Highlight::onFrame(float) {
    if (relocate_ && selected_ && graphic_ && object().position() != lastPosition_) place();
}

void HoverGraphic::onDisabled() {
    if (!engine::EventSystem::current() || isSelected()) hide();
}
void HoverGraphic::onSelect() {
    if (!handleSelect_) return;
    show();
    selected_ = true;
}
void HoverGraphic::onDeselect() {
    if (!handleSelect_) return;
    hide();
    selected_ = false;
}
void HoverGraphic::onExit(engine::PointerEvent&) {
    if (!handleSelect_ || !selected_) hide();
}
engine::Link<engine::SceneObject> HoverGraphic::graphicOf(engine::SceneObject& selected) const {
    const auto other = selected.get<HoverGraphic>();
    return other ? other->graphic() : engine::Link<engine::SceneObject>();
}

void SelectedGraphic::onDisabled() {
    if (isSelected()) hide();
}
void SelectedGraphic::onSelect() {
    selected_ = true;
    show();
}
void SelectedGraphic::onDeselect() {
    selected_ = false;
    if (!dontDisableOnDeselect_) hide();
}
engine::Link<engine::SceneObject> SelectedGraphic::graphicOf(engine::SceneObject& selected) const {
    const auto other = selected.get<SelectedGraphic>();
    return other ? other->graphic() : engine::Link<engine::SceneObject>();
}

void ScrollViewDeselectOnDrag::onDragBegin(engine::PointerEvent&) {
    if (const auto events = engine::EventSystem::current()) events->select({});
}

void ScrollViewMergeWithParentScrollView::onDragPrepare(engine::PointerEvent& event) {
    parentScrollView_ = object().getInParents<engine::ScrollView>(false);
    if (parentScrollView_) parentScrollView_->onDragPrepare(event);
}
void ScrollViewMergeWithParentScrollView::onDragBegin(engine::PointerEvent& event) {
    if (parentScrollView_) parentScrollView_->onDragBegin(event);
}
void ScrollViewMergeWithParentScrollView::onDrag(engine::PointerEvent& event) {
    if (parentScrollView_) parentScrollView_->onDrag(event);
}
void ScrollViewMergeWithParentScrollView::onDragEnd(engine::PointerEvent& event) {
    if (const auto outer = std::exchange(parentScrollView_, {})) outer->onDragEnd(event);
}

void TransformSizeUpdate::onFrame(float) {
    engine::Layout::mark(object().rect());
    setEnabled(false);
}

void EnableOnCreated::onCreated() {
    for (const auto& one : objectsToEnable_) {
        if (one)
            one->setActive(true);
        else
            engine::Log::error("EnableOnCreated NULL: " + object().name(), &object());
    }
}

}  // namespace TorqStage::UI
