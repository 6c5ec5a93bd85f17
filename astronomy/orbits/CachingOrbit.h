#pragma once

#include "astronomy/orbits/Orbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// Remembers the answer for one date. The base of all theories.
class CachingOrbit : public Orbit {
public:
    static constexpr double BoundingRadiusSlack = 1.2;
    static constexpr double ORBITAL_VELOCITY_DIFF_DELTA = 1.0 / 1440;  // days

    MathLib::Vector3D positionAtTime(double jd) override;
    MathLib::Vector3D velocityAtTime(double jd) override;

protected:
    virtual MathLib::Vector3D computePosition(double jd) = 0;
    /// From two positions a minute apart.
    virtual MathLib::Vector3D computeVelocity(double jd);

private:
    MathLib::Vector3D lastPosition_;
    MathLib::Vector3D lastVelocity_;
    double lastTime_ = -1e30;
    bool positionCacheValid_ = false;
    bool velocityCacheValid_ = false;
};

/// The Sun stands in the origin.
class SunOrbit : public CachingOrbit {
public:
    double getPeriod() const override { return 0; }
    double getBoundingRadius() const override { return 0; }

protected:
    MathLib::Vector3D computePosition(double) override { return MathLib::Vector3D::zero; }
};

}  // namespace Corvane::Astronomy::Planets::Theories
