#include "engine/camera.h"

#include <algorithm>

#include "core/process_wide.h"
#include "engine/window.h"

namespace engine {
namespace {

ProcessWide<std::vector<Link<Camera>>> cameras;

}  // namespace

float Camera::aspect() const { return Window::size().x / Window::size().y; }

Transform Camera::pixels() const {
    const Vector2 window = Window::size();
    const float scale = window.y / (2 * size_);
    const Transform view = Transform::of(object().position(), object().rotation(), {1, 1, 1}).inverse();
    return Transform::of(Vector3(window / 2), {}, {scale, scale, 1}) * view;
}

Vector3 Camera::toViewport(Vector3 world) const {
    const Vector3 pixel = toScreen(world);
    return {pixel.x / Window::size().x, pixel.y / Window::size().y, pixel.z};
}

void Camera::onCreated() { cameras->push_back(this); }
void Camera::onDestroyed() {
    std::erase_if(*cameras, [](const auto& camera) { return !camera; });
}

std::vector<Link<Camera>> Camera::all() {
    auto sorted = *cameras;
    std::erase_if(sorted,
                  [](const auto& camera) { return !camera || !camera->object().active() || !camera->enabled(); });
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto& a, const auto& b) { return a->depth() < b->depth(); });
    return sorted;
}

}  // namespace engine
