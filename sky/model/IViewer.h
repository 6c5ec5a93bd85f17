#pragma once

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

class ITrajectoryObject;
class SkyObject;
class SolarObject;

/// The scene's camera as the sky's objects and renderers see it. Lengths are Earth radii, fields of
/// view degrees, heights pixels. "Universal" values belong to the shorter side of the screen.
class IViewer {
public:
    virtual ~IViewer() = default;

    /// In the scene, that is from the floating origin, which lies at `ZeroPoint`.
    virtual MathLib::Vector3D Position() = 0;
    virtual MathLib::Vector3D ZeroPoint() = 0;
    virtual MathLib::Vector3D Forward() = 0;
    virtual MathLib::Vector3D Up() = 0;
    virtual MathLib::QuaternionD Rotation() = 0;
    virtual void SetRotation(const MathLib::QuaternionD& rotation) = 0;

    virtual float UniversalFieldOfView() = 0;
    virtual float FieldOfView() = 0;
    virtual float MaxFOV() = 0;
    virtual void UpdateFOV(float fieldOfView) = 0;
    virtual float Scale() = 0;
    virtual float Height() = 0;
    virtual float UniversalHeight() = 0;
    /// Of half the field of view, like the next two.
    virtual double UniversalTan() = 0;
    virtual double UniversalCos() = 0;
    virtual double Tan() = 0;
    virtual double Near() = 0;
    virtual double Far() = 0;
    virtual double FarMNear() = 0;

    /// Pixels from the middle of the screen, for a place relative to `Position`; z is −1 behind.
    virtual MathLib::Vector3D WorldToScreenCenteredPoint(const MathLib::Vector3D& world) = 0;

    /// The object that the camera follows, or null.
    virtual SkyObject* TrackedObject() = 0;
    virtual bool IsNeeded(SkyObject& object) = 0;
    virtual bool IsVisible(SkyObject& object) = 0;
    /// How large the object is on the screen.
    virtual float PixelSize(SkyObject& object) = 0;
    virtual double SurfaceRadius(SkyObject& object) = 0;
    virtual double TargetFov(SkyObject& object) = 0;

    virtual int LODNumber(SolarObject& object) = 0;
    virtual float LODCoef(SolarObject& object, int minLOD, int maxLOD) = 0;
    virtual float TrajectoryAlpha(ITrajectoryObject& object) = 0;
};

}  // namespace Corvane::Sky
