/*
 * Computes the Moon's position from a short series: mean arguments are corrected by small periodic
 * terms, then feed the sums for longitude, latitude and parallax. The parallax yields the
 * distance, and the direction is carried from the ecliptic of date through the equator of date to
 * that of J2000.
 */
#include "astronomy/theories/LunarOrbit.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;

Vector3D LunarOrbit::computePosition(double jd) {
    const double d = jd - 2415020, T = d / 36525;
    // Dropping whole turns keeps the angles small. For d = 41 and a period of 27.32158213 days,
    // 1.5006 turns leave about 180.2° to add.
    const auto mean = [d](double atEpoch, double period) {
        return atEpoch + 360 * std::fmod(d / period, 1);
    };
    const auto sinDeg = [](double degrees) { return std::sin(degrees * Deg2Rad); };

    // Mean arguments in degrees: anomalies of Sun and Moon, elongation, node, argument of latitude,
    // longitude.
    double M = mean(358.475833, 365.2596407) - T * T * (0.00015 + 0.0000033 * T);
    double M1 = mean(296.104608, 27.55455094) + T * T * (0.009192 + 0.0000144 * T);
    double D = mean(350.737486, 29.53058868) - T * T * (0.001436 - 0.0000019 * T);
    // The negative period makes the node run backwards.
    const double node = mean(259.183275, -6798.363307) + T * T * (0.002078 + 0.0000022 * T);
    double F = mean(11.250889, 27.21222039) - T * T * (0.003211 + 0.0000003 * T);
    double L = mean(270.434164, 27.32158213) - T * T * (0.001133 - 0.0000019 * T);

    const double s1 = sinDeg(51.2 + 20.2 * T);
    const double s2 = 0.003964 * sinDeg(346.56 + 132.87 * T - 0.0091731 * T * T);
    const double nodeAndMore = node + 275.05 - 2.3 * T;
    L += 0.000233 * s1 + s2 + 0.001964 * sinDeg(node);
    M += -0.001778 * s1;
    M1 += 0.000817 * s1 + s2 + 0.002541 * sinDeg(node);
    D += 0.002011 * s1 + s2 + 0.001964 * sinDeg(node);
    F += s2 - 0.024691 * sinDeg(node) - 0.004328 * sinDeg(nodeAndMore);
    // Scales the term in M: 1 at T = 0, about 0.9975 at T = 1.
    const double e = 1 - 0.002495 * T - 0.00000752 * T * T;

    // These four are used in radians from here on; L and node stay in degrees until they are used.
    M *= Deg2Rad;
    M1 *= Deg2Rad;
    D *= Deg2Rad;
    F *= Deg2Rad;
    using std::cos, std::sin;
    const double longitude = L + 6.28875 * sin(M1) + 1.27402 * sin(2 * D - M1) +
                             0.658309 * sin(2 * D) + 0.213616 * sin(2 * M1) -
                             0.185596 * e * sin(M) - 0.114336 * sin(2 * F);
    const double latitude =
        (5.12819 * sin(F) + 0.280606 * sin(M1 + F) + 0.277693 * sin(M1 - F) +
         0.173238 * sin(2 * D - F)) *
        (1 - 0.0004664 * cos(node * Deg2Rad) - 0.0000754 * cos(nodeAndMore * Deg2Rad));
    const double parallax = 0.950724 + 0.051818 * cos(M1) + 0.009531 * cos(2 * D - M1) +
                            0.007843 * cos(2 * D) + 0.002824 * cos(2 * M1);
    // The mean parallax of 0.950724° alone gives about 384,400 km.
    const double r = 6378.14 / sin(parallax * Deg2Rad);

    double ra, dec;
    EclipticToEquatorial(T, latitude * Deg2Rad, Pfmod(longitude * Deg2Rad, 2 * std::numbers::pi),
                         ra, dec);
    EpochConvert(jd, AstroConstants::J2000, ra, dec, ra, dec);
    // These axes are equatorial, whereas the override in LunarElp82Orbit returns ecliptic ones.
    return {r * cos(dec) * cos(ra), r * sin(dec), -r * cos(dec) * sin(ra)};
}

}  // namespace Corvane::Astronomy::Planets::Theories
