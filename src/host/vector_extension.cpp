/*
 * Implements the vector shortcuts, the approximate roots, the tangents of a mesh and the reading
 * of vectors from properties. The functions share no state; the tangents rest on the small vector
 * helpers at the top, and both property readers on one template that yields either all its numbers
 * or none.
 */
#include "host/vector_extension.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <sstream>

#include "core/parse.h"

namespace TorqStage {
namespace {

float dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vector3 cross(Vector3 a, Vector3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
// A zero vector is returned as it is, since dividing it by its length would give NaN.
Vector3 normalised(Vector3 v) { return v == Vector3() ? v : v / v.length(); }

template <std::size_t count>
std::optional<std::array<float, count>> readNumbers(const PropertyList& properties, const std::string& key) {
    std::istringstream parts(properties.getString(key, ""));
    std::array<float, count> numbers;
    for (float& number : numbers) {
        // Declared anew for each number, so that once the text has run out an empty part is parsed
        // and not the previous one again.
        std::string part;
        std::getline(parts, part, ';');
        const auto read = parseFloat(part);
        if (!read) return {};
        number = *read;
    }
    return numbers;
}

}  // namespace

float VectorExtension::magnitudeFast(Vector3 v) { return std::sqrt(dot(v, v)); }

// The limit applies to the squared length, so it means a length of about 0.0032: 0.003 along one
// axis counts as zero, 0.004 does not.
bool VectorExtension::isZero(Vector3 v) { return dot(v, v) < 1e-5f; }

float Approximate::sqrt(float z) {
    if (z == 0) return 0;
    // Halving the bits of a float roughly halves its exponent; the two constants correct the
    // exponent's bias. For 4, 0x40800000 becomes 0x40000000, which is exactly 2; for 2 the result
    // is 1.5. Zero would come out as a tiny positive number, hence the test above. z must not be
    // negative.
    return std::bit_cast<float>(((std::bit_cast<std::int32_t>(z) - 0x800000) >> 1) + 0x20000000);
}

float Approximate::sqrt2(float z) {
    if (z == 0) return 0;
    // A first guess at 1 / sqrt(z), which the next line improves by one Newton step and multiplies
    // by z. For 4 the guess is about 0.4831 and the result about 1.9966.
    const float inverse = std::bit_cast<float>(0x5F375A86 - (std::bit_cast<std::int32_t>(z) >> 1));
    return (z * -0.5f * inverse * inverse + 1.5f) * inverse * z;
}

float Approximate::approxMagnitude(Vector3 vec) {
    constexpr float alpha = 0.9475430250167847f, beta = 0.39248499274253845f;
    const float a = std::abs(vec.x), b = std::abs(vec.y), c = std::abs(vec.z);
    return std::max({a, b, c}) * alpha + (std::min(a, b) + std::min(b, c)) * beta;
}

// Every point needs a normal, and every corner a texture coordinate; otherwise `at` throws, and
// the mesh keeps its old tangents because the new ones are stored last.
void MeshExtension::calculateMeshTangents(Mesh& mesh) {
    const std::size_t count = mesh.positions.size();
    std::vector<Vector3> along(count), across(count);  // how the texture's two axes run at each point
    for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const std::array corners{mesh.triangles[i], mesh.triangles[i + 1], mesh.triangles[i + 2]};
        const auto side = [&](const auto& points, int to) { return points.at(corners[to]) - points.at(corners[0]); };
        const Vector3 p = side(mesh.positions, 1), q = side(mesh.positions, 2);
        const Vector2 s = side(mesh.textureCoordinates, 1), t = side(mesh.textureCoordinates, 2);
        const float area = s.x * t.y - t.x * s.y;
        // A triangle without area in the texture has no direction to give; with 0 it adds nothing,
        // where a division would spoil its corners with infinities or NaN.
        const float r = area == 0 ? 0 : 1 / area;
        // Points shared by several triangles gather the sum of their directions; only the
        // direction of the sum matters, as it is normalised later. The indices were already
        // checked by `at` above.
        for (const int corner : corners) {
            along[corner] += (p * t.y - q * s.y) * r;
            across[corner] += (q * s.x - p * t.x) * r;
        }
    }
    std::vector<Mesh::Tangent> tangents(count);
    for (std::size_t i = 0; i < count; ++i) {
        const Vector3 normal = normalised(mesh.normals.at(i));
        // Taking away the part along the normal makes the tangent perpendicular to it.
        const Vector3 tangent = normalised(along[i] - normal * dot(normal, along[i]));
        // With normal (0, 0, 1) and tangent (1, 0, 0) the cross product is (0, 1, 0); if the
        // texture's second axis runs along (0, -1, 0), the side is -1.
        tangents[i] = {tangent, dot(cross(normal, tangent), across[i]) < 0 ? -1.0f : 1.0f};
    }
    mesh.tangents = std::move(tangents);
}

Vector2 PropertyListExtension::getVector2(const PropertyList& properties, const std::string& key,
                                          Vector2 defaultValue) {
    const auto read = readNumbers<2>(properties, key);
    return read ? Vector2{(*read)[0], (*read)[1]} : defaultValue;
}

Vector3 PropertyListExtension::getVector3(const PropertyList& properties, const std::string& key,
                                          Vector3 defaultValue) {
    const auto read = readNumbers<3>(properties, key);
    return read ? Vector3((*read)[0], (*read)[1], (*read)[2]) : defaultValue;
}

}  // namespace TorqStage
