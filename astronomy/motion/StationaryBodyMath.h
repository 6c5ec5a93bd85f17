#pragma once

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// A point that turns with a body: something that stands on its ground or hangs above one place.
class StationaryBodyMath : public BaseBodyMath {
public:
    /// Degrees; the altitude counts from the parent's centre, in Earth radii.
    StationaryBodyMath(MotionMath::BodyPtr parent, double latitude, double longitude,
                       double altitude);

    // Degrees
    double Latitude() const { return latitude_; }
    double Longitude() const { return longitude_; }

    bool HasRotation() const override { return true; }
    /// "Up" points away from the parent.
    MathLib::QuaternionD GetEquatorOrientation(double jd) override;
    MathLib::Vector3D GetPosition(double jd) override;
    bool IsStationary() const override { return true; }

private:
    MotionMath::BodyPtr parent_;
    double latitude_, longitude_;
    MathLib::Vector3D originalPosition_;  // Fixed on the body
};

}  // namespace Corvane::Astronomy
