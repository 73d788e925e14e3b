#pragma once

#include "core/vectors.h"

namespace engine {

using namespace TorqEngine;

// Where a point of one object's space lies in another: three axes and an origin.
struct Transform {
    Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    static Transform of(Vector3 position, const Quaternion& rotation, Vector3 scale);
    Vector3 operator*(Vector3 p) const { return origin + direction(p); }
    Vector3 direction(Vector3 d) const { return x * d.x + y * d.y + z * d.z; }
    friend Transform operator*(const Transform& outer, const Transform& inner);
    // All zeros where something has been squeezed flat.
    Transform inverse() const;
};

}  // namespace engine
