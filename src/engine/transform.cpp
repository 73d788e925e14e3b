#include "engine/transform.h"

namespace engine {

Transform Transform::of(Vector3 position, const Quaternion& rotation, Vector3 scale) {
    if (rotation == Quaternion{}) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    return {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0}, rotation * Vector3{0, 0, scale.z},
            position};
}

Transform operator*(const Transform& outer, const Transform& inner) {
    return {outer.direction(inner.x), outer.direction(inner.y), outer.direction(inner.z), outer * inner.origin};
}

Transform Transform::inverse() const {
    const auto cross = [](Vector3 a, Vector3 b) {
        return Vector3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };
    const Vector3 yz = cross(y, z), zx = cross(z, x), xy = cross(x, y);
    const float volume = x.x * yz.x + x.y * yz.y + x.z * yz.z;
    if (volume == 0) return {{0, 0, 0}, {0, 0, 0}, {0, 0, 0}, {0, 0, 0}};
    const float f = 1 / volume;
    Transform back{{yz.x * f, zx.x * f, xy.x * f}, {yz.y * f, zx.y * f, xy.y * f}, {yz.z * f, zx.z * f, xy.z * f}, {}};
    back.origin = -back.direction(origin);
    return back;
}

}  // namespace engine
