#pragma once

#include "core/vectors.h"

namespace TorqStage {

using namespace TorqEngine;

// Coloured discs that mark places in the scene, one of each colour.
class DebugUtil {
public:
    static void setGlobalScale(Vector3 scale);  // of those that are shown without one
    // For so many frames; for good when there are none.
    static void showSphereAt(Vector3 position, Colour color, int expireFrames);
    static void showSphereAt(Vector3 position, Colour color, Vector3 scale, int expireFrames,
                             const Quaternion& rotation = {});
};

}  // namespace TorqStage
