#pragma once

#include "foundation/numbers/Vector3D.h"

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

    // Classical mean elements and helpers, for the low-precision orbits of
    // theories/ElementSeriesOrbits.h. Here t counts Julian centuries from 1900 (JD 2415020).

    enum Planet { Mercury, Venus, Mars, Jupiter, Saturn, Uranus, Neptune, Pluto };

    /// Mean elements of a planet at a date.
    struct PlanetElements {
        double meanLongitude;  // degrees, like all angles
        double dailyMotion;
        double perihelion;  // longitude
        double eccentricity;
        double inclination;
        double ascendingNode;
        double semiMajorAxis;    // AU
        double angularDiameter;  // arcseconds at 1 AU
        double magnitude;

        /// Radians.
        double MeanAnomaly() const;
    };
    static PlanetElements computePlanetElements(double t, Planet planet);

    /// What the other planets do to one.
    struct Perturbations {
        double da = 0;   // semi-major axis, AU
        double dhl = 0;  // latitude, radians
        double dl = 0;   // longitude, degrees
        double dm = 0;   // mean anomaly, radians
        double dml = 0;  // mean longitude, radians
        double dr = 0;   // distance, AU
        double ds = 0;   // eccentricity
    };
    /// Heliocentric ecliptic longitude and latitude in radians, distance in km.
    static void computePlanetCoords(const PlanetElements& elements, const Perturbations& by,
                                    double& eclLong, double& eclLat, double& distance);

    /// Angles of the great inequality between Jupiter and Saturn, x1 to x6.
    static void AuxJSun(double t, double (&x)[6]);
    /// Radians.
    static double meanAnomalySun(double t);
    static void anomaly(double meanAnomaly, double eccentricity, double& trueAnomaly,
                        double& eccentricAnomaly);
    /// x within one period y; a whole negative number of periods gives y, not 0.
    static double Pfmod(double x, double y);
    static double Obliquity(double t);
    /// In obliquity and in longitude, radians.
    static void Nutation(double t, double& deps, double& dpsi);
    /// Of the equinox of 1900, whatever t is.
    static void EclipticToEquatorial(double t, double fEclLat, double fEclLon, double& RA,
                                     double& dec);
    /// Right ascension and declination from one equinox to another; Julian dates, radians.
    static void EpochConvert(double jdFrom, double jdTo, double a0, double d0, double& a,
                             double& d);
};

}  // namespace Corvane::Astronomy::Planets::Theories
