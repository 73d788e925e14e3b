/*
 * Pins the results of quick approximations, mesh tangents and vectors read from property texts.
 * The approximations are compared exactly, errors included, so a more precise formula would fail
 * here.
 */
#include "host/vector_extension.h"

#include <gtest/gtest.h>

using namespace TorqStage;

TEST(VectorExtension, QuickFormulasGiveTheSameBitsEverywhere) {
    EXPECT_EQ(Approximate::sqrt(0), 0);
    EXPECT_EQ(Approximate::sqrt(4), 2);
    EXPECT_EQ(Approximate::sqrt(9), 3.125f);
    EXPECT_EQ(Approximate::sqrt2(0), 0);
    EXPECT_EQ(Approximate::sqrt2(4), 1.996616244316101f);
    EXPECT_EQ(Approximate::sqrt2(2), 1.413859248161316f);
    EXPECT_EQ(Approximate::approxMagnitude({3, -4, 0}), 4.967627048492432f);
    EXPECT_TRUE(VectorExtension::isZero({0.003f, 0, 0}));
    EXPECT_FALSE(VectorExtension::isZero({0.004f, 0, 0}));
    // Seen from the pivot the point is at (2, 0, 0). A quarter turn about z makes that (0, 2, 0),
    // and adding the pivot gives (1, 3, 0).
    const Vector3 turned = VectorExtension::rotateAroundPivot({3, 1, 0}, {1, 1, 0}, Vector3(0, 0, 90));
    EXPECT_NEAR(turned.x, 1, 1e-5);
    EXPECT_NEAR(turned.y, 3, 1e-5);
}

TEST(VectorExtension, TangentsFollowTheTexture) {
    // The first texture coordinate grows along y and the second along x. The tangent is therefore
    // (0, 1, 0); normal cross tangent points to -x, against the second coordinate, which makes the
    // side -1.
    Mesh mesh{{0, 1, 2}, {{0, 0}, {2, 0}, {0, 2}}, {{0, 0}, {0, 1}, {1, 0}}, {3, Vector3(0, 0, 2)}, {}};
    MeshExtension::calculateMeshTangents(mesh);
    EXPECT_EQ(mesh.tangents.at(2).direction, Vector3(0, 1, 0));
    EXPECT_EQ(mesh.tangents.at(2).side, -1);  // the texture lies on its face
    // With all coordinates equal the texture has no direction, and the tangent is zero.
    mesh.textureCoordinates = {{1, 1}, {1, 1}, {1, 1}};
    MeshExtension::calculateMeshTangents(mesh);
    EXPECT_EQ(mesh.tangents.at(0).direction, Vector3());
    // Three vertices allow the indices 0 to 2.
    mesh.triangles[1] = 3;
    EXPECT_THROW(MeshExtension::calculateMeshTangents(mesh), std::out_of_range);
}

TEST(VectorExtension, PropertiesHoldVectors) {
    const PropertyList properties({"at:1.5;2;3", "flat:1.5;2", "odd:1;egg;3"});
    EXPECT_EQ(PropertyListExtension::getVector3(properties, "at", {}), Vector3(1.5f, 2, 3));
    EXPECT_EQ(PropertyListExtension::getVector2(properties, "flat", {}), (Vector2{1.5f, 2}));
    // Two parts, a part that is no number and a missing key all give the default.
    for (const char* key : {"flat", "odd", "missing"})
        EXPECT_EQ(PropertyListExtension::getVector3(properties, key, {7, 8, 9}), Vector3(7, 8, 9));
}
