/*
 * Places the four Galilean moons by summing sines and cosines whose arguments are linear
 * combinations of the entries of one angle vector. The constexpr operators turn written formulas
 * into rows of factors, so that at run time an argument is a plain dot product. For a date, the
 * mean elements fill the vector; the longitude series must run first, because its result is
 * written back into the vector before the latitude and radius series are summed. The three sums
 * then become a position in km.
 */
#include "astronomy/theories/JupiterMoonsOrbit.h"

#include <array>
#include <cmath>
#include <span>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories::JupiterMoonsOrbit {

using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;

namespace {

// A term's argument is a sum of multiples of these angles, written as it stands in the books:
// 2 * (l1 - l2) + phi.
enum Angle {
    // The order is bound to the list in computePosition, which fills the angles by position.
    L1,
    L2,
    L3,
    L4,
    P1,
    P2,
    P3,
    P4,
    W1,
    W2,
    W3,
    W4,
    Phi,
    Psi,
    AnomalyG,
    AnomalyGp,
    Perihelion,
    Longitude,
    Sigma,
    // Its angle is set to 1, so a constant phase can be stored as a factor like the others.
    One,
    Angles
};
using Argument = std::array<double, Angles>;

constexpr Argument Only(Angle angle, double factor = 1) {
    Argument argument{};
    argument[angle] = factor;
    return argument;
}
constexpr Argument operator*(double factor, Argument a) {
    for (double& x : a)
        x *= factor;
    return a;
}
constexpr Argument operator+(Argument a, const Argument& b) {
    for (int i = 0; i < Angles; ++i)
        a[i] += b[i];
    return a;
}
constexpr Argument operator-(const Argument& a, const Argument& b) {
    return a + -1 * b;
}

struct Term {
    double amplitude;
    Argument argument;
};

constexpr Argument l1 = Only(L1), l2 = Only(L2), l3 = Only(L3), l4 = Only(L4);
constexpr Argument p1 = Only(P1), p2 = Only(P2), p3 = Only(P3), p4 = Only(P4);
constexpr Argument w1 = Only(W1), w2 = Only(W2), w3 = Only(W3), w4 = Only(W4);
constexpr Argument phi = Only(Phi), psi = Only(Psi), G = Only(AnomalyG), Gp = Only(AnomalyGp);
constexpr Argument Pi = Only(Perihelion);
constexpr Argument L = Only(Longitude), S = Only(Sigma);  // the moon's longitude and its series
constexpr Argument phase1 = Only(One, 0.9115), phase2 = Only(One, 3.2877),
                   phase3 = Only(One, 2.6032);

#include "astronomy/theories/GalileanTerms.inc"

// For 2 * (l1 - l2) + phi the factors are 2 at L1, -2 at L2 and 1 at Phi; the other entries add 0.
double Evaluate(const Argument& argument, const Argument& angles) {
    double sum = 0;
    for (int i = 0; i < Angles; ++i)
        sum += argument[i] * angles[i];
    return sum;
}

double SineSum(std::span<const Term> terms, const Argument& angles) {
    double sum = 0;
    for (const Term& term : terms)
        sum += term.amplitude * std::sin(Evaluate(term.argument, angles));
    return sum;
}

double CosineSum(std::span<const Term> terms, const Argument& angles) {
    double sum = 0;
    for (const Term& term : terms)
        sum += term.amplitude * std::cos(Evaluate(term.argument, angles));
    return sum;
}

// The theory counts longitudes from the equinox B1950; the moons' frame is fixed at J2000.
constexpr double T = (2451545 - 2433282.423) / 36525;
// T is about 0.5, so this comes to about 0.698°, or 0.0122 radians.
constexpr double Precession = (1.3966626 * T + 0.0003088 * T * T) * Deg2Rad;

}  // namespace

// Stands outside the unnamed namespace because the header declares it and GalileanOrbit keeps a
// reference to it.
struct Moon {
    Angle meanLongitude;
    double distance;  // Jupiter radii
    std::span<const Term> longitude, latitude, radius;
    double period, boundingRadius;  // days, km
};

namespace {

// The orbits refer to these objects instead of copying them, so they need static storage. The
// spans are views of the term tables.
constexpr Moon Io{L1, 5.90569, IoLongitude, IoLatitude, IoRadius, 1.769138, 507994.8},
    Europa{L2, 9.39657, EuropaLongitude, EuropaLatitude, EuropaRadius, 3.5511810791, 813600},
    Ganymede{L3, 14.98832, GanymedeLongitude, GanymedeLatitude, GanymedeRadius, 7.154553, 1284000},
    Callisto{L4, 26.36273, CallistoLongitude, CallistoLatitude, CallistoRadius, 16.689018, 2268000};

}  // namespace

IoOrbit::IoOrbit() : GalileanOrbit(Io) {}
EuropaOrbit::EuropaOrbit() : GalileanOrbit(Europa) {}
GanymedeOrbit::GanymedeOrbit() : GalileanOrbit(Ganymede) {}
CallistoOrbit::CallistoOrbit() : GalileanOrbit(Callisto) {}

GalileanElements ComputeGalileanElements(double t) {
    // Computed ahead of the result because it is needed twice: as a field of its own and as a part
    // of G.
    const double gamma = 0.0057653 * std::sin(2.85674 + 0.000018347 * t) +
                         0.0006002 * std::sin(0.60189 - 0.000282274 * t);
    return {
        .l = {1.8513962 + 3.551552269981 * t, 3.0670952 + 1.769322724929 * t,
              2.1041485 + 0.87820795239 * t, 1.473836 + 0.37648621522 * t},
        .p = {1.69451 + 0.0028167146 * t, 2.702927 + 0.0008248962 * t, 3.28443 + 0.000124396 * t,
              5.851859 + 0.0000321 * t},
        .w = {5.451267 - 0.0023176901 * t, 1.753028 - 0.0005695121 * t, 2.080331 - 0.000125263 * t,
              5.630757 - 0.0000307063 * t},
        .gamma = gamma,
        .phi = 3.485014 + 0.003033241 * t,
        .psi = 5.524285 - 0.0000000363 * t,
        .G = 0.527745 + 0.00145023893 * t + gamma,
        .Gp = 0.5581306 + 0.000583982523 * t,
    };
}

double GalileanOrbit::getPeriod() const {
    return moon_.period;
}

double GalileanOrbit::getBoundingRadius() const {
    return moon_.boundingRadius;
}

Vector3D GalileanOrbit::computePosition(double jd) {
    const GalileanElements e = ComputeGalileanElements(jd - 2443000.5);
    Argument angles = {e.l[0], e.l[1], e.l[2], e.l[3], e.p[0], e.p[1], e.p[2],
                       e.p[3], e.w[0], e.w[1], e.w[2], e.w[3], e.phi,  e.psi,
                       e.G,    e.Gp,   LPEJ,   0,      0,      1};
    // Sigma and Longitude are still 0 while this series runs. Its sum is in degrees, whereas the
    // latitude series gives a tangent and the radius series a fraction of the mean distance.
    angles[Sigma] = SineSum(moon_.longitude, angles) * Deg2Rad;
    angles[Longitude] = angles[moon_.meanLongitude] + angles[Sigma];
    const double B = std::atan(SineSum(moon_.latitude, angles));
    // For Io the mean distance is 5.90569 * 71398, about 421,655 km, which the cosine sum
    // stretches or shrinks.
    const double r = moon_.distance * JupiterRadius * (1 + CosineSum(moon_.radius, angles));
    const double longitude = angles[Longitude] + Precession + JupAscendingNode;
    // The y axis points to the pole, and longitude grows from x towards -z.
    return {r * std::cos(B) * std::cos(longitude), r * std::sin(B),
            -r * std::cos(B) * std::sin(longitude)};
}

}  // namespace Corvane::Astronomy::Planets::Theories::JupiterMoonsOrbit
