/*
 * Places the inner planets by mean elements that change slowly with time, corrected by short
 * series of cosines. computePosition() turns the Julian date into centuries since 1900, asks
 * Coordinates() for longitude, latitude and distance, and makes a vector of them. Mercury, Venus
 * and Mars sum their tables over a shared set of mean anomalies and pass the corrections to
 * computePlanetCoords(). The Earth is found from the Sun's motion as seen from here, and
 * MeanEllipseOrbit goes without corrections.
 */
#include "astronomy/theories/ElementSeriesOrbits.h"

#include <cmath>
#include <numbers>
#include <span>

#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;
using std::numbers::pi;

namespace {

/// Mean anomalies in radians: Mercury, Venus, Earth, Mars, Jupiter.
struct Anomalies {
    // The order is fixed: Term::multiples uses the same places, and MarsOrbit picks its anomalies
    // by index.
    double M[5];

    explicit Anomalies(double t)
        : M{Orbit::computePlanetElements(t, Orbit::Mercury).MeanAnomaly(),
            Orbit::computePlanetElements(t, Orbit::Venus).MeanAnomaly(), Orbit::meanAnomalySun(t),
            Orbit::computePlanetElements(t, Orbit::Mars).MeanAnomaly(),
            Orbit::computePlanetElements(t, Orbit::Jupiter).MeanAnomaly()} {}
};

/// amplitude·cos(multiples of the anomalies + phase)
struct Term {
    // In the unit of the table, degrees or AU, while `phase` is in radians like the anomalies.
    // {0.00204, {-2, 5, 0, 0, 0}, 0.21328} stands for 0.00204° · cos(5 · Venus − 2 · Mercury +
    // 0.21328).
    double amplitude;
    int multiples[5];
    double phase;
};

double Sum(std::span<const Term> terms, const Anomalies& anomalies) {
    double sum = 0;
    for (const Term& term : terms) {
        double argument = term.phase;
        for (int i = 0; i < 5; ++i)
            argument += term.multiples[i] * anomalies.M[i];
        sum += term.amplitude * std::cos(argument);
    }
    return sum;
}

// Longitudes in degrees, distances in AU.
constexpr Term MercuryLongitude[] = {
    {0.00204, {-2, 5, 0, 0, 0}, 0.21328},
    {0.00103, {-1, 2, 0, 0, 0}, -2.8046},
    {0.00091, {-1, 0, 0, 0, 2}, -0.64582},
    {0.00078, {-3, 5, 0, 0, 0}, 0.17692},
};
// The largest term here, 7.525e-6 AU, comes to about 1100 km.
constexpr Term MercuryDistance[] = {
    {7.525e-6, {-1, 0, 0, 0, 2}, 0.925251},
    {6.802e-6, {-3, 5, 0, 0, 0}, -4.53642},
    {5.457e-6, {-2, 2, 0, 0, 0}, -1.24246},
    {3.569e-6, {-1, 5, 0, 0, 0}, -1.35699},
};
constexpr Term VenusLongitude[] = {
    {0.00313, {0, -2, 2, 0, 0}, -2.587},  {0.00198, {0, -3, 3, 0, 0}, 0.044768},
    {0.00136, {0, -1, 1, 0, 0}, -2.0788}, {0.00096, {0, -2, 3, 0, 0}, -2.3721},
    {0.00082, {0, -1, 0, 0, 1}, -3.6318},
};
constexpr Term VenusDistance[] = {
    {2.2501e-5, {0, -2, 2, 0, 0}, -1.01592}, {1.9045e-5, {0, -3, 3, 0, 0}, 1.61577},
    {6.887e-6, {0, -1, 0, 0, 1}, -2.06106},  {5.172e-6, {0, -1, 1, 0, 0}, -0.508065},
    {3.62e-6, {0, -4, 5, 0, 0}, -1.81877},   {3.283e-6, {0, -4, 4, 0, 0}, 1.10851},
    {3.074e-6, {0, -2, 0, 0, 2}, -0.962846},
};
constexpr Term MarsLongitude[] = {
    {0.00705, {0, 0, 0, -1, 1}, -0.85448}, {0.00607, {0, 0, 0, -1, 2}, -3.2873},
    {0.00445, {0, 0, 0, -2, 2}, -3.3492},  {0.00388, {0, 0, 1, -2, 0}, 0.35771},
    {0.00238, {0, 0, 1, -1, 0}, 0.61256},  {0.00204, {0, 0, 2, -3, 0}, 2.7688},
    {0.00177, {0, -1, 0, 3, 0}, -1.0053},  {0.00136, {0, 0, 2, -4, 0}, 2.6894},
    {0.00104, {0, 0, 0, 0, 1}, 0.30749},
};
constexpr Term MarsDistance[] = {
    {5.3227e-5, {0, 0, 0, -1, 1}, 0.717864}, {5.0989e-5, {0, 0, 0, -2, 2}, -1.77997},
    {3.8278e-5, {0, 0, 0, -1, 2}, -1.71617}, {1.5996e-5, {0, 0, 1, -1, 0}, -0.969618},
    {1.4764e-5, {0, 0, 2, -3, 0}, 1.19768},  {8.966e-6, {0, 0, 0, -2, 1}, 0.761225},
    {7.914e-6, {0, 0, 0, -2, 3}, -2.43887},  {7.004e-6, {0, 0, 0, -3, 2}, -1.79573},
    {6.62e-6, {0, 0, 1, -2, 0}, 1.97575},    {4.93e-6, {0, 0, 0, -3, 3}, -1.33069},
    {4.693e-6, {0, 0, 3, -5, 0}, 3.32665},   {4.571e-6, {0, 0, 2, -4, 0}, 4.27086},
    {4.409e-6, {0, 0, 0, -1, 3}, -2.02158},
};

// Answers in radians. Whole turns are dropped before the factor of 360, so the angle stays small:
// 100.0021359 turns a century at t = 1.25 make 125.00267 turns, of which 0.00267 or 0.96° is left.
// Terms in t² go into `atEpoch`.
double Degrees(double atEpoch, double turnsPerCentury, double t) {
    return (atEpoch + 360 * std::fmod(turnsPerCentury * t, 1)) * Deg2Rad;
}

}  // namespace

Vector3D ElementSeriesOrbit::computePosition(double jd) {
    double longitude, latitude, r;
    // Day 2451545, noon on 1 January 2000, gives exactly t = 1.
    Coordinates((jd - 2415020) / 36525, longitude, latitude, r);
    const double x = r * std::cos(latitude);
    // The y axis points to the north of the ecliptic. The minus on z keeps the axes right-handed
    // after the swap.
    return {x * std::cos(longitude), r * std::sin(latitude), -x * std::sin(longitude)};
}

void MercuryOrbit::Coordinates(double t, double& longitude, double& latitude, double& distance) {
    const Anomalies M(t);
    // The sum for the longitude goes in as degrees, just as the table has it; the `dm` of Venus
    // and Mars below is turned into radians first.
    const Perturbations by{.dl = Sum(MercuryLongitude, M), .dr = Sum(MercuryDistance, M)};
    computePlanetCoords(computePlanetElements(t, Mercury), by, longitude, latitude, distance);
}

void VenusOrbit::Coordinates(double t, double& longitude, double& latitude, double& distance) {
    const Anomalies M(t);
    // A slow swing: 2.6227 radians a century make a period of about 240 years.
    const double dm = 0.00077 * std::sin(4.1406 + 2.6227 * t) * Deg2Rad;
    const Perturbations by{
        .dl = Sum(VenusLongitude, M), .dm = dm, .dml = dm, .dr = Sum(VenusDistance, M)};
    computePlanetCoords(computePlanetElements(t, Venus), by, longitude, latitude, distance);
}

void MarsOrbit::Coordinates(double t, double& longitude, double& latitude, double& distance) {
    const Anomalies M(t);
    // Three times Jupiter's anomaly less eight times Mars's plus four times the Earth's. These
    // nearly cancel, so the angle creeps, and its sine and cosine together swing by up to about
    // 0.0147°.
    const double A = 3 * M.M[4] - 8 * M.M[3] + 4 * M.M[2];
    const double dm = -(0.01133 * std::sin(A) + 0.00933 * std::cos(A)) * Deg2Rad;
    const Perturbations by{
        .dl = Sum(MarsLongitude, M), .dm = dm, .dml = dm, .dr = Sum(MarsDistance, M)};
    computePlanetCoords(computePlanetElements(t, Mars), by, longitude, latitude, distance);
}

void EarthOrbit::Coordinates(double t, double& longitude, double& latitude, double& distance) {
    // The Sun's mean longitude. L − M is the longitude of its perigee, and adding the true anomaly
    // `nu` gives its true longitude. Half a turn more, and it is the Earth as seen from the Sun.
    const double L = Degrees(279.69668 + 0.0003025 * t * t, 100.0021359, t);
    const double M = meanAnomalySun(t);
    const double e = 0.016751 - 0.0000418 * t - 0.000000126 * t * t;
    double nu, E;
    anomaly(M, e, nu, E);

    const double A = Degrees(153.23, 62.55209472000015, t), B = Degrees(216.57, 125.1041894, t);
    const double C = Degrees(312.69, 91.56766028, t);
    const double D = Degrees(350.74 - 0.00144 * t * t, 1236.853095, t);
    const double F = (231.19 + 20.2 * t) * Deg2Rad, H = Degrees(353.4, 183.1353208, t);
    // Summed in degrees and converted once, where it joins the longitude.
    const double perturbation = 0.00134 * std::cos(A) + 0.00154 * std::cos(B) +
                                0.002 * std::cos(C) + 0.00179 * std::sin(D) + 0.00178 * std::sin(F);
    longitude = Pfmod(L - M + perturbation * Deg2Rad + nu + pi, 2 * pi);
    // The Earth's own orbit is the plane from which latitudes count.
    latitude = 0;
    // The ellipse and the corrections are in AU up to the last factor, which makes them
    // kilometres.
    distance =
        (1.0000002 * (1 - e * std::cos(E)) + 0.00000543 * std::sin(A) + 0.00001575 * std::sin(B) +
         0.00001627 * std::sin(C) + 0.00003076 * std::cos(D) + 0.00000927 * std::sin(H)) *
        AstroConstants::KmPerAu;
}

void MeanEllipseOrbit::Coordinates(double t, double& longitude, double& latitude,
                                   double& distance) {
    computePlanetCoords(computePlanetElements(t, planet_), {}, longitude, latitude, distance);
}

}  // namespace Corvane::Astronomy::Planets::Theories
