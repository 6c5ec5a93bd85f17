#pragma once

#include "astronomy/orbits/CachingOrbit.h"
#include "foundation/numbers/QuaternionD.h"

namespace Corvane::Astronomy::Planets::Theories {

/// The moons of Mars on ellipses that turn, in the equator of Mars, after the theory of A. T.
/// Sinclair (1972, Monthly Notices of the Royal Astronomical Society 155).
namespace MarsMoonsOrbit {

/// On an ellipse of semi-major axis a and eccentricity e at mean anomaly M (radians).
MathLib::Vector3D ellipsePosition(double a, double e, double M);

class PhobosOrbit : public CachingOrbit {
public:
    double getPeriod() const override { return 0.319; }
    double getBoundingRadius() const override { return 11256; }

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class DeimosOrbit : public CachingOrbit {
public:
    double getPeriod() const override { return 1.262441; }
    double getBoundingRadius() const override { return 28154.4; }

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

}  // namespace MarsMoonsOrbit

}  // namespace Corvane::Astronomy::Planets::Theories
