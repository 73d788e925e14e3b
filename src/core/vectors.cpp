/*
 * Holds the longer parts of the vector types: text forms, rotation arithmetic and the reading of
 * colours. Rotations are built from angles as a product of three turns, applied to points by
 * multiplying from both sides, and taken apart again by formulas that match this one order of
 * turns.
 */
#include "core/vectors.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <numbers>

namespace TorqEngine {
namespace {

constexpr float radians = std::numbers::pi_v<float> / 180;

}  // namespace

std::string Vector2::toString() const { return fmt::format("({}, {})", x, y); }
std::string Vector3::toString() const { return fmt::format("({}, {}, {})", x, y, z); }
std::string Quaternion::toString() const { return fmt::format("({}, {}, {}, {})", x, y, z, w); }
std::string Area::toString() const { return fmt::format("({}, {}, {}, {})", x, y, width, height); }

Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vector3 Quaternion::operator*(Vector3 p) const {
    // The point becomes a quaternion with w = 0. `inverse` only flips signs, so the result is
    // right for rotations of length 1.
    const Quaternion turned = *this * Quaternion{p.x, p.y, p.z, 0} * inverse();
    return {turned.x, turned.y, turned.z};
}

Quaternion Quaternion::fromAngles(Vector3 degrees) {
    // A quaternion carries half the angle: 90 degrees about z give sin 45° and cos 45°, about (0,
    // 0, 0.707, 0.707).
    const Vector3 half = degrees * (radians / 2);
    const Quaternion x{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quaternion y{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quaternion z{0, 0, std::sin(half.z), std::cos(half.z)};
    // The right-hand factor acts first on a point. `angles` relies on this order, so change both
    // together.
    return y * x * z;
}

Vector3 Quaternion::angles() const {
    // Rounding can push the sine slightly past 1, where asin would return NaN.
    const float sine = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
    if (std::abs(sine) > 0.99999f)  // looking straight up or down: the other two turn about the same axis
        return Vector3{std::asin(sine), std::atan2(-2 * (x * z - w * y), 1 - 2 * (y * y + z * z)), 0} / radians;
    return Vector3{std::asin(sine), std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y)),
                   std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z))} /
           radians;
}

std::optional<Colour> Colour::parse(std::string_view text) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return {};
    float parts[4] = {1, 1, 1, 1};
    // i runs over 1, 3, 5 and perhaps 7, so i / 2 gives the parts 0 to 3. "#FF8000" gives 1, 128 /
    // 255, 0 and keeps the opacity of 1.
    for (std::size_t i = 1; i < text.size(); i += 2) {
        int byte = 0;
        const char* end = text.data() + i + 2;
        // from_chars accepts a minus sign, so "-1" would pass as two valid characters without the
        // last check.
        if (const auto [after, error] = std::from_chars(text.data() + i, end, byte, 16);
            error != std::errc() || after != end || byte < 0)
            return {};
        parts[i / 2] = static_cast<float>(byte) / 255;
    }
    return Colour{parts[0], parts[1], parts[2], parts[3]};
}

std::string Colour::toString() const {
    const auto byte = [](float part) { return static_cast<int>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255)); };
    const std::string text = fmt::format("#{:02X}{:02X}{:02X}", byte(r), byte(g), byte(b));
    // Full opacity is left out, which `parse` reads back as 1.
    return byte(a) == 255 ? text : text + fmt::format("{:02X}", byte(a));
}

}  // namespace TorqEngine
