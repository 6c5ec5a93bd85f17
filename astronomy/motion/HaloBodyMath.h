#pragma once

#include <functional>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// A circle around a point on the line from the parent's own parent through the parent, upright to
/// that line.
class HaloBodyMath : public BaseBodyMath {
public:
    /// Replace radius (Earth radii) and centre, when set.
    std::function<double(double jd)> GetRadius, GetCenter;

    /// The centre lies at `centerCoef` distances of the parent from its own parent. A negative
    /// period (days) runs backwards; the phase is in radians.
    HaloBodyMath(MotionMath::BodyPtr parentBody, double epochJD, double centerCoef, double radius,
                 double period, double phase);

    MathLib::Vector3D GetPosition(double jd) override;

private:
    MotionMath::BodyPtr parentBody_;
    double centerCoef_, radius_, period_, phase_, epochJD_;
};

}  // namespace Corvane::Astronomy
