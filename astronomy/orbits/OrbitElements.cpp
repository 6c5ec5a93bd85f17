// The classical elements and helpers of Orbit.

#include <array>
#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/orbits/Orbit.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::MathEx::Deg2Rad;
using std::numbers::pi;

namespace {

constexpr double ArcSecond = Deg2Rad / 3600;

// Keeps the sign: 415.2 gives 0.2 and −1.25 gives −0.25. Dropping whole turns before the factor
// 360 keeps the angles small.
double Fraction(double x) {
    return x - std::trunc(x);
}

/// Coefficients of 1, t, t² and t³.
using Polynomial = std::array<double, 4>;

double Evaluate(const Polynomial& c, double t) {
    return c[0] + t * (c[1] + t * (c[2] + t * c[3]));
}

// Evaluate() suits these polynomials except the longitude, whose linear term must first lose its
// whole turns and be multiplied by 360.
struct MeanElements {
    Polynomial longitude;  // degrees, but the second one is in turns per century
    Polynomial perihelion, eccentricity, inclination, node;
    double semiMajorAxis, angularDiameter, magnitude;
};

// Mean elements from 1900 in the order of Orbit::Planet.
constexpr MeanElements gElements[] = {
    {{178.179078, 415.2057519, 0.0003011, 0},
     {75.899697, 1.5554889, 0.0002947, 0},
     {0.20561421, 2.046e-5, 3e-8, 0},
     {7.002881, 0.0018608, -1.83e-5, 0},
     {47.145944, 1.1852083, 0.0001739, 0},
     0.3870986,
     6.74,
     -0.42},
    {{342.767053, 162.5533664, 0.0003097, 0},
     {130.163833, 1.4080361, -0.0009764, 0},
     {0.00682069, -4.774e-5, 9.1e-8, 0},
     {3.393631, 0.0010058, -1e-6, 0},
     {75.779647, 0.89985, 0.00041, 0},
     0.7233316,
     16.92,
     -4.4},
    {{293.737334, 53.17137642, 0.0003107, 0},
     {334.218203, 1.8407584, 0.0001299, -1.19e-6},
     {0.0933129, 9.2064e-5, 7.7e-8, 0},
     {1.850333, -0.000675, 1.26e-5, 0},
     {48.786442, 0.7709917, -1.4e-6, -5.33e-6},
     1.5236883,
     9.36,
     -1.52},
    {{238.049257, 8.434172183, 0.0003347, -1.65e-6},
     {12.720972, 1.6099617, 0.00105627, -3.43e-6},
     {0.04833475, 0.00016418, -4.676e-7, -1.7e-9},
     {1.308736, -0.0056961, 3.9e-6, 0},
     {99.443414, 1.01053, 0.00035222, -8.51e-6},
     5.202561,
     196.74,
     -9.4},
    {{266.564377, 3.398638567, 0.0003245, -5.8e-6},
     {91.098214, 1.9584158, 0.00082636, 4.61e-6},
     {0.05589232, -0.0003455, -7.28e-7, 7.4e-10},
     {2.492519, -0.0039189, -1.549e-5, 4e-8},
     {112.790414, 0.8731951, -0.00015218, -5.31e-6},
     9.554747,
     165.6,
     -8.88},
    {{244.19747, 1.194065406, 0.000316, -6e-7},
     {171.548692, 1.4844328, 0.0002372, -6.1e-7},
     {0.0463444, -2.658e-5, 7.7e-8, 0},
     {0.772464, 0.0006253, 3.95e-5, 0},
     {73.477111, 0.4986678, 0.0013117, 0},
     19.21814,
     65.8,
     -7.19},
    {{84.457994, 0.6107942056, 0.0003205, -6e-7},
     {46.727364, 1.4245744, 0.00039082, -6.05e-7},
     {0.00899704, 6.33e-6, -2e-9, 0},
     {1.779242, -0.0095436, -9.1e-6, 0},
     {130.681389, 1.098935, 0.00024987, -4.718e-6},
     30.10957,
     62.2,
     -6.87},
    {{95.3113544, 0.3980332167, 0, 0},
     {224.017, 0, 0, 0},
     {0.25515, 0, 0, 0},
     {17.1329, 0, 0, 0},
     {110.191, 0, 0, 0},
     39.8151,
     8.2,
     -1.0},
};

}  // namespace

// Not reduced to one turn, and it may be negative; anomaly() takes out the whole turns.
double Orbit::PlanetElements::MeanAnomaly() const {
    return (meanLongitude - perihelion) * Deg2Rad;
}

// For Mercury at t = 1 the linear term is 415.2057519 turns, of which 0.2057519 or 74.0707° count;
// with 178.1791° and the small square term the longitude is 252.2501°. The factor of the daily
// motion is 360 / 36525, which makes 4.0924° per day of the same coefficient.
Orbit::PlanetElements Orbit::computePlanetElements(double t, Planet planet) {
    // The enumerator is the index, so the table and Orbit::Planet must keep the same order.
    const MeanElements& E = gElements[planet];
    const Polynomial& L = E.longitude;
    return {
        .meanLongitude =
            Pfmod(L[0] + 360 * Fraction(L[1] * t) + L[2] * t * t + L[3] * t * t * t, 360),
        .dailyMotion = 0.009856263 * L[1] + (L[2] + L[3]) / 36525,
        .perihelion = Evaluate(E.perihelion, t),
        .eccentricity = Evaluate(E.eccentricity, t),
        .inclination = Evaluate(E.inclination, t),
        .ascendingNode = Evaluate(E.node, t),
        .semiMajorAxis = E.semiMajorAxis,
        .angularDiameter = E.angularDiameter,
        .magnitude = E.magnitude,
    };
}

// Solves the perturbed ellipse in its own plane, then tilts it by the inclination and turns it by
// the node. The corrections come in mixed units: dl is in degrees and is converted here, while dm,
// dml and dhl are added as radians.
void Orbit::computePlanetCoords(const PlanetElements& p, const Perturbations& by, double& eclLong,
                                double& eclLat, double& distance) {
    const double e = p.eccentricity + by.ds;
    double nu, E;
    anomaly(p.MeanAnomaly() + by.dm, e, nu, E);
    const double r = (1 - e * e) * (p.semiMajorAxis + by.da) / (1 + e * std::cos(nu)) + by.dr;
    const double node = p.ascendingNode * Deg2Rad, i = p.inclination * Deg2Rad;
    // Angle from the ascending node to the planet. The shift dm has already gone into nu through
    // the mean anomaly, so it is taken off again here and the shift of the mean longitude, dml,
    // counts instead.
    const double u = by.dml - by.dm + nu + p.perihelion * Deg2Rad - node;
    eclLat = std::asin(std::sin(u) * std::sin(i)) + by.dhl;
    // The arctangent covers only half a turn, so π is added where cos(u) is negative: with no
    // inclination, u = 120° gives −60° and then 120°. The node is added after that, since u starts
    // from it.
    eclLong = Pfmod(by.dl * Deg2Rad + node + std::atan(std::sin(u) * std::cos(i) / std::cos(u)) +
                        (std::cos(u) < 0 ? pi : 0),
                    2 * pi);
    distance = r * AstroConstants::KmPerAu;
}

// x[1] to x[3] are reduced to one turn. The last two are built from them and may be negative or
// exceed a turn, which doesn't matter to sines and cosines.
void Orbit::AuxJSun(double t, double (&x)[6]) {
    x[0] = t / 5 + 0.1;
    x[1] = Pfmod(4.14473 + 52.9691 * t, 2 * pi);
    x[2] = Pfmod(4.641118 + 21.32991 * t, 2 * pi);
    x[3] = Pfmod(4.250177 + 7.478172 * t, 2 * pi);
    x[4] = 5 * x[2] - 2 * x[1];
    x[5] = 2 * x[1] - 6 * x[2] + 3 * x[3];
}

double Orbit::meanAnomalySun(double t) {
    return (358.47583 + 360 * Fraction(99.99736042 * t) - t * t * (1.5e-4 + 3.3e-6 * t)) * Deg2Rad;
}

// Solves Kepler's equation by Newton's method, starting from E = M. It needs an eccentricity from
// 0 to below 1, as the root at the end divides by 1 − e. Both results are in radians.
void Orbit::anomaly(double meanAnomaly, double eccentricity, double& trueAnomaly,
                    double& eccentricAnomaly) {
    const double e = eccentricity, M = std::fmod(meanAnomaly, 2 * pi);
    double E = M;
    for (int i = 0; i < 20; ++i) {
        const double residual = E - e * std::sin(E) - M;
        // About a millionth of a degree. The loop ends after 20 steps even if this isn't reached.
        if (std::abs(residual) <= 1.745e-8)
            break;
        E -= residual / (1 - e * std::cos(E));
    }
    eccentricAnomaly = E;
    // Lies between −π and π, so it can be a turn away from E: with e = 0.1 and M = 6, E is about
    // 5.969 but the true anomaly about −0.347.
    trueAnomaly = 2 * std::atan(std::sqrt((1 + e) / (1 - e)) * std::tan(E / 2));
}

// Meant for a positive y. For a negative x one more period is added than fits into |x|: −370 with
// 360 gives 2 · 360 − 370 = 350.
double Orbit::Pfmod(double x, double y) {
    const double a = std::floor(std::abs(x / y));
    return x >= 0 ? x - a * y : (a + 1) * y + x;
}

// The polynomial in t is in arcseconds, hence the 3600: at t = 1 it is 46.849″, which leaves
// 23.43928°.
double Orbit::Obliquity(double t) {
    return (23.45229444 - (46.845 * t + 0.0059 * t * t - 0.00181 * t * t * t) / 3600) * Deg2Rad;
}

// The fast angles have rates in turns per century, so Fraction() strips their whole turns before
// the conversion to degrees; the slow square terms are in degrees already.
void Orbit::Nutation(double t, double& deps, double& dpsi) {
    const double T2 = t * t;
    // Node of the Moon, mean longitudes and mean anomalies of Sun and Moon.
    const double node = (259.183 + 0.002078 * T2 - 360 * Fraction(5.372616667 * t)) * Deg2Rad;
    const double L = (279.697 + 0.000303 * T2 + 360 * Fraction(100.0021358 * t)) * Deg2Rad;
    const double L1 = (270.434 - 0.001133 * T2 + 360 * Fraction(1336.855231 * t)) * Deg2Rad;
    const double M = (358.476 - 0.00015 * T2 + 360 * Fraction(99.99736056000026 * t)) * Deg2Rad;
    const double M1 = (296.105 + 0.009192 * T2 + 360 * Fraction(1325.552359 * t)) * Deg2Rad;

    using std::cos, std::sin;
    dpsi = -(17.2327 + 0.01737 * t) * sin(node) - (1.2729 + 0.00013 * t) * sin(2 * L) +
           0.2088 * sin(2 * node) - 0.2037 * sin(2 * L1) + (0.1261 - 0.00031 * t) * sin(M) +
           0.0675 * sin(M1) - (0.0497 - 0.00012 * t) * sin(2 * L + M) -
           0.0342 * sin(2 * L1 - node) - 0.0261 * sin(2 * L1 + M1) + 0.0214 * sin(2 * L - M) -
           0.0149 * sin(2 * L - 2 * L1 + M1) + 0.0124 * sin(2 * L - node) +
           0.0114 * sin(2 * L1 - M1);
    deps = (9.21 + 0.00091 * t) * cos(node) + (0.5522 - 0.00029 * t) * cos(2 * L) -
           0.0904 * cos(2 * node) + 0.0884 * cos(2 * L1) + 0.0216 * cos(2 * L + M) +
           0.0183 * cos(2 * L1 - node) + 0.0113 * cos(2 * L1 + M1) - 0.0093 * cos(2 * L - M) -
           0.0066 * cos(2 * L - node);
    // Until here both sums are in arcseconds.
    dpsi *= ArcSecond;
    deps *= ArcSecond;
}

// The latitude comes before the longitude, the reverse of the order in which computePlanetCoords
// hands them out; both are doubles, so a swap compiles.
void Orbit::EclipticToEquatorial(double, double fEclLat, double fEclLon, double& RA, double& dec) {
    double deps, dpsi;
    Nutation(0, deps, dpsi);
    // The constant is Obliquity(0) in radians. Only the nutation in obliquity is used, not the one
    // in longitude.
    const double epsilon = 0.4093197551251597 + deps;
    const double c = std::cos(epsilon), s = std::sin(epsilon);
    double cosLat = std::cos(fEclLat);
    // Keeps the division below finite at the poles of the ecliptic.
    if (std::abs(cosLat) < 1e-20)
        cosLat = 1e-20;
    dec = std::asin(c * std::sin(fEclLat) + s * cosLat * std::sin(fEclLon));
    const double cosLon = std::cos(fEclLon);
    const double tangent = (c * std::sin(fEclLon) - s * std::sin(fEclLat) / cosLat) / cosLon;
    // The cosines of right ascension and of ecliptic longitude share their sign, so cosLon picks
    // the half turn: longitude 180° at latitude 0 gives an arctangent of 0 and a right ascension
    // of 180°.
    RA = Pfmod(std::atan(tangent) + (cosLon < 0 ? pi : 0), 2 * pi);
}

// Precession as three rotations by zeta, theta and z. T places the starting equinox in centuries
// from J2000, and tau is the span to the new one, negative when going back. Equal dates make all
// three angles 0 and leave the direction as it was.
void Orbit::EpochConvert(double jdFrom, double jdTo, double a0, double d0, double& a, double& d) {
    const double T = (jdFrom - AstroConstants::J2000) / 36525, tau = (jdTo - jdFrom) / 36525;
    const double rate = 2306.2181 + 1.39656 * T - 0.000139 * T * T;
    const double zeta = (rate + (0.30188 - 0.000344 * T + 0.017998 * tau) * tau) * tau * ArcSecond;
    const double z = (rate + (1.09468 + 0.000066 * T + 0.018203 * tau) * tau) * tau * ArcSecond;
    const double theta = (2004.3109 - 0.8533 * T - 0.000217 * T * T -
                          (0.42665 + 0.000217 * T + 0.041833 * tau) * tau) *
                         tau * ArcSecond;
    const double A = a0 + zeta;
    // The sum isn't reduced to one turn, so the right ascension can come out negative.
    a = z + std::atan2(std::cos(d0) * std::sin(A), std::cos(theta) * std::cos(d0) * std::cos(A) -
                                                       std::sin(theta) * std::sin(d0));
    d = std::asin(std::sin(theta) * std::cos(d0) * std::cos(A) + std::cos(theta) * std::sin(d0));
}

}  // namespace Corvane::Astronomy::Planets::Theories
