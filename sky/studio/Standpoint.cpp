/*
 * Turns places on a body's map into directions in the scene and back, using the body's local
 * rotation at the given date. SunPlace joins Towards and PlaceBelow, and NextNoon calls it
 * repeatedly to follow the Sun's longitude. Directions must be unit vectors, because PlaceBelow
 * takes the arcsine of y as it is.
 */
#include "sky/studio/Standpoint.h"

#include <cmath>

#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky::Standpoint {

using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

Vector3D Above(SolarObject& body, double JD, const LonLat& place) {
    return body.baseObject->GetLocalRotation(JD) *
           MathEx::LonLatDegToDecart(place.longitude, place.latitude);
}

Vector3D Ecliptic(const LonLat& place) {
    const Vector3D v = MathEx::LonLatDegToDecart(place.longitude, place.latitude);
    // Half a turn about the y axis: longitudes shift by 180 degrees, latitudes stay.
    return {-v.x, v.y, -v.z};
}

Vector3D Towards(SolarObject& body, double JD, SolarObject& other) {
    return (other.baseObject->GetHeliocentricEclipticPosition(JD, false) -
            body.baseObject->GetHeliocentricEclipticPosition(JD, false))
        .normalized();
}

LonLat PlaceBelow(SolarObject& body, double JD, const Vector3D& direction) {
    const Vector3D v = QuaternionD::Inverse(body.baseObject->GetLocalRotation(JD)) * direction;
    return {std::atan2(v.z, v.x) * MathEx::Rad2Deg, std::asin(v.y) * MathEx::Rad2Deg};
}

LonLat SunPlace(SolarObject& body, double JD) {
    return PlaceBelow(body, JD, Towards(body, JD, *Objects::sun()));
}

double NextNoon(SolarObject& body, double JD, double longitude) {
    // How far the Sun has still to go to the west, in degrees
    const auto wayLeft = [&](double date) { return SunPlace(body, date).longitude - longitude; };
    const double step = std::abs(body.baseObject->SpinPeriod(JD)) / 100;
    const double speed = std::remainder(wayLeft(JD) - wayLeft(JD + step), 360) / step;
    double way = std::fmod(wayLeft(JD), 360);
    // The way needs the sign of the speed, or noon would lie in the past: -90 degrees at 360 a day
    // become 270, three quarters of a day ahead.
    if (way * speed < 0)
        way += std::copysign(360, speed);
    double noon = JD + way / speed;
    for (int i = 0; i < 5; ++i)  // The Sun's speed changes a little over the day.
        noon += std::remainder(wayLeft(noon), 360) / speed;
    return noon;
}

}  // namespace Corvane::Sky::Standpoint
