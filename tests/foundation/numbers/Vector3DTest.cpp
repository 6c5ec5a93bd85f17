/*
 * Checks the double vectors in three and four dimensions and the whole-number Vector2I at the
 * edges of their arithmetic. Vector3D and Vector4D run through the same tables, since both must
 * give the same angles, distances and comparisons. Vector2I is checked for results that leave the
 * range of its type.
 */
#include "foundation/numbers/Vector3D.h"

#include <gtest/gtest.h>

#include <limits>
#include <numbers>

#include "foundation/numbers/Range.h"
#include "foundation/numbers/Vector2I.h"
#include "foundation/numbers/Vector4D.h"

using namespace Corvane::MathLib;

TEST(Vector3D, AnglesAreExactForTinyAndStraightOnes) {
    // For 1e-9 the cosine rounds to 1 and its arccosine to 0, so the angle cannot come from the
    // cosine alone. The third vector pair is exactly opposite up to rounding, and a vector without
    // length gives the angle 0.
    const struct {
        Vector3D from, to;
        double angle;
    } cases[] = {
        {{1, 0, 0}, {1, 1e-9, 0}, 1e-9},
        {{3, 0, 0}, {0, 0, 0.5}, std::numbers::pi / 2},
        {{1, 0, 0}, {-1, 0, 0}, std::numbers::pi},
        {{0.1, 0.2, 0.3}, {-0.7, -1.4, -2.1}, std::numbers::pi},
        {{0, 0, 0}, {1, 0, 0}, 0},
    };
    for (const auto& [from, to, angle] : cases) {
        // The limit shrinks with the angle: 1e-16 for the tiny one, and none at all where 0 is
        // expected.
        EXPECT_NEAR(Vector3D::Angle(from, to), angle, 1e-7 * angle) << angle;
        EXPECT_NEAR(Vector4D::Angle(from, to), angle, 1e-7 * angle) << angle;
    }
    const Vector3D x = Vector3D::right, y = Vector3D::up;
    EXPECT_DOUBLE_EQ(Vector3D::SignedAngle(x, y, Vector3D::forward), std::numbers::pi / 2);
    EXPECT_DOUBLE_EQ(Vector3D::SignedAngle(x, y, Vector3D::back), -std::numbers::pi / 2);
    // A half turn comes out positive even about the axis that made the quarter turn negative.
    EXPECT_DOUBLE_EQ(Vector3D::SignedAngle(x, -x, Vector3D::back), std::numbers::pi);
}

TEST(Vector3D, MeasuresTheWayToASegment) {
    // Beyond an end the distance runs to that end: from {3, 1, 0} to {2, 0, 0} it is sqrt 2. A
    // segment whose ends coincide counts as a point.
    const struct {
        Vector3D point, end;
        double distance;
    } cases[] = {{{0, 1, 0}, {2, 0, 0}, 1},
                 {{1, 0, 3}, {2, 0, 0}, 3},
                 {{3, 1, 0}, {2, 0, 0}, std::numbers::sqrt2},
                 {{-3, 4, 0}, {2, 0, 0}, 5},
                 {{3, 4, 0}, {0, 0, 0}, 5}};
    for (const auto& [point, end, distance] : cases) {
        EXPECT_DOUBLE_EQ(Vector3D::DistanceToSegment(point, {}, end), distance);
        EXPECT_DOUBLE_EQ(Vector4D::DistanceToSegment(point, Vector3D{}, end), distance);
    }
}

TEST(Vector3D, EqualityIsApproximateAndFalseForWhatIsNoNumber) {
    const double notANumber = std::numeric_limits<double>::quiet_NaN();
    // With not-a-number both == and != are false, so neither operator may be written as the
    // negation of the other.
    const struct {
        Vector3D other;
        bool equal, different;
    } cases[] = {{{1, 2, 3 + 1e-6}, true, false},
                 {{1, 2, 3 + 1e-5}, false, true},
                 {{1, 2, notANumber}, false, false}};
    for (const auto& [other, equal, different] : cases) {
        const Vector3D v{1, 2, 3};
        EXPECT_EQ(v == other, equal);
        EXPECT_EQ(v != other, different);
        EXPECT_EQ(Vector4D(v) == Vector4D(other), equal);
        EXPECT_EQ(Vector4D(v) != Vector4D(other), different);
    }
}

TEST(Vector3D, KeepsAVectorWithoutLength) {
    // Dividing by the length would give not-a-number here; the result has to stay zero.
    EXPECT_EQ(Vector3D{}.normalized().magnitude(), 0);
    EXPECT_EQ(Vector3D::Normalize({}).magnitude(), 0);
    EXPECT_DOUBLE_EQ((Vector3D{3, 0, 4}.normalized().z), 0.8);
    // Even a vector with length can get zero from orthogonal(), so a caller cannot count on a
    // direction.
    EXPECT_EQ((Vector3D{1, -1, 1}.orthogonal()), Vector3D::zero);
}

TEST(Vector2I, WrapsAroundAndCutsTowardsZero) {
    const int32_t largest = std::numeric_limits<int32_t>::max();
    const int32_t smallest = std::numeric_limits<int32_t>::min();
    // Signed overflow is undefined in C++, so the wrapping must not rely on plain int32 addition.
    EXPECT_EQ((Vector2I{largest, 0} + Vector2I::one), (Vector2I{smallest, 1}));
    // The smallest value has no positive counterpart and stays as it is.
    EXPECT_EQ((-Vector2I{smallest, 5}), (Vector2I{smallest, -5}));
    // 2 * (2^31 - 1) is 2^32 - 2, which wraps to -2.
    EXPECT_EQ((Vector2I{largest, 3} * 2), (Vector2I{-2, 6}));
    EXPECT_EQ(Vector2I(Engine::Vector3{-1.7f, 2.9f, 5}), (Vector2I{-1, 2}));
}
