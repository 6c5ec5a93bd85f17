#pragma once

#include "foundation/Vector3D.h"

namespace Corvane::Astronomy::Planets::Theories {

/// A body's way around its parent: km, days and Julian dates, angles in degrees.
///
/// Positions are right-handed with +y as the pole: a textbook vector (X, Y, Z) with Z as pole is
/// handed out as (X, Z, −Y). Orbits may remember their last answer, so queries aren't const and
/// belong to one thread.
class Orbit {
public:
    virtual ~Orbit() = default;

    virtual MathLib::Vector3D positionAtTime(double jd) = 0;
    /// km per day.
    virtual MathLib::Vector3D velocityAtTime(double jd) = 0;
    virtual double getPeriod() const = 0;
    /// The largest distance from the parent.
    virtual double getBoundingRadius() const = 0;
    virtual bool isPeriodic() const { return true; }
    /// Both 0: no limit.
    virtual void getValidRange(double& begin, double& end) const { begin = end = 0; }
};

}  // namespace Corvane::Astronomy::Planets::Theories
