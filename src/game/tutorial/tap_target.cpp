/*
 * Each frame, finds the two opposite corners of the target on the screen and fits its own rect
 * between them, in its parent's units.
 */
#include "game/tutorial/tap_target.h"

#include <cmath>

#include "engine/camera.h"
#include "engine/rect.h"
#include "engine/script.h"
#include "game/tower/camera_controller.h"

namespace Kelmar::inline Hoardkeep {

void TapTarget::follow() {
    // Searched by name only while there is no active target; otherwise the one found is kept.
    if (!other_ || !other_->active()) other_ = engine::Script::find(of_);
    engine::Rect* const rect = object().rect();
    const engine::Rect* const within = object().parent()->rect();
    if (!other_ || !rect || !within) return;
    const engine::Rect* const widget = other_->rect();
    const Area area = widget ? widget->area() : Area{};
    const auto local = [&](float side) {
        // `side` is -1 or 1. With centre 10, size 4 and 2 extra, the corners lie at 7 and 13.
        const Vector2 corner = area.centre() + centre_ + (area.size() + extra_) * (side / 2);
        const Vector3 place = other_->world() * Vector3(corner.x, corner.y, 0);
        const Vector2 pixel(widget ? place : CameraController::instance()->cam()->toScreen(place));
        return within->toLocal({std::round(pixel.x), std::round(pixel.y)});  // or the dark around it has seams
    };
    const Vector2 low = local(-1), size = local(1) - low;
    rect->setSize(size);
    // The position is that of the pivot, not of the corner: low 100, size 40 and pivot 0.5 give
    // 120.
    const Vector2 place = low + size * rect->pivot();
    object().setLocalPosition({place.x, place.y, 0});
}

}  // namespace Kelmar::inline Hoardkeep
