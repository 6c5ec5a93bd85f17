#pragma once

#include <functional>
#include <optional>

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

/// The camera as a flight finds it. Lengths are Earth radii, positions those of the scene.
class IFlyingCamera {
public:
    virtual ~IFlyingCamera() = default;
    virtual MathLib::Vector3D CameraPosition() = 0;
    virtual MathLib::QuaternionD CameraRotation() = 0;
    virtual MathLib::QuaternionD CameraExtRotation() = 0;
    /// From the followed object.
    virtual double CameraDistance() const = 0;
    /// Jump instead of flying.
    virtual bool IsJumping() const = 0;
};

/// One leg of a flight, from looking at A to looking at B.
///
/// The values of its start, its duration and an end rotation that nobody chose are taken from the
/// camera when they are first asked for, and then stay.
class FlightData {
public:
    using QuaternionD = MathLib::QuaternionD;
    using SkyObject = Sky::SkyObject;
    using Vector3D = MathLib::Vector3D;

    /// Without `a` it looks at `b` all the time. `time` in seconds is the longest duration.
    FlightData(IFlyingCamera& camera, SkyObject* a, SkyObject* b, double targetDistance,
               std::optional<QuaternionD> targetRotation, float time);

    SkyObject* const A;
    SkyObject* const B;
    std::function<void()> OnFlightOver;

    // Where the objects are now
    Vector3D PointA() const;
    Vector3D PointB() const;
    double DistanceA();
    double DistanceB() const { return targetDistance_; }
    QuaternionD RotationA();
    QuaternionD RotationB();
    QuaternionD ExtRotationA();
    QuaternionD ExtRotationB() const { return endExtRotation_; }
    void SetExtRotationB(const QuaternionD& rotation) { endExtRotation_ = rotation; }
    /// Seconds; on one and the same object only as many as the change needs.
    float FlightTime();

private:
    QuaternionD DefaultEndRotation();
    float ComputeTime();

    IFlyingCamera& camera_;
    double targetDistance_;
    float initialTime_;
    std::optional<float> time_;
    std::optional<double> startDistance_;
    std::optional<QuaternionD> startRotation_, endRotation_, startExtRotation_;
    QuaternionD endExtRotation_;
};

}  // namespace Corvane::Kelvara2
