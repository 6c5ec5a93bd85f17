/*
 * Checks the shadow that one sphere throws on another in the light of a third. Between() takes
 * light, caster and receiver in this order and gives nothing when no shadow can fall. Its result
 * is a cone, described by apex, axis and a plane with two radii on it. The tests compare these
 * radii with similar triangles and with the angles an observer would see, then try cases where the
 * geometry degenerates.
 */
#include "sky/render/surfaces/EclipseShadow.h"

#include <gtest/gtest.h>

using namespace Corvane::Sky;
using Corvane::MathLib::Vector3D;

namespace {

constexpr double SunRadius = 109.12, MoonRadius = 0.2727, SunDistance = 23481;  // Earth radii

struct Case {
    const char* name;
    double casterRadius, receiverRadius, distance;  // between the two
    double umbra, penumbra;
};

}  // namespace

// For the Moon on the Earth the umbra is 0.2727 - 108.85 / 23481 * 59.3 = -0.002: its tip ends
// above the ground, and the radius is given without the sign. The umbra is measured at the
// receiver's near side, the penumbra at its centre.
TEST(EclipseShadow, HasTheRadiiOfSimilarTriangles) {
    const Case cases[] = {{"Moon on Earth", MoonRadius, 1, 60.3, 0.003, 0.554},
                          {"near Moon on Earth", MoonRadius, 1, 56.4, 0.0145, 0.535},
                          {"Earth on Moon", 1, MoonRadius, 60.3, 0.724, 1.283}};
    for (const Case& c : cases) {
        const auto shadow =
            EclipseShadow::Between({{-SunDistance, 0, 0}, SunRadius}, {{}, c.casterRadius},
                                   {{c.distance, 0.1, 0}, c.receiverRadius});
        ASSERT_TRUE(shadow) << c.name;
        const double umbra = c.casterRadius - (SunRadius - c.casterRadius) / SunDistance *
                                                  (c.distance - c.receiverRadius);
        const double penumbra =
            c.casterRadius + (SunRadius + c.casterRadius) / SunDistance * c.distance;
        EXPECT_NEAR(shadow->umbraRadius, std::abs(umbra), 1e-3) << c.name;
        EXPECT_NEAR(shadow->penumbraRadius, penumbra, 1e-3) << c.name;
        EXPECT_NEAR(shadow->umbraRadius, c.umbra, 0.002) << c.name;
        EXPECT_NEAR(shadow->penumbraRadius, c.penumbra, 0.002) << c.name;
    }
}

// What the shader does with a point: it lies as deep in the shadow as the caster hides the Sun.
TEST(EclipseShadow, TellsWhereTheSunIsHidden) {
    const Vector3D sun{-SunDistance, 300, 0}, earth{60, 0.3, -0.2};
    const auto shadow = EclipseShadow::Between({sun, SunRadius}, {{}, MoonRadius}, {earth, 1});
    ASSERT_TRUE(shadow);
    // Moves a point along its ray from the apex onto the shadow's plane, then measures how far it
    // is from the middle. Scaling by planeDistance / along makes points at different depths
    // comparable with the same radii.
    const auto off = [&](const Vector3D& point) {
        const double along = Vector3D::Dot(point - shadow->apex, shadow->axis);
        const Vector3D onPlane =
            shadow->apex + (point - shadow->apex) * (shadow->planeDistance / along);
        return Vector3D::Distance(onPlane, shadow->planePoint);
    };
    for (double y = -0.9; y <= 0.9; y += 0.05) {
        // Walks over the side of the Earth that faces the Sun.
        const Vector3D point = earth + Vector3D(-std::sqrt(1 - y * y), y, 0);
        // Angles between the discs, as somebody at this point sees them.
        const double apart = Vector3D::Angle(sun - point, -point);
        const double sunSize = std::asin(SunRadius / Vector3D::Distance(sun, point));
        const double moonSize = std::asin(MoonRadius / point.magnitude());
        // Within 3% of the edge, small approximations may decide either way, so such points are
        // left out.
        const double margin = 0.03 * (sunSize + moonSize);
        if (std::abs(apart - sunSize - moonSize) > margin) {
            EXPECT_EQ(off(point) < shadow->penumbraRadius, apart < sunSize + moonSize) << y;
        }
    }
}

TEST(EclipseShadow, FallsOnlyAwayFromTheLight) {
    const EclipseShadow::Sphere sun{{-SunDistance, 0, 0}, SunRadius}, earth{{}, 1};
    // Here the caster stands behind the receiver as seen from the light; in the next line it
    // stands between them.
    EXPECT_FALSE(EclipseShadow::Between(sun, {{60, 0, 0}, MoonRadius}, earth));
    EXPECT_TRUE(EclipseShadow::Between(sun, {{-60, 0, 0}, MoonRadius}, earth));
}

TEST(EclipseShadow, StaysANumberInDegenerateCases) {
    // A light as large as the caster: the umbra is a cylinder.
    const auto even = EclipseShadow::Between({{-100, 0, 0}, 1}, {{}, 1}, {{10, 0, 0}, 1});
    // Equal radii give parallel edges that have no common tip, so a radius must come out without
    // an apex at a finite distance.
    EXPECT_DOUBLE_EQ(even->umbraRadius, 1);
    // The umbra ends exactly on the ground.
    const auto tip = EclipseShadow::Between({{-100, 0, 0}, 2}, {{}, 1}, {{101, 0, 0}, 1});
    // Similar triangles give 1 - 1 / 100 * 100 = 0 here, but the radius has to stay above zero.
    EXPECT_GT(tip->umbraRadius, 0);
    EXPECT_GT(tip->penumbraRadius, tip->umbraRadius);
    // The two touch.
    const auto near = EclipseShadow::Between({{-2, 0, 0}, 5}, {{}, 1}, {{10, 0, 0}, 1});
    EXPECT_TRUE(std::isfinite(near->umbraRadius) && std::isfinite(near->penumbraRadius));
}
