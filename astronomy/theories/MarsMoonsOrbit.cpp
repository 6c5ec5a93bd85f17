/*
 * Places Phobos and Deimos by solving a Kepler ellipse in its own plane and turning the result
 * through a chain of rotations. Pericentre and node drift linearly with time, so the orbit's shape
 * is fixed while its orientation changes.
 */
#include "astronomy/theories/MarsMoonsOrbit.h"

#include <cmath>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories::MarsMoonsOrbit {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;

namespace {

/// Turns a plane: node and inclination, and a turn within it; degrees.
QuaternionD Plane(double node, double inclination, double within) {
    return QuaternionD::AngleAxis(node * Deg2Rad, Vector3D::up) *
           QuaternionD::AngleAxis(inclination * Deg2Rad, Vector3D::right) *
           QuaternionD::AngleAxis(within * Deg2Rad, Vector3D::up);
}

/// Leans the pole without turning about it.
QuaternionD Tilt(double node, double angle) {
    // The turn by -node cancels the first one: with an angle of 0 nothing moves.
    return Plane(node, angle, -node);
}

const QuaternionD EquatorOfMars = Tilt(317.681, -37.114);

double Days(double jd) {
    return jd - 2433282.5 + 0.007291666666666667;
}

}  // namespace

Vector3D ellipsePosition(double a, double e, double M) {
    double E = M;
    // Each pass shrinks the error by about the factor e. For e = 0.0151 it ends below 0.0151⁴,
    // about 5e-8 radians; a large eccentricity would need more passes.
    for (int pass = 0; pass < 3; ++pass)
        E = M + e * std::sin(E);
    return {a * (std::cos(E) - e), 0, -a * std::sqrt(1 - e * e) * std::sin(E)};
}

Vector3D PhobosOrbit::computePosition(double jd) {
    const double d = Days(jd), years = d / 365.25;
    // Degrees that pericentre and node have moved. P is taken from the mean anomaly and added back
    // in the turn within the plane, so its drift doesn't change the mean longitude.
    const double P = 318.3023872679045 * years, N = 159.15119363395226 * years;
    const Vector3D p = ellipsePosition(9380, 0.0151, (92.474 + 1128.8444155 * d - P) * Deg2Rad);
    return EquatorOfMars * Tilt(317.724, 37.076) * Plane(164.931 + N, 1.075, P + 150.247 - N) * p;
}

Vector3D DeimosOrbit::computePosition(double jd) {
    const double d = Days(jd), years = d / 365.25;
    const double P = 13.386880856760374 * years, N = 6.60114419832771 * years;
    const Vector3D p = ellipsePosition(23460, 0.0002, (296.23 + 285.1618919 * d - P) * Deg2Rad);
    return EquatorOfMars * Tilt(316.7, 36.436) * Plane(339.6 + N, 1.793, P + 290.496 - N) * p;
}

}  // namespace Corvane::Astronomy::Planets::Theories::MarsMoonsOrbit
