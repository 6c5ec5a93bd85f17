/*
 * Compares the ring shadow's matrix, over random points and light directions, with a crossing
 * point worked out by plain geometry, and checks that a Sun in the ring plane yields a default
 * matrix.
 */
#include "sky/render/surfaces/RingShadow.h"

#include <gtest/gtest.h>

#include "engine/math/Random.h"

using namespace Corvane::Sky;
using Engine::Matrix4x4;
using Engine::Vector3;

// Each point of the globe has its place on the disc where its line to the Sun crosses the ring.
TEST(RingShadow, MeasuresWhereSunlightCrossedTheRing) {
    constexpr float OuterRadius = 2.3f;
    Engine::SeededRandom random(5);
    const auto number = [&] { return static_cast<float>(random.NextDouble() * 2 - 1); };
    int hits = 0;
    for (int i = 0; i < 200; ++i) {
        const Vector3 light = Vector3{number(), number(), number()}.Normalized() * 20000;
        const Vector3 point = Vector3{number(), number(), number()}.Normalized();
        // Light close to the ring plane crosses it far out, and from a point on the Sun's side the
        // line doesn't cross it.
        if (std::abs(light.y) < 1500 || point.y * light.y >= 0)
            continue;
        const Matrix4x4 matrix = RingShadow::CalculateCircleShadowMatrix(
            OuterRadius * 9.14f, {}, Vector3::Up, light, {}, 1 / 9.14f);
        const float found = matrix.TransformPoint(point).XY().Length();
        // The factor makes y zero: with point.y 0.5 and light.y -2000 it is 0.5 / 2000.5.
        const Vector3 crossing = point + (light - point) * (point.y / (point.y - light.y));
        EXPECT_NEAR(found, crossing.Length() / OuterRadius, 0.002f * std::max(1.0f, found));
        ++hits;
    }
    EXPECT_GT(hits, 50);
}

TEST(RingShadow, HasNoMatrixWithTheSunInTheRingPlane) {
    EXPECT_EQ(RingShadow::CalculateCircleShadowMatrix(2, {}, Vector3::Up, {100, 0, 0}, {}, 1),
              Matrix4x4{});
}
