#pragma once

#include "astronomy/orbits/CachingOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// The Moon around the Earth by the leading terms of a classical series, in J2000 equatorial axes.
/// The series is that of J. Meeus, Astronomical Formulae for Calculators (1979), after E. W. Brown.
/// Between 1800 and 2200 it stands within 0.35° and 1,100 km of the full theory.
class LunarOrbit : public CachingOrbit {
public:
    double getPeriod() const override { return 27.321661; }
    double getBoundingRadius() const override { return 486604.8; }

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

}  // namespace Corvane::Astronomy::Planets::Theories
