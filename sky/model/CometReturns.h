#pragma once

#include <cstdint>
#include <span>

#include "astronomy/orbits/EllipticalOrbit.h"

namespace Corvane::Sky {

/// A periodic comet when it is nearest to the Sun. Planets pull it about, so each of its returns
/// has an ellipse of its own.
struct CometReturn {
    int32_t comet;
    double jd;
    double pericentre;  // AU
    double eccentricity;
    double inclination, ascendingNode, argOfPericentre;  // degrees, ecliptic of J2000

    /// Its epoch is when the comet has this mean anomaly, in degrees from the perihelion on.
    Astronomy::Planets::Theories::EllipticalOrbit EllipseAt(double meanAnomaly) const;
};

/// Those that are past, in order of date; the latest or next one stands in the catalogue. Empty for
/// comets that come once.
std::span<const CometReturn> EarlierReturns(int32_t comet);

}  // namespace Corvane::Sky
