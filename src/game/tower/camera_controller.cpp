#include "game/tower/camera_controller.h"

#include "core/scheduling/scheduler.h"
#include "game/menu/menu_ui_panel.h"
#include "game/tower/hoardkeep_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/shell_service.h"
#include "rules/money/user_profile_controller.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ProcessWide<engine::Link<CameraController>> instance_;

int openFloors() {
    const auto& profile = *UserProfileController::instance();
    return profile.unlockedFloorRecordByWorldMap->at(profile.mapID())->count();
}

// A new player looks where the guide points.
bool canMove() {
    return !Service<IShellService>::get().tutorialActive() &&
           DevStateMachine::instance()->currentState() == HoardkeepState::Battle &&
           TorqStage::UI::UIController::instance()->popupUIStack.empty();
}

}  // namespace

const engine::Link<CameraController>& CameraController::instance() { return *instance_; }

void CameraController::onCreated() {
    if (*instance_) engine::Log::error("Duplicated CameraController Instance");
    *instance_ = this;
}

void CameraController::setUpCamera() {
    dragSpeed_ = 0;
    direction_ = Direction::None;
    const bool guided = Service<IShellService>::get().tutorialActive();
    if (guided) showArrows(false, false);
    // The camera gets its size as it starts. The guide shows the tower from a little lower, unless the window is tall.
    NextFrame::execute([self = engine::Link(this), guided] {
        if (self) self->setY(guided ? std::min(0.0f, self->topDestination()) : self->topDestination());
    });
}

void CameraController::setCameraToDestination(Direction direction) {
    if (direction == Direction::None) return;
    setY(direction == Direction::Upward ? topDestination() : bottomDestination());
}

void CameraController::setY(float y) {
    Vector3 place = cam_->object().position();
    place.y = y;
    cam_->object().setPosition(place);
}

float CameraController::placeFor(int floor) const {
    const auto& tower = *HoardkeepController::instance();
    const int count = tower.getTotalFloorNum();
    if (count < 2) return topDestination();
    const float offset = openFloors() < count ? bottomOffsetY_ : footOffsetY_;
    return std::min(topDestination(), cam_->size() + tower.getFloorTransformPos(floor).y - offset);
}

float CameraController::lowest() const { return placeFor(HoardkeepController::instance()->getTotalFloorNum() - 1); }

float CameraController::bottomDestination() const {
    const int open = openFloors();
    if (open < 1) return topDestination();
    return open < HoardkeepController::instance()->getTotalFloorNum() ? placeFor(open) : lowest();
}

void CameraController::onFrame(float delta) {
    if (const float before = std::exchange(size_, cam_->size()); before > 0 && before != size_)
        setY(std::min(y() + before - size_, topDestination()));  // the window has another shape: its upper edge stays
    fadeRoundButtons(delta);
    held_ = held_ && engine::Input::pointerHeld();
    if (!canMove()) return;
    if (blockCameraMovement()) return arrowButtonMovement();
    updateArrowButtons();
    held_ ? drag(engine::Input::pointer()) : glide(delta);
}

// The arrows

void CameraController::travel(Direction direction) {
    direction_ = direction;
    showArrows(false, false);
}

void CameraController::arrowButtonMovement() {
    constexpr float unitsPerFrame = 1;
    const bool up = direction_ == Direction::Upward;
    const float end = up ? topDestination() : bottomDestination();
    const float next = y() + (up ? unitsPerFrame : -unitsPerFrame);
    const bool arrived = up ? next >= end : next <= end;
    setY(arrived ? end : next);
    if (!arrived) return;
    direction_ = Direction::None;
    dragSpeed_ = 0;
}

void CameraController::showArrows(bool up, bool down) {
    const std::pair now(up, down);
    if (std::exchange(arrows_, now) != now) MenuUIPanel::instance()->setActiveArrow(up, down);
}

void CameraController::updateArrowButtons() {
    if (HoardkeepController::instance()->getTotalFloorNum() == 0) return showArrows(false, false);
    constexpr float worthAWay = 0.5f;
    showArrows(topDestination() - y() > worthAWay, y() - bottomDestination() > worthAWay);
}

// Whoever looks round the tower sees its dragons, not the menu over them.
void CameraController::fadeRoundButtons(float delta) {
    constexpr float faded = 0.3f, perSecond = 4, slowest = 0.3f;
    const bool moving = std::abs(y() - std::exchange(shownAt_, y())) > slowest * delta;
    const float alpha = std::clamp(buttonsAlpha_ + (moving ? -perSecond : perSecond) * delta, faded, 1.0f);
    if (std::exchange(buttonsAlpha_, alpha) != alpha) MenuUIPanel::instance()->setRoundButtonsAlpha(alpha);
}

// Drag and wheel

void CameraController::onDragPrepare(engine::PointerEvent& event) {
    held_ = true;
    dragOrigin_ = event.position;
}

float dragWay(const engine::Camera& camera, Vector2 from, Vector2 to) {
    constexpr float perWidth = 5.2697368f;  // units, for the window's width
    const float way = (camera.toWorld(from) - camera.toWorld(to)).y / (2 * camera.size());
    return way * perWidth / camera.aspect();
}

void CameraController::drag(Vector2 pointer) {
    dragSpeed_ = dragWay(*cam_, std::exchange(dragOrigin_, pointer), pointer);
    setY(std::clamp(y() + dragSpeed_, lowest(), topDestination()));
}

void CameraController::onWheel(Vector2 turn) {
    constexpr float perNotch = 0.3f, fastest = 1;
    if (canMove()) dragSpeed_ = std::clamp(dragSpeed_ + turn.y * perNotch, -fastest, fastest);
}

void CameraController::glide(float delta) {
    constexpr float slowest = 0.01f;
    if (std::abs(dragSpeed_) <= slowest) return;
    setY(std::clamp(y() + dragSpeed_, lowest(), topDestination()));
    const float slower = std::abs(dragSpeed_) - dragDec_ * weight_ * delta;
    dragSpeed_ = std::copysign(std::max(slower, 0.0f), dragSpeed_);
}

void CameraResizer::fit() {
    const auto cam = object().get<engine::Camera>();
    cam->setSize(std::max(defaultAspect_ / cam->aspect(), 1.0f) * defaultOrthoSize_);
}

}  // namespace Kelmar::inline Hoardkeep
