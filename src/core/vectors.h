/*
 * Small value types for positions, rotations, colours and rectangles, with their arithmetic
 * inline. Operators return new values, and the assigning forms are built on them. Equality is
 * exact, field by field, so results of different calculations may differ by rounding. The
 * descriptions at the end make the fields known to Boost.Describe.
 */
#pragma once

#include <boost/describe.hpp>
#include <cmath>
#include <optional>
#include <string>
#include <string_view>

namespace TorqEngine {

struct Vector2 {
    float x = 0, y = 0;

    float length() const { return std::hypot(x, y); }
    friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    // Multiplies axis by axis; this is no dot product.
    friend Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    friend Vector2 operator*(Vector2 a, float f) { return {a.x * f, a.y * f}; }
    friend Vector2 operator/(Vector2 a, float f) { return {a.x / f, a.y / f}; }
    Vector2 operator-() const { return {-x, -y}; }
    Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    bool operator==(const Vector2&) const = default;
    std::string toString() const;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    Vector3() = default;
    Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Implicit, so a flat vector can be passed wherever one in space is wanted; z stays 0. The way
    // back is explicit because it drops z.
    Vector3(Vector2 flat) : x(flat.x), y(flat.y) {}
    explicit operator Vector2() const { return {x, y}; }

    float length() const { return std::hypot(x, y, z); }
    friend Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vector3 operator*(Vector3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
    friend Vector3 operator/(Vector3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
    Vector3 operator-() const { return {-x, -y, -z}; }
    Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    bool operator==(const Vector3&) const = default;
    std::string toString() const;
};

// A rotation in space.
struct Quaternion {
    // The default is the rotation that turns nothing.
    float x = 0, y = 0, z = 0, w = 1;

    // Turned about z first, then x, then y; degrees, counter-clockwise.
    static Quaternion fromAngles(Vector3 degrees);
    // Gives angles that `fromAngles` turns into the same rotation, though not always the numbers
    // it was once made from: 370 degrees come back as about 10.
    Vector3 angles() const;
    // The conjugate, which is the inverse only at length 1. A quaternion filled in by hand has to
    // be normalised first.
    Quaternion inverse() const { return {-x, -y, -z, w}; }
    friend Quaternion operator*(const Quaternion& a, const Quaternion& b);
    Vector3 operator*(Vector3 point) const;
    bool operator==(const Quaternion&) const = default;
    std::string toString() const;
};

// Red, green, blue and opacity from 0 to 1.
struct Colour {
    // Opaque white is the neutral element of the product below: multiplying by it leaves a colour
    // unchanged.
    float r = 1, g = 1, b = 1, a = 1;

    // "#RRGGBB" or "#RRGGBBAA"
    static std::optional<Colour> parse(std::string_view text);
    std::string toString() const;
    // Multiplies the opacities as well, so two halves give a quarter. Parts above 1 are not cut
    // off here, only in `toString`.
    friend Colour operator*(Colour a, Colour b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
    bool operator==(const Colour&) const = default;
};

// An upright rectangle; (x, y) is its lower left corner.
struct Area {
    float x = 0, y = 0, width = 0, height = 0;

    float right() const { return x + width; }
    float top() const { return y + height; }
    Vector2 centre() const { return {x + width / 2, y + height / 2}; }
    Vector2 size() const { return {width, height}; }
    // The left and lower edges belong to the area, the right and upper ones don't. With x = 0 and
    // width = 10, 0 is inside and 10 is not, so neighbours don't share a point, and an area
    // without width or height contains none.
    bool contains(Vector2 p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < top(); }
    bool operator==(const Area&) const = default;
    std::string toString() const;
};

// t isn't limited to 0 to 1: lerp(2, 4, 1.5) gives 5.
inline float lerp(float a, float b, float t) { return a + (b - a) * t; }
inline Vector2 lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
inline Vector3 lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
// Goes part by part, as colours have no sum or difference.
inline Colour lerp(Colour a, Colour b, float t) {
    return {lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t)};
}

// The empty brackets stand for no base classes. A new field has to be added to its list, or code
// that walks the described members will miss it.
BOOST_DESCRIBE_STRUCT(Vector2, (), (x, y))
BOOST_DESCRIBE_STRUCT(Vector3, (), (x, y, z))
BOOST_DESCRIBE_STRUCT(Quaternion, (), (x, y, z, w))
BOOST_DESCRIBE_STRUCT(Colour, (), (r, g, b, a))
BOOST_DESCRIBE_STRUCT(Area, (), (x, y, width, height))

}  // namespace TorqEngine
