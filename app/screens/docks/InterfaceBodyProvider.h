/*
 * Answers a body's questions about place, turn, light and size from a few plain fields. The owner
 * may change them at any time: each answer is worked out from the fields when it is asked for, so
 * there is nothing to refresh.
 */
#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "sky/render/bodies/IBodyProvider.h"

namespace Corvane::Kelvara2 {

/// Feeds a body that stands in the interface instead of the sky. Lengths are pixels.
class InterfaceBodyProvider : public Engine::Component, public Sky::IBodyProvider {
    ENGINE_CLASS(InterfaceBodyProvider)

public:
    Engine::Vector3 lightPosition = Engine::Vector3::One;
    Engine::Quaternion rotation;
    float radius = 100;
    int lod = 1;

    int LODNumber() override { return lod; }
    void CalculateMatrix(Engine::Matrix4x4&, Engine::Node&) override {}
    MathLib::Vector3D Position() override;
    MathLib::QuaternionD Rotation() override;
    MathLib::Vector3D LightPosition() override;
    MathLib::Vector3D LightDirection() override;
    // One number serves as size on the screen and as size of the body, which fits as long as the
    // camera shows one unit as one pixel.
    float PixelSize() override { return radius; }
    double SurfaceRadius() override { return radius; }
    double Radius() override { return radius; }
    float CurrentRadiusScale() override;
    bool UseFakeDistance() override { return false; }
    bool IsInScene() override { return false; }
};

}  // namespace Corvane::Kelvara2
