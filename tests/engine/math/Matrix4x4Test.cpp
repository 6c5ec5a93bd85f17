/*
 * Checks how matrices are composed, inverted and used for projection. The tests fix the order of
 * scale, rotation and translation, the layout of rows and columns, and the depth range from -1 to
 * 1. Inverses are judged by how far the product is from the identity.
 */
#include "engine/math/Matrix4x4.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

float LargestDifference(const Matrix4x4& a, const Matrix4x4& b) {
    float largest = 0;
    for (int i = 0; i < 16; ++i)
        largest = std::max(largest, std::abs(a.Data()[i] - b.Data()[i]));
    return largest;
}

}  // namespace

TEST(Matrix4x4, ScalesThenRotatesThenMoves) {
    // (0, 1, 1) is scaled to (0, 2, 3), turned to (3, 2, 0) and moved to (13, 22, 30). A vector
    // skips the move.
    const auto m = Matrix4x4::TRS({10, 20, 30}, Quaternion::AngleAxis(90, Vector3::Up), {1, 2, 3});
    EXPECT_EQ(m.TransformPoint({0, 1, 1}), (Vector3{13, 22, 30}));
    EXPECT_EQ(m.TransformVector({0, 1, 1}), (Vector3{3, 2, 0}));
    EXPECT_EQ(m.m03, 10);
    EXPECT_EQ(m.At(2, 3), 30);
    EXPECT_EQ(m.Row(1), (Vector4{0, 2, 0, 20}));
    EXPECT_EQ(m.Transpose().Column(1), m.Row(1));
}

TEST(Matrix4x4, InverseUndoesEveryKindOfMatrix) {
    Matrix4x4 full;
    const float elements[] = {2, -1, 0, 4, 1, 3, 5, -2, 0, 7, 1, 1, 6, 0, -3, 2};
    std::copy(std::begin(elements), std::end(elements), full.Data());
    const Matrix4x4 cases[] = {
        full,
        Matrix4x4::TRS({1, -2, 3}, Quaternion::Euler(20, 130, 250), {2, 0.5f, -3}),
        Matrix4x4::Perspective(50, 1.5f, 0.1f, 100),
        // Models of small bodies have scales whose cube no float can hold.
        Matrix4x4::TRS({0, 0, 0}, Quaternion::Euler(1, 2, 3), {1e-16f, 1e-16f, 1e-16f}),
    };
    for (const Matrix4x4& m : cases) {
        Matrix4x4 inverse;
        ASSERT_TRUE(m.TryInverse(inverse));
        EXPECT_LT(LargestDifference(m * inverse, Matrix4x4::Identity), 1e-5f);
    }
    Matrix4x4 inverse = Matrix4x4::Identity;
    // The zero scale on y leaves no inverse. The output starts as the identity to show that a
    // failure overwrites it with a default matrix.
    EXPECT_FALSE(Matrix4x4::TRS({1, 2, 3}, {}, {1, 0, 1}).TryInverse(inverse));
    EXPECT_EQ(inverse, Matrix4x4{});
}

TEST(Matrix4x4, ProjectionsLookAlongMinusZ) {
    const auto perspective = Matrix4x4::Perspective(90, 2, 1, 10);
    EXPECT_EQ(perspective.Project({0, 0, -1}), (Vector3{0, 0, -1}));
    // At distance 10 a view of 90° reaches 10 up and, with aspect 2, 20 sideways, so this is the
    // far upper right corner.
    EXPECT_EQ(perspective.Project({20, 10, -10}), (Vector3{1, 1, 1}));
    const auto ortho = Matrix4x4::Ortho(-2, 6, -1, 1, 0, 10);
    EXPECT_EQ(ortho.Project({6, -1, -10}), (Vector3{1, -1, 1}));
    EXPECT_EQ(ortho.Project({2, 0, 0}), (Vector3{0, 0, -1}));
}
