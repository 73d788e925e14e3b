#include "game/shell/pinchable_scroll_rect.h"

#include <fmt/format.h>

#include "engine/graphic.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/window.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr Vector2 middleOfPicture{0.5f, 0.5f};
constexpr float smallest = 0.6f, smallestAtRest = 0.8f, largest = 3.5f;

float dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }

}  // namespace

void PinchableScrollRect::onEnabled() {
    prev_.clear();
    now_.clear();
    content_->object().setLocalScale({1, 1, 1});
    content_->setPivot(middleOfPicture);
    content_->setAt(middleOfPicture);
}

void PinchableScrollRect::onFrame(float delta) {
    using enum engine::Touch::Phase;
    for (const engine::Touch& touch : engine::Input::touches()) {
        if (touch.phase == Ended || touch.phase == Cancelled) {
            prev_.erase(touch.finger);
            now_.erase(touch.finger);
        } else if (!now_.contains(touch.finger)) {
            prev_[touch.finger] = now_[touch.finger] = touch.place;
        } else if (touch.place != now_[touch.finger]) {
            fingerUpdate(touch.finger, touch.place);
        }
    }
    if (now_.empty()) settle(delta);
}

void PinchableScrollRect::fingerUpdate(int finger, Vector2 place) {
    now_.size() == 1 ? drag(place - now_[finger]) : pinch(finger, place);
    prev_[finger] = std::exchange(now_[finger], place);
}

void PinchableScrollRect::drag(Vector2 way) {
    const Vector2 farthest = engine::Window::size() / 2, at = content_->at() + way / engine::Canvas::factor();
    content_->setAt({std::clamp(at.x, -farthest.x, farthest.x), std::clamp(at.y, -farthest.y, farthest.y)});
    engine::Log::info(fmt::format("Finger Moved - Anchor Pos: {} Screen: {} {}", content_->at().toString(),
                                  2 * farthest.x, 2 * farthest.y));
}

void PinchableScrollRect::pinch(int finger, Vector2 place) {
    Vector2 middle;
    for (const auto& [id, at] : now_) middle += at / static_cast<float>(now_.size());
    float factor = 1;
    Vector2 pan;
    if (now_.size() == 2) {  // along the line between the fingers it grows, across it moves
        const Vector2 arm = now_[finger] - middle, way = place - now_[finger];
        const float square = dot(arm, arm);
        if (square == 0) return;
        const float along = dot(arm, way) / square;
        factor = 1 + along;
        pan = way - arm * along;
    } else {
        factor = spread(middle);
    }
    // The point between the fingers stays between them.
    const Vector2 size = content_->size(), local = content_->toLocal(middle);
    const Vector2 pivot = content_->pivot() + Vector2{local.x / size.x, local.y / size.y};
    if (pivot.x < 0 || pivot.x > 1 || pivot.y < 0 || pivot.y > 1) return;
    engine::SceneObject& picture = content_->object();
    const float scale = picture.localScale().x * factor;
    content_->setPivot(pivot);
    if (scale >= smallest && scale <= largest) picture.setLocalScale({scale, scale, scale});
    picture.setPosition(middle + pan);
}

// How far three or more fingers have moved apart or together, by what most of them do.
float PinchableScrollRect::spread(Vector2 middle) const {
    int inwards = 0, outwards = 0;
    float least = 1, most = 0;
    for (const auto& [finger, place] : now_) {
        const float before = (prev_.at(finger) - middle).length();
        if (before == 0) continue;
        const float grown = (place - middle).length() / before;
        inwards += grown < 1;
        outwards += grown > 1;
        least = std::min(least, grown);
        most = std::max(most, grown);
    }
    return inwards > outwards ? least : most;
}

void PinchableScrollRect::settle(float delta) {
    const float part = std::min(2 * delta, 1.0f);
    engine::SceneObject& picture = content_->object();
    const float scale = picture.localScale().x;
    if (scale < smallestAtRest) picture.setLocalScale(Vector3{1, 1, 1} * std::lerp(scale, smallestAtRest, part));
    content_->setPivot(lerp(content_->pivot(), middleOfPicture, part));
}

}  // namespace Kelmar::inline Hoardkeep
