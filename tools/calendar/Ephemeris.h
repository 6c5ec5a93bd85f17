#pragma once

#include <memory>
#include <vector>

#include "foundation/numbers/Vector3D.h"

namespace Corvane::Astronomy::Planets::Theories {
class Orbit;
}

namespace Corvane::Calendar {

using MathLib::Vector3D;
class PlutoOrbit;

/// Numbers as in the planets' object ids.
enum class Body { Sun, Mercury, Venus, Earth, Mars, Jupiter, Saturn, Uranus, Neptune, Pluto, Moon };

/// Where bodies are, by the same theories as in the scene, but for Pluto.
///
/// Dates are Julian dates in terrestrial time (TT). Vectors are km, right-handed, in the true
/// ecliptic and equinox of date: x towards the equinox, z towards the ecliptic's north pole.
/// Queries remember their last date, so each thread needs an object of its own.
class Ephemeris {
public:
    Ephemeris();
    ~Ephemeris();

    /// As it is seen: where both were when the light left. This includes the aberration.
    Vector3D Apparent(Body body, double tt) const;
    /// Where it truly is at that moment.
    Vector3D FromEarth(Body body, double tt) const;
    /// Not for the Moon.
    Vector3D FromSun(Body body, double tt) const;

    /// Between two bodies in the Earth's sky, radians.
    double Angle(Body a, Body b, double tt) const;
    /// Apparent longitude of one less that of the other, −π to π.
    double LongitudeBetween(Body a, Body b, double tt) const;

    /// In the ecliptic of J2000; not for Pluto.
    Vector3D PlanetFromSun(Body planet, double tt) const;

private:
    std::vector<std::unique_ptr<Astronomy::Planets::Theories::Orbit>> planets_;
    mutable std::unique_ptr<PlutoOrbit> pluto_;  // made when it is asked for
};

/// Radians.
double Longitude(const Vector3D& v);
/// To −π to π.
double Wrapped(double angle);
/// Of the ecliptic of date, radians.
double Obliquity(double tt);

/// From terrestrial time to UTC, both Julian dates. Before 1972 it is universal time.
double ToUtc(double tt);

}  // namespace Corvane::Calendar
