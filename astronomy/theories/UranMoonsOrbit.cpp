/*
 * Computes places of Uranus's moons from a constant table of short trigonometric series.
 * CreateUranianSatelliteOrbit picks a row, and the orbit keeps a reference to it. For a date,
 * computePosition sums the series into a longitude, an eccentricity with its pericentre and an
 * inclination with its node, solves Kepler's equation and turns the resulting ellipse into the
 * equator's frame. Unlike the Saturn theory it works in radians.
 */
#include "astronomy/theories/UranMoonsOrbit.h"

#include <fmt/format.h>

#include <array>
#include <cmath>
#include <numbers>

#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/numbers/QuaternionD.h"

namespace Corvane::Astronomy::Planets::Theories::UranMoonsOrbit {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using std::numbers::pi;

/// Amplitude, frequency in turns per day, phase in radians.
struct Term {
    double k = 0, theta = 0, phi = 0;

    // theta is in turns and phi in radians, hence 2π on the first alone. A negative theta runs
    // backwards: −0.000218167 takes 4584 days, about 12.5 years, for a turn.
    double Phase(double t) const { return 2 * pi * theta * t + phi; }
};

struct Moon {
    double n;                  // mean motion, radians per day
    double a;                  // km
    double L0, L1;             // mean longitude, radians and radians per day
    std::array<Term, 3> L;     // longitude
    std::array<Term, 5> z;     // eccentricity towards the pericentre
    std::array<Term, 2> zeta;  // sine of half the inclination towards the node
};

namespace {

// The row number is the n of CreateUranianSatelliteOrbit, so the order matters. Terms left out of
// a row have amplitude 0 and add nothing to the sums.
constexpr Moon Moons[] = {
    {4.44352267,
     129800,
     -0.23805158,
     4.44519055,
     {{{0.02547217, -0.000218167, 1.32},
       {-0.00308831, -0.000436336, 2.64},
       {-0.0003181, -0.000654502, 3.97}}},
     {{{0.00131238, 0.00015273, 0.61}, {-0.00012331, 0.08606, 0.15}, {-0.0001941, 0.709, 6.04}}},
     {{{0.03787171, -0.000154449, 5.7}}}},
    {2.49254257,
     191200,
     3.09804641,
     2.49295252,
     {{{-0.0018605, -0.000218167, 1.32}, {0.00021999, -0.000436336, 2.64}}},
     {{{0.00118763, 0.00004727824, 2.41}, {0.00086159, 0.00002179316, 2.07}}},
     {{{0.00035825, -0.00004782474, 0.4}, {0.00029008, -0.00002156628, 0.59}}}},
    {1.5159549,
     266000,
     2.28540169,
     1.51614811,
     {{{0.00066057, -0.000218167, 1.32}}},
     {{{-0.00022795, 0.00004727824, 2.41},
       {0.00390496, 0.00002179132, 2.07},
       {0.00030917, 0.00001580524, 0.74},
       {0.00022192, 0.0000029363068, 0.43},
       {0.00054923, -0.01157, 5.71}}},
     {{{0.00111336, -0.00002156628, 0.59}, {0.00035014, -0.00001401373, 1.75}}}},
    {0.72166316,
     435800,
     0.85635879,
     0.72171851,
     {},
     {{{0.00093281, 0.00001580524, 0.74},
       {0.00112089, 0.0000029363068, 0.43},
       {0.00079343, -0.0069008, 1.82}}},
     {{{0.00068572, -0.00001401373, 1.75}, {0.00037832, -0.0000019713918, 4.21}}}},
    {0.46658054,
     583600,
     -0.9155918,
     0.46669212,
     {},
     {{{-0.00075868, 0.00001580524, 0.74},
       {0.00139734, 0.0000029363068, 0.43},
       {-0.00098726, -0.0069008, 1.82}}},
     {{{-0.00059633, -0.00001401373, 1.75}, {0.00045169, -0.0000019713918, 4.21}}}},
};

/// The sum of the terms' arrows: its length and direction.
template <class Terms>
std::pair<double, double> SumArrows(const Terms& terms, double t) {
    // A negative k simply points its arrow the other way, so the length returned is never negative
    // and the angle takes up the sign.
    double x = 0, y = 0;
    for (const Term& term : terms) {
        x += term.k * std::cos(term.Phase(t));
        y += term.k * std::sin(term.Phase(t));
    }
    return {std::hypot(x, y), std::atan2(y, x)};
}

}  // namespace

std::unique_ptr<UranianSatelliteOrbit> CreateUranianSatelliteOrbit(int n) {
    if (n < 0 || n >= static_cast<int>(std::size(Moons)))
        throw Engine::ArgumentError(fmt::format("Uranian moons: expected 0 to 4, got {}", n));
    // The orbit holds only a reference, which stays valid because Moons lives as long as the
    // program.
    return std::make_unique<UranianSatelliteOrbit>(Moons[n]);
}

double UranianSatelliteOrbit::getPeriod() const {
    // For Miranda 2π / 4.44352267 = 1.414 days. The position uses L1 instead of n.
    return 2 * pi / moon_.n;
}

double UranianSatelliteOrbit::getBoundingRadius() const {
    return BoundingRadiusSlack * moon_.a;
}

Vector3D UranianSatelliteOrbit::computePosition(double jd) {
    const double t = jd - 2444239.5;
    double L = moon_.L0 + moon_.L1 * t;
    for (const Term& term : moon_.L)
        L += term.k * std::sin(term.Phase(t));
    const auto [e, pericentre] = SumArrows(moon_.z, t);
    const auto [halfInclination, node] = SumArrows(moon_.zeta, t);

    const double M = L - pericentre;
    // Repeated insertion converges because an error shrinks at least by the factor e in a pass.
    // The amplitudes in the table keep e below 0.0053, so four passes leave less than 10⁻¹¹
    // radians.
    double E = M;
    for (int pass = 0; pass < 4; ++pass)
        E = M + e * std::sin(E);
    // The planet sits in the focus at the origin, the pericentre on +x, and the moon moves towards
    // −z, with y as the pole.
    const Vector3D inPlane = Vector3D(std::cos(E) - e, 0, -std::sqrt(1 - e * e) * std::sin(E));

    // The theory counts from another point of the equator than the frame does.
    constexpr double origin = 174.99 * MathLib::MathEx::Deg2Rad;
    // Read from right to left: turn the pericentre to its distance from the node, tilt about the
    // node line, then turn the node into place. The tilt needs 2 · asin because zeta holds the
    // sine of half the angle: Miranda's 0.03787 gives 4.34 degrees.
    return QuaternionD::AngleAxis(origin + node, Vector3D::up) *
           QuaternionD::AngleAxis(2 * std::asin(halfInclination), Vector3D::right) *
           QuaternionD::AngleAxis(pericentre - node, Vector3D::up) * (inPlane * moon_.a);
}

}  // namespace Corvane::Astronomy::Planets::Theories::UranMoonsOrbit
