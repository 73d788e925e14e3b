#pragma once

#include <cstdint>

#include "core/vectors.h"

namespace TorqEngine {

class MathExtension {
public:
    static bool isWholeNumber(float val);
    // Rounds down, but takes what lies a hair below a whole number for that number. Stops at the limits; NaN gives 0.
    static std::int32_t floorToInt(double val);
};

struct IntExtension {
    static std::uint8_t toByteSafe(int value);  // the nearest that a byte holds
};

struct MathHelper {
    static bool isApproximatelyEqual(Vector3 a, Vector3 b);  // places that are less than about 0.03 apart
};

}  // namespace TorqEngine
