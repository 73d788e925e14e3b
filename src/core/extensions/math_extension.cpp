#include "core/extensions/math_extension.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace TorqEngine {

bool MathExtension::isWholeNumber(float val) {
    constexpr auto tolerance = std::bit_cast<float>(100);  // a hundred times the smallest number there is
    return std::abs(std::fmod(val, 1.0f)) <= tolerance;
}

std::int32_t MathExtension::floorToInt(double val) {
    if (std::isnan(val)) return 0;
    const double above = std::ceil(val);
    const double whole = above - val <= 1e-10 ? above : std::floor(val);
    return static_cast<std::int32_t>(std::clamp(whole, -2147483648.0, 2147483647.0));
}

std::uint8_t IntExtension::toByteSafe(int value) { return static_cast<std::uint8_t>(std::clamp(value, 0, 255)); }

bool MathHelper::isApproximatelyEqual(Vector3 a, Vector3 b) {
    const Vector3 way = a - b;
    return way.x * way.x + way.y * way.y + way.z * way.z < 0.001f;
}

}  // namespace TorqEngine
