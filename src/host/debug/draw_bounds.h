#pragma once

#include "core/vectors.h"

namespace TorqStage {

using namespace TorqEngine;

struct Bounds {
    Vector3 centre, extents;  // from the centre to the sides
};

// Shows the outline of a box in the scene for one frame, in red, at the depth of its centre.
void drawBounds(const Bounds& b);

}  // namespace TorqStage
