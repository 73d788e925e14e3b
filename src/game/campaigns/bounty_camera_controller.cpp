#include "game/campaigns/bounty_camera_controller.h"

#include "core/process_wide.h"
#include "engine/input.h"
#include "engine/log.h"
#include "game/tower/camera_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ProcessWide<engine::Link<BountyCameraController>> instance_;

}  // namespace

const engine::Link<BountyCameraController>& BountyCameraController::instance() { return *instance_; }

void BountyCameraController::onCreated() {
    if (*instance_) engine::Log::error("Duplicated Bounty CameraController Instance");
    *instance_ = this;
    cam_ = object().get<engine::Camera>();
    startingPos_ = object().position();
    setEnabled(false);
}

void BountyCameraController::resetCameraPosition() {
    object().setPosition(startingPos_);
    setEnabled(false);
}

void BountyCameraController::onFrame(float) {
    if (!engine::Input::pointerHeld()) return;
    if (engine::Input::pointerDown()) dragOrigin_ = engine::Input::pointer();
    const Vector2 pointer = engine::Input::pointer();
    Vector3 place = object().position();
    place.y += dragWay(*cam_, std::exchange(dragOrigin_, pointer), pointer);
    // In a view that is higher than the area, the lower edge counts.
    place.y = std::max(std::min(place.y, topOffsetY_ - cam_->size()), bottomOffsetY_ + cam_->size());
    object().setPosition(place);
}

}  // namespace Kelmar::inline Hoardkeep
