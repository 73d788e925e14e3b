#pragma once

#include <cstdint>

namespace TorqEngine {

class MathExtension {
public:
    static bool isWholeNumber(float val);
    // Rounds down, but takes what lies a hair below a whole number for that number. Stops at the limits; NaN gives 0.
    static std::int32_t floorToInt(double val);
};

}  // namespace TorqEngine
