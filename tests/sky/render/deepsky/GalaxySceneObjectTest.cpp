/*
 * Checks the brightness given to galaxies by type, viewing direction and rotation. Flat types are
 * bright along their axis and pale from the edge, while round ones don't depend on such a tilt.
 */
#include "sky/render/deepsky/GalaxySceneObject.h"

#include <gtest/gtest.h>

#include <numbers>

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;

TEST(GalaxySceneObject, DiscsArePaledFromTheirEdge) {
    const Vector3D between = Vector3D(1, 1, 0).normalized();
    struct Case {
        GalaxyType type;
        Vector3D direction;
        float brightness;
    };
    // The axis is up, and both of its ends count alike: SBc gives 0.5 from either side but 0.1
    // along forward.
    const Case cases[] = {
        {GalaxyType::SBc, Vector3D::up, 0.5f},        {GalaxyType::SBc, -Vector3D::up, 0.5f},
        {GalaxyType::SBc, Vector3D::forward, 0.1f},   {GalaxyType::E0, Vector3D::forward, 0.25f},
        {GalaxyType::E3, Vector3D::up, 0.25f},        {GalaxyType::E5, Vector3D::up, 0.1125f},
        {GalaxyType::Irr, Vector3D::forward, 0.225f}, {GalaxyType::Irr, between, 0.25f}};
    for (const auto& [type, direction, brightness] : cases)
        EXPECT_NEAR(GalaxySceneObject::BrightnessOf(type, direction, QuaternionD::identity),
                    brightness, 1e-6)
            << int(type);

    // A quarter turn about X lays the axis along forward, so this view is face-on.
    const QuaternionD tipped = QuaternionD::XRotation(std::numbers::pi / 2);
    EXPECT_NEAR(GalaxySceneObject::BrightnessOf(GalaxyType::Sb, Vector3D::forward, tipped), 0.5f,
                1e-6);
}

}  // namespace Corvane::Sky
