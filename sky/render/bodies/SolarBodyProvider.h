#pragma once

#include "engine/math/Vector3.h"
#include "sky/render/bodies/IBodyProvider.h"

namespace Corvane::Sky {

class SolarObject;

/// Answers out of the object itself, the clock and the viewer.
class SolarBodyProvider : public IBodyProvider {
public:
    explicit SolarBodyProvider(SolarObject& solarObject);

    int LODNumber() override;
    void CalculateMatrix(Engine::Matrix4x4& mvp1, Engine::Node& transform) override;
    MathLib::Vector3D Position() override;
    MathLib::QuaternionD Rotation() override;
    MathLib::Vector3D LightPosition() override;
    MathLib::Vector3D LightDirection() override;
    float PixelSize() override;
    double SurfaceRadius() override;
    double Radius() override;
    float CurrentRadiusScale() override;
    bool UseFakeDistance() override { return true; }

    SolarObject* solarObject;
    Engine::Vector3 shift;  // lifts a landed spacecraft out of the ground
};

}  // namespace Corvane::Sky
