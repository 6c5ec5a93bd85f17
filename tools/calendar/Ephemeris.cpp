/*
 * Gives places of the Sun, Moon and planets for the calendar's searches, and turns their uniform
 * time into UTC. Planets come from their theories in the ecliptic of J2000, are differenced for a
 * view from the Earth, and are turned into the ecliptic and equinox of date; the Moon's theory
 * starts from the Earth already. Apparent adds the time light takes, and the angles between bodies
 * build on it. Lengths are km, angles radians, dates Julian days.
 */
#include "tools/calendar/Ephemeris.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/frames/PrecessionSeries.h"
#include "astronomy/theories/LunarElp82Orbit.h"
#include "astronomy/theories/VSOP87Orbits.h"
#include "astronomy/time/AstroDate.h"
#include "tools/calendar/PlutoOrbit.h"

namespace Corvane::Calendar {

using namespace Astronomy::Planets::Theories;
using Astronomy::AstroConstants::J2000, Astronomy::AstroConstants::KmPerAu;

namespace {

constexpr double ArcSecond = std::numbers::pi / 648000;
constexpr double LightSpeed = 299792.458 * 86400;  // km per day

double Centuries(double tt) {
    return (tt - J2000) / 36525;
}

/// From the equinox of J2000, carried along on the moving ecliptic, to the true one of date.
double EquinoxShift(double tt) {
    // Nutation counts its centuries from another epoch than Centuries does. Its longitude is added
    // in radians as it comes, while pA is in arcseconds and needs the factor. The obliquity isn't
    // used here.
    double obliquity, longitude;
    Orbit::Nutation((tt - 2415020) / 36525, obliquity, longitude);
    return PrecessionAngles::PrecObliquity_P03LP(Centuries(tt)).pA * ArcSecond + longitude;
}

Vector3D AboutPole(const Vector3D& v, double angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    return {c * v.x - s * v.y, s * v.x + c * v.y, v.z};
}

/// From the ecliptic and equinox of J2000.
Vector3D OfDate(const Vector3D& v, double tt) {
    // First the ecliptic of J2000 is tilted into that of date, then the result is turned about the
    // new pole to the equinox. The factor s gives the matrix rows length 1, so distances stay;
    // with P and Q at 0 nothing is tilted.
    const EclipticPole pole = EclipticPole::EclipticPrecession_P03LP(Centuries(tt));
    const double P = pole.PA * ArcSecond / 2, Q = pole.QA * ArcSecond / 2;
    const double s = 2 * std::sqrt(1 - P * P - Q * Q);
    const Vector3D tilted{(1 - 2 * P * P) * v.x + 2 * P * Q * v.y - P * s * v.z,
                          2 * P * Q * v.x + (1 - 2 * Q * Q) * v.y + Q * s * v.z,
                          P * s * v.x - Q * s * v.y + (1 - 2 * P * P - 2 * Q * Q) * v.z};
    return AboutPole(tilted, EquinoxShift(tt));
}

/// The theory itself: the Moon of the scene goes in straight lines from hour to hour.
Vector3D ExactMoon(double tt) {
    // The angles already refer to the moving ecliptic, so a turn about the pole is enough and the
    // tilt of OfDate would be wrong here.
    const auto [longitude, latitude, distance] =
        LunarElp82Orbit::GetElp82bSphericalCoor(Centuries(tt));
    const Vector3D v{std::cos(latitude) * std::cos(longitude),
                     std::cos(latitude) * std::sin(longitude), std::sin(latitude)};
    return AboutPole(v, EquinoxShift(tt)) * (distance * KmPerAu);
}

/// TT − UT in seconds before 1972, by the polynomials of Espenak and Meeus.
double DeltaT(double tt) {
    // Each branch counts t from its own base year, so formula and base must stay together. The
    // year 1930 has t = 10 from 1920 and gives about 24.1 seconds.
    const double year = 2000 + (tt - J2000) / 365.25;
    double t = year - 1900;
    if (year < 1920)
        return -2.79 + t * (1.494119 + t * (-0.0598939 + t * (0.0061966 - t * 0.000197)));
    t = year - 1920;
    if (year < 1941)
        return 21.20 + t * (0.84493 + t * (-0.076100 + t * 0.0020936));
    t = year - 1950;
    if (year < 1961)
        return 29.07 + t * (0.407 + t * (-1 / 233.0 + t / 2547));
    t = year - 1975;
    return 45.45 + t * (1.067 + t * (-1 / 260.0 - t / 718));
}

}  // namespace

Ephemeris::Ephemeris() {
    // The order matters: PlanetFromSun finds a planet by its Body value less one.
    for (const char* name :
         {"mercury", "venus", "earth", "mars", "jupiter", "saturn", "uranus", "neptune"})
        planets_.push_back(VSOP87Orbits::CreateVSOP87Orbit(std::string("vsop87-") + name));
}

Ephemeris::~Ephemeris() = default;

Vector3D Ephemeris::FromSun(Body body, double tt) const {
    if (body == Body::Sun)
        return {};
    if (body != Body::Pluto)
        return OfDate(PlanetFromSun(body, tt), tt);
    // Made at the first request, within a const method, so threads that ask for Pluto mustn't
    // share an Ephemeris. The callback keeps this object's address, which therefore has to stay
    // the same.
    if (!pluto_)
        pluto_ = std::make_unique<PlutoOrbit>(
            [this](Body planet, double date) { return PlanetFromSun(planet, date); });
    return OfDate(pluto_->PositionAt(tt), tt);
}

Vector3D Ephemeris::PlanetFromSun(Body planet, double tt) const {
    // A value outside 1 to 8 makes at() throw.
    const Vector3D p = planets_.at(static_cast<size_t>(planet) - 1)->positionAtTime(tt);
    // The orbits have y towards the pole. This quarter turn about x puts the pole on z, as the
    // rest of the calendar expects.
    return {p.x, -p.z, p.y};
}

Vector3D Ephemeris::FromEarth(Body body, double tt) const {
    if (body == Body::Moon)
        return ExactMoon(tt);
    return FromSun(body, tt) - FromSun(Body::Earth, tt);
}

Vector3D Ephemeris::Apparent(Body body, double tt) const {
    // The Earth is taken at the earlier date as well, which accounts for the aberration by its
    // motion together with the light's travel. For the Sun the delay is about 0.0058 days.
    Vector3D position = FromEarth(body, tt);
    // The distance changes so little in the meantime that the second answer is exact.
    for (int i = 0; i < 2; ++i)
        position = FromEarth(body, tt - position.magnitude() / LightSpeed);
    return position;
}

double Ephemeris::Angle(Body a, Body b, double tt) const {
    return Vector3D::Angle(Apparent(a, tt), Apparent(b, tt));
}

double Ephemeris::LongitudeBetween(Body a, Body b, double tt) const {
    // Wrapping matters where the two lie on both sides of the jump at 180°: 170° less -170° is
    // 340°, which becomes -20°.
    return Wrapped(Longitude(Apparent(a, tt)) - Longitude(Apparent(b, tt)));
}

double Longitude(const Vector3D& v) {
    return std::atan2(v.y, v.x);
}

double Wrapped(double angle) {
    // The result lies between -π and π, not between 0 and 2π.
    return std::remainder(angle, 2 * std::numbers::pi);
}

double Obliquity(double tt) {
    return PrecessionAngles::PrecObliquity_P03LP(Centuries(tt)).epsA * ArcSecond;
}

double ToUtc(double tt) {
    using Astronomy::AstroDate;
    // Nobody knows the seconds to come: the last value stays.
    constexpr AstroDate::LeapSecondRecord Later[] = {
        {35, 2456109.5}, {36, 2457204.5}, {37, 2457754.5}};
    const double tai = AstroDate::TTtoTAI(tt);
    int seconds = 0;
    // A record counts from its own UTC date, so the time is first moved back by that record's
    // seconds. The last match wins, which needs the records in rising order, with Later after the
    // library's own.
    const auto look = [&](const AstroDate::LeapSecondRecord& record) {
        if (tai - AstroDate::secsToDays(record.seconds) >= record.t)
            seconds = record.seconds;
    };
    std::ranges::for_each(AstroDate::LeapSeconds, look);
    std::ranges::for_each(Later, look);
    // No match means a date before the first record: there DeltaT leads from TT to UT directly,
    // without the detour over TAI.
    return seconds > 0 ? tai - AstroDate::secsToDays(seconds)
                       : tt - AstroDate::secsToDays(DeltaT(tt));
}

}  // namespace Corvane::Calendar
