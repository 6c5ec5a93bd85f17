#pragma once

#include "foundation/numbers/Vector3D.h"

/// Directions from a body's centre, as unit vectors along the scene's axes. Degrees, east and north
/// positive, on the body's own map.
namespace Corvane::Sky {

class SolarObject;

namespace Standpoint {

struct LonLat {
    double longitude = 0;
    double latitude = 0;
};

MathLib::Vector3D Above(SolarObject& body, double JD, const LonLat& place);
/// Longitude and latitude on the sky, along the Earth's orbit.
MathLib::Vector3D Ecliptic(const LonLat& place);
MathLib::Vector3D Towards(SolarObject& body, double JD, SolarObject& other);
/// Of the point above which a direction stands.
LonLat PlaceBelow(SolarObject& body, double JD, const MathLib::Vector3D& direction);
/// Where the Sun stands overhead.
LonLat SunPlace(SolarObject& body, double JD);
/// The first moment from that date on when the Sun crosses this meridian.
double NextNoon(SolarObject& body, double JD, double longitude);

}  // namespace Standpoint

}  // namespace Corvane::Sky
