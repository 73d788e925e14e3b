#pragma once

#include <limits>
#include <vector>

#include "core/containers/property_list.h"
#include "core/vectors.h"

namespace TorqStage {

using namespace TorqEngine;

// Marks of a place and of a rotation that are missing.
struct Vector3Util {
    static constexpr float lowest = std::numeric_limits<float>::lowest();
    static inline const Vector3 none{lowest, lowest, lowest};
};
struct QuaternionUtil {
    static constexpr Quaternion none{Vector3Util::lowest, Vector3Util::lowest, Vector3Util::lowest,
                                     Vector3Util::lowest};
};

class VectorExtension {
public:
    static float magnitudeFast(Vector3 v);
    static float magnitudeFast(Vector2 v) { return magnitudeFast(Vector3(v)); }
    static Vector3 withZeroY(Vector3 v) { return {v.x, 0, v.z}; }
    static float sqrMagnitudeWithZeroY(Vector3 v) { return v.x * v.x + v.z * v.z; }
    static Vector3 withZeroZ(Vector3 v) { return {v.x, v.y, 0}; }
    static bool isZero(Vector3 v);  // or as good as
    static Vector3 rotateAroundPivot(Vector3 point, Vector3 pivot, const Quaternion& angle) {
        return angle * (point - pivot) + pivot;
    }
    static Vector3 rotateAroundPivot(Vector3 point, Vector3 pivot, Vector3 degrees) {
        return rotateAroundPivot(point, pivot, Quaternion::fromAngles(degrees));
    }
};

// Rough but quick, and the same to the bit everywhere.
class Approximate {
public:
    static float sqrt(float z);   // up to 6 % too large
    static float sqrt2(float z);  // up to 0.2 % too small
    static float approxMagnitude(Vector3 vec);
};

// A surface of triangles: three indices each into its points.
struct Mesh {
    struct Tangent {
        Vector3 direction;
        float side = 1;  // -1 where the texture is mirrored
    };
    std::vector<int> triangles;
    std::vector<Vector3> positions;
    std::vector<Vector2> textureCoordinates;
    std::vector<Vector3> normals;
    std::vector<Tangent> tangents;
};

class MeshExtension {
public:
    static void calculateMeshTangents(Mesh& mesh);
};

// Reads "1.5;2;3"; anything else gives the default.
class PropertyListExtension {
public:
    static Vector2 getVector2(const PropertyList& properties, const std::string& key, Vector2 defaultValue);
    static Vector3 getVector3(const PropertyList& properties, const std::string& key, Vector3 defaultValue);
};

}  // namespace TorqStage
