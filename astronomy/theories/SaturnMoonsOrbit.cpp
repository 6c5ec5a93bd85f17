/*
 * Turns a Julian date into a moon's place around Saturn, in km, with y towards the pole of
 * Saturn's equator. Mimas to Dione get longitudes already referred to the equator and go straight
 * to SaturnMoonPosition; from Rhea outwards the elements are ecliptic, and OuterMoonPosition has
 * OuterSaturnMoonParams convert them first. ComputeSaturnianElements supplies the shared times and
 * angles, except to Phoebe, which counts days from an epoch of its own. The functions keep no
 * state between calls. Angles aren't brought back into one turn, which works because they enter
 * sines and cosines at whole multiples only.
 */
#include "astronomy/theories/SaturnMoonsOrbit.h"

#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/MathEx.h"

// Letters are those of the book: lam longitude, e eccentricity, M mean anomaly, Om node, W* angles
// of Sun, Titan and Saturn.
namespace Corvane::Astronomy::Planets::Theories::SaturnMoonsOrbit {

using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;
using MathLib::MathEx::Rad2Deg;

namespace {

double sinD(double degrees) {
    return std::sin(degrees * Deg2Rad);
}
double cosD(double degrees) {
    return std::cos(degrees * Deg2Rad);
}
// Runs from −180 to 180. With both arguments zero it still returns a number, so a zero
// eccentricity or tilt leaves a usable direction.
double atan2D(double y, double x) {
    return std::atan2(y, x) * Rad2Deg;
}

/// Mean longitude and longitude of perisaturnium in the ecliptic.
Vector3D OuterMoonPosition(double a, double e, double i, double node, double longitude,
                           double perisaturnium) {
    double lam, gam, r, w;
    OuterSaturnMoonParams(a, e, i, node, longitude - perisaturnium, longitude, lam, gam, r, w);
    // The two calls order their values differently: distance before node above, node before
    // distance here. All are doubles, so the compiler wouldn't notice a swap.
    return SaturnMoonPosition(lam, gam, w, r);
}

}  // namespace

SaturnianElements ComputeSaturnianElements(double jd) {
    SaturnianElements elements{};
    // References into elements, so the assignments below fill the struct that is returned; t[0]
    // keeps the zero from the braces.
    auto& [t, W] = elements;
    t[1] = jd - 2411093.0;
    t[2] = t[1] / 365.25;
    // A calendar year, not a span: at 2433282.423 it is 1950, which makes W[0] 5.095 · 83.61 =
    // 425.99 degrees.
    t[3] = (jd - 2433282.423) / 365.25 + 1950;
    t[4] = jd - 2411368.0;
    t[5] = t[4] / 365.25;
    t[6] = jd - 2415020.0;
    // t[7] and t[11] count centuries, the other quotients years and the plain differences days; a
    // rate must fit the entry it is multiplied by.
    t[7] = t[6] / 36525;
    t[8] = t[6] / 365.25;
    t[9] = (jd - 2442000.5) / 365.25;
    t[10] = jd - 2409786.0;
    t[11] = t[10] / 36525;
    W[0] = 5.095 * (t[3] - 1866.39);
    W[1] = 74.4 + 32.39 * t[2];
    W[2] = 134.3 + 92.62 * t[2];
    W[3] = 42 - 0.5118 * t[5];
    W[4] = 276.59 + 0.5118 * t[5];
    // A turn takes 360 / 1222.1136 centuries, or 29.46 years, the length of Saturn's year.
    W[5] = 267.2635 + 1222.1136 * t[7];
    W[6] = 175.4762 + 1221.5515 * t[7];
    W[7] = 2.4891 + 0.002435 * t[7];
    W[8] = 113.35 - 0.2597 * t[7];
    return elements;
}

// Turns the moon by u within its orbit, tilts the orbit by gam and turns it by psi about the pole.
// The x axis points to SatAscendingNode and longitudes grow towards −z: with gam = 0 and lam =
// 258.8112, 90 degrees past that node, the result is (0, 0, −r) times SaturnRadius.
Vector3D SaturnMoonPosition(double lam, double gam, double Om, double r) {
    const double u = lam - Om, psi = Om - SatAscendingNode;
    return Vector3D(cosD(u) * cosD(psi) - sinD(u) * sinD(psi) * cosD(gam), sinD(u) * sinD(gam),
                    -(sinD(u) * cosD(psi) * cosD(gam) + cosD(u) * sinD(psi))) *
           (SaturnRadius * r);
}

// Solves the spherical triangle between ecliptic, Saturn's equator and the moon's orbit. The
// results are what SaturnMoonPosition takes: w is the orbit's node on the equator, and r stays in
// Saturn's radii.
void OuterSaturnMoonParams(double a, double e, double i, double Om_, double M, double lam_,
                           double& lam, double& gam, double& r, double& w) {
    const double s = sinD(SatTilt), c = cosD(SatTilt), node = Om_ - SatAscendingNode;
    const double e2 = e * e, e3 = e2 * e, e4 = e3 * e, e5 = e4 * e;
    // The equation of the centre, true minus mean anomaly, as a series cut off after e⁵, so it
    // suits small eccentricities only. For e = 0.16326 and M = 90 it gives 18.4 degrees.
    const double C = ((2 * e - e3 / 4 + 0.0520833333 * e5) * sinD(M) +
                      (1.25 * e2 - 0.458333333 * e4) * sinD(2 * M) +
                      (1.083333333 * e3 - 0.671875 * e5) * sinD(3 * M) +
                      1.072917 * e4 * sinD(4 * M) + 1.142708 * e5 * sinD(5 * M)) *
                     Rad2Deg;
    // a1 and a2 are the sine of the tilt against the equator, split by direction. An orbit with i
    // = SatTilt and its node at SatAscendingNode makes both vanish; one in the ecliptic, i = 0,
    // gives gam = SatTilt.
    const double a1 = sinD(i) * sinD(node);
    const double a2 = c * sinD(i) * cosD(node) - s * cosD(i);
    const double phi = atan2D(a1, a2);
    const double chi = atan2D(s * sinD(node), c * sinD(i) - s * cosD(i) * cosD(node));
    // Moves the count from the ecliptic to the equator: lam − w comes to lam_ + C − Om_ − chi, the
    // moon's distance from the node on the equator, measured along its orbit.
    lam = lam_ + C + phi - node - chi;
    gam = std::asin(std::hypot(a1, a2)) * Rad2Deg;
    r = a * (1 - e2) / (1 + e * cosD(M + C));
    w = phi + SatAscendingNode;
}

Vector3D MimasOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    // W[0] takes 360 / 5.095 = 70.7 years for a turn. The same angle appears with the opposite
    // sign in TethysOrbit, since the two moons pull each other to and fro.
    const double L = 127.64 + 381.994497 * t[1] - 43.57 * sinD(W[0]) - 0.72 * sinD(3 * W[0]) -
                     0.02144 * sinD(5 * W[0]);
    const double M = L - (106.1 + 365.549 * t[2]);
    const double C = 2.18287 * sinD(M) + 0.025988 * sinD(2 * M) + 0.00043 * sinD(3 * M);
    return SaturnMoonPosition(L + C, 1.563, 54.5 - 365.072 * t[2],
                              3.06879 / (1 + 0.01905 * cosD(M + C)));
}

Vector3D EnceladusOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    // W[1] and W[2] return in DioneOrbit with opposite signs, as the two moons disturb each other.
    const double L = 200.317 + 262.7319002 * t[1] + 0.25667 * sinD(W[1]) + 0.20883 * sinD(W[2]);
    const double M = L - (309.107 + 123.44121 * t[2]);
    // 0.55577 is twice the eccentricity 0.00485 in degrees, so this line and the divisor below
    // belong together and must change together.
    const double C = 0.55577 * sinD(M) + 0.00168 * sinD(2 * M);
    return SaturnMoonPosition(L + C, 0.0262, 348 - 151.95 * t[2],
                              3.94118 / (1 + 0.00485 * cosD(M + C)));
}

Vector3D TethysOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    const double L = 285.306 + 190.69791226 * t[1] + 2.063 * sinD(W[0]) + 0.03409 * sinD(3 * W[0]) +
                     0.001015 * sinD(5 * W[0]);
    // The orbit counts as a circle: no equation of the centre, and a constant distance of 4.880998
    // · 60330 = 294471 km.
    return SaturnMoonPosition(L, 1.0976, 111.33 - 72.2441 * t[2], 4.880998);
}

Vector3D DioneOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    const double L = 254.712 + 131.53493193 * t[1] - 0.0215 * sinD(W[1]) - 0.01733 * sinD(W[2]);
    const double M = L - (174.8 + 30.82 * t[2]);
    const double C = 0.24717 * sinD(M) + 0.00033 * sinD(2 * M);
    return SaturnMoonPosition(L + C, 0.0139, 232 - 30.27 * t[2],
                              6.24871 / (1 + 0.002157 * cosD(M + C)));
}

Vector3D RheaOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    const double p = 342.7 + 10.057 * t[2];
    // The eccentricity is the sum of two arrows, one turning with p and one of length 0.001 along
    // W[4], the angle Titan's perisaturnium swings about. Its length therefore stays between
    // 0.000735 and 0.001265.
    const double a1 = 0.000265 * sinD(p) + 0.001 * sinD(W[4]);
    const double a2 = 0.000265 * cosD(p) + 0.001 * cosD(W[4]);
    const double N = 345 - 10.057 * t[2];
    const double lam = 359.244 + 79.6900472 * t[1] + 0.086754 * sinD(N);
    const double i = 28.0362 + 0.346898 * cosD(N) + 0.0193 * cosD(W[3]);
    // The node swings wider than the inclination because a sideways shift of the pole is divided
    // by the sine of the tilt: 0.346898 / sin 28.0817° = 0.736936.
    const double node = 168.8034 + 0.736936 * sinD(N) + 0.041 * sinD(W[3]);
    return OuterMoonPosition(8.725924, std::hypot(a1, a2), i, node, lam, atan2D(a1, a2));
}

Vector3D TitanOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    const double L = 261.1582 + 22.57697855 * t[4] + 0.074025 * sinD(W[3]);
    const double i1 = 27.45141 + 0.295999 * cosD(W[3]);
    const double node1 = 168.66925 + 0.628808 * sinD(W[3]);
    // Relates Titan's orbit to the plane with inclination W[7] and node W[8]: s is the sine of the
    // angle between them, psi the arc along Titan's orbit from its ecliptic node to their
    // crossing.
    const double a1 = sinD(W[7]) * sinD(node1 - W[8]);
    const double a2 = cosD(W[7]) * sinD(i1) - sinD(W[7]) * cosD(i1) * cosD(node1 - W[8]);
    const double psi = atan2D(a1, a2), s = std::hypot(a1, a2);

    // peri depends on g and g on peri, so they are solved by repetition. A pass shrinks the error
    // to at most 0.37515 · 2 · π/180 = 0.013 of itself, which leaves about a millionth of a degree
    // after three. g comes last in the pass because e1 needs the value that belongs to the final
    // peri.
    double g = W[4] - node1 - psi, peri = 0;
    for (int pass = 0; pass < 3; ++pass) {
        peri = W[4] + 0.37515 * (sinD(2 * g) - sinD(205.7246));
        g = peri - node1 - psi;
    }
    const double e1 = 0.029092 + 0.00019048 * (cosD(2 * g) - cosD(205.7246));
    const double q = 2 * (W[5] - peri);
    const double b1 = sinD(i1) * sinD(node1 - W[8]);
    const double b2 = cosD(W[7]) * sinD(i1) * cosD(node1 - W[8]) - sinD(W[7]) * cosD(i1);
    const double theta = atan2D(b1, b2) + W[8];
    const double e = e1 + 0.002778797 * e1 * cosD(q);
    const double p = peri + 0.159215 * sinD(q);
    const double u = 2 * W[5] - 2 * theta + psi;
    const double eSaturn = 0.05589 - 0.000346 * t[7];
    const double h = 0.9375 * e1 * e1 * sinD(q) + 0.1875 * s * s * sinD(2 * (W[5] - theta));
    const double lam =
        L - 0.254744 * (eSaturn * sinD(W[6]) + 0.75 * eSaturn * eSaturn * sinD(2 * W[6]) + h);
    const double i = i1 + 0.031843 * s * cosD(u);
    // i1 stays between 27.15 and 27.75 degrees, so the division by its sine can't fail.
    const double node = node1 + 0.031843 * s * sinD(u) / sinD(i1);
    return OuterMoonPosition(20.216193, e, i, node, lam, p);
}

Vector3D HyperionOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    const double eta = 92.39 + 0.5621071 * t[6], zeta = 148.19 - 19.18 * t[8];
    const double theta = 184.8 - 35.41 * t[9], theta1 = theta - 7.5;
    const double as = 176 + 12.22 * t[8], bs = 8 + 24.44 * t[8], cs = bs + 5;
    // The mean perisaturnium, without the swings added to p below; phi is built on this one. It
    // goes backwards 18.67 degrees a year, close to four times Hyperion's daily motion less three
    // times Titan's: 67.6798 − 67.7309 = −0.0512 a day.
    const double peri = 68.898 - 18.67088 * t[8], phi = 2 * (peri - W[5]);
    const double chi = 94.9 - 2.292 * t[8];

    const double a =
        24.50601 - 0.08686 * cosD(eta) - 0.00166 * cosD(zeta + eta) + 0.00175 * cosD(zeta - eta);
    const double e = 0.103458 - 0.004099 * cosD(eta) - 0.000167 * cosD(zeta + eta) +
                     0.000235 * cosD(zeta - eta) + 0.02303 * cosD(zeta) - 0.00212 * cosD(2 * zeta) +
                     0.000151 * cosD(3 * zeta) + 0.00013 * sinD(phi);
    const double p = peri + 0.15648 * sinD(chi) - 0.4457 * sinD(eta) - 0.2657 * sinD(zeta + eta) -
                     0.3573 * sinD(zeta - eta) - 12.872 * sinD(zeta) + 1.668 * sinD(2 * zeta) -
                     0.2419 * sinD(3 * zeta) - 0.07 * sinD(phi);
    const double lam = 177.047 + 16.91993829 * t[6] + 0.15648 * sinD(chi) + 9.142 * sinD(eta) +
                       0.007 * sinD(2 * eta) - 0.014 * sinD(3 * eta) + 0.2275 * sinD(zeta + eta) +
                       0.2112 * sinD(zeta - eta) - 0.26 * sinD(zeta) - 0.0098 * sinD(2 * zeta) -
                       0.013 * sinD(as) + 0.017 * sinD(bs) - 0.0303 * sinD(phi);
    const double i = 27.3347 + 0.643486 * cosD(chi) + 0.315 * cosD(W[3]) + 0.018 * cosD(theta) -
                     0.018 * cosD(cs);
    const double node = 168.6812 + 1.40136 * cosD(chi) + 0.68599 * sinD(W[3]) - 0.0392 * sinD(cs) +
                        0.0366 * sinD(theta1);
    return OuterMoonPosition(a, e, i, node, lam, p);
}

Vector3D IapetusOrbit::computePosition(double jd) {
    const auto [t, W] = ComputeSaturnianElements(jd);
    // T counts from the epoch of t[10], t[7] from that of t[6]; the terms below use both, so the
    // two can't be exchanged.
    const double T = t[11];
    const double l = 76.3852 + 4.53795125 * t[10], peri = 352.91 + 11.71 * T;
    const double node1 = 143.198 + T * (-3.919 + T * (0.116 + T * 0.008));
    const double i1 = 18.4602 + T * (-0.9518 + T * (-0.072 + T * 0.0054));
    const double e0 = 0.028298 + 0.001156 * T;
    const double theta0 = 4.367 - 0.195 * t[7], nu = 91.796 + 0.562 * t[7];
    const double f = W[5] - nu, g1 = f + nu - (146.819 - 3.198 * t[7]);
    const double ls = 60.47 + 1.521 * t[7], i0 = peri - node1 - theta0;
    const double M0 = l - peri, gs = peri - node1 - ls;
    // Repeats the constants of L in TitanOrbit; a change there belongs here too. W[4] drops out
    // again in lT + gT.
    const double lT = 261.1582 + 22.57697855 * t[4] - W[4];
    const double gT = W[4] - (205.055 - 2.091 * t[7]);
    // Iapetus's longitude less Titan's, apart from slow terms: it turns 22.577 − 4.538 = 18.039
    // degrees a day, once in about 20 days, and moves a by up to 0.058222 radii, or 3513 km.
    const double psi = M0 + gs - (lT + gT);

    const double a = 58.935028 + 0.004638 * cosD(2 * (M0 + i0 - g1)) + 0.058222 * cosD(psi);
    const double e = e0 - 0.0014097 * cosD(gs - gT) + 0.0003733 * cosD(2 * g1 - 2 * i0) +
                     0.000118 * cosD(M0 + 2 * i0 - 2 * g1) + 0.0002408 * cosD(M0) +
                     0.0002849 * cosD(M0 + psi) + 0.000619 * cosD(lT + gT - gs);
    // These are the partners of the cosine terms in e: 0.0014097 radians are 0.08077 degrees.
    // Dividing by the eccentricity turns a sideways shift into an angle, here 0.08077 / 0.028298 =
    // 2.85 degrees at T = 0.
    const double p = peri + (0.08077 * sinD(gs - gT) + 0.02139 * sinD(2 * g1 - 2 * i0) -
                             0.00676 * sinD(M0 + 2 * i0 - 2 * g1) + 0.0138 * sinD(M0) +
                             0.01632 * sinD(M0 + psi) + 0.03547 * sinD(lT + gT - gs)) /
                                e0;
    const double lam = l - 0.04299 * sinD(psi) - 0.00789 * sinD(2 * (M0 + i0 - g1)) -
                       0.06312 * sinD(f) - 0.00295 * sinD(2 * f) - 0.02231 * sinD(2 * g1) +
                       0.0065 * sinD(theta0 + 2 * g1);
    const double sum = ls + gT + M0 + gs + lT;
    const double i =
        i1 + 0.04204 * cosD(theta0 + 2 * g1) + 0.00235 * cosD(sum) + 0.0036 * cosD(ls + psi);
    const double node =
        node1 + (0.04204 * sinD(theta0 + 2 * g1) + 0.00235 * sinD(sum) + 0.00358 * sinD(ls + psi)) /
                    sinD(i1);
    return OuterMoonPosition(a, e, i, node, lam, p);
}

Vector3D PhoebeOrbit::computePosition(double jd) {
    const double d = jd - 2433282.5, years = d / 365.25;
    const double L = 277.872 - 0.6541068 * d - 90;
    // The distance, some 12.95 million km, is divided into 214.7 radii because SaturnMoonPosition
    // multiplies by SaturnRadius again.
    return OuterMoonPosition(AstroConstants::AUtoKilometers(0.0865752f) / SaturnRadius, 0.16326,
                             173.949 - 0.02 * years, 245.998 - 0.41353 * years, L,
                             280.165 - 0.19586 * years);
}

}  // namespace Corvane::Astronomy::Planets::Theories::SaturnMoonsOrbit
