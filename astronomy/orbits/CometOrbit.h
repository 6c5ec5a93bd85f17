#pragma once

#include "astronomy/orbits/Orbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// A comet by its perihelion: an ellipse, a parabola or a hyperbola around the Sun.
class CometOrbit : public Orbit {
public:
    /// AU, degrees, Julian date, degrees per day.
    CometOrbit(double pericenterDistance, double eccentricity, double inclination,
               double ascendingNode, double argOfPerhelion, double timeAtPerihelion,
               double meanMotion);

    MathLib::Vector3D positionAtTime(double jd) override;
    /// Not known: zero.
    MathLib::Vector3D velocityAtTime(double) override { return MathLib::Vector3D::zero; }
    /// Infinite for a comet that never comes back; so is the radius.
    double getPeriod() const override;
    double getBoundingRadius() const override;
    bool isPeriodic() const override { return eccentricity_ < 1; }

    /// Radians, days after the perihelion; for a parabola tan(ν/2).
    double eccentricAnomaly(double t) const;
    MathLib::Vector3D positionAtE(double E) const;

private:
    double pericenterDistance_;  // AU
    double eccentricity_;
    double timeAtPerihelion_;
    double meanMotion_;                                    // radians per day
    double ascendingNode_, inclination_, argOfPerhelion_;  // radians
};

}  // namespace Corvane::Astronomy::Planets::Theories
