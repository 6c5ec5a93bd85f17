/*
 * Places moons in two ways: one on a tilted circle whose reference pole itself moves, the others
 * by summing a table of periodic terms. Both work with z as the pole and swap the axes at the end,
 * so that y points there.
 */
#include "astronomy/theories/NeptuneMoonsOrbit.h"

#include <cmath>

#include "foundation/numbers/MathEx.h"
#include "foundation/numbers/QuaternionD.h"

namespace Corvane::Astronomy::Planets::Theories::NeptuneMoonsOrbit {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;

Vector3D TritonOrbit::computePosition(double jd) {
    const double d = jd - 2433282.5;
    const double u = (200.913 + 61.2588532 * d) * Deg2Rad;
    // An inclination beyond 90° makes the motion retrograde.
    const QuaternionD plane =
        QuaternionD::AngleAxis(-158.996 * Deg2Rad, Vector3D::right) *
        QuaternionD::AngleAxis(-(151.401 + 0.57806 * d / 365.25) * Deg2Rad, Vector3D::forward);

    // Neptune's pole nods with Triton's node.
    const double N = (359.28 + 54.308 * (jd - 2451545) / 36525) * Deg2Rad;
    // At N = 0 the sines vanish, and the pole stands at right ascension 298.72° and declination
    // 42.63 - 1.9 - 0.01 = 40.72°.
    const double ra = 298.72 + 2.58 * std::sin(N) - 0.04 * std::sin(2 * N);
    const double dec = 42.63 - 1.9 * std::cos(N) - 0.01 * std::cos(2 * N);
    const QuaternionD pole = QuaternionD::AngleAxis((90 - dec) * Deg2Rad, Vector3D::right) *
                             QuaternionD::AngleAxis((ra - 90) * Deg2Rad, Vector3D::forward);

    const Vector3D v = pole * plane * Vector3D(354800 * std::cos(u), 354800 * std::sin(u), 0);
    return {v.x, v.z, -v.y};
}

Vector3D HTC20Orbit::computePosition(double jd) {
    constexpr double AU = 149597872;  // km, as the series was fitted
    const double t = jd - 2451545 - 0.048101851851851854;
    const HTC20Angles& a = angles_;
    Vector3D sum;
    for (const Term& term : terms_) {
        // A multiple of 0 removes its angle from the argument.
        const double angle = term.k1 * (a.nu1 * t + a.phi1) + term.k2 * (a.nu2 * t + a.phi2) +
                             term.k3 * (a.nu3 * t + a.phi3) + term.k4 * (a.lambda * t + a.theta);
        // One sine or cosine serves all three axes; the amplitudes set each axis's share.
        sum += Vector3D(term.x, term.y, term.z) * (term.sine ? std::sin(angle) : std::cos(angle));
    }
    return Vector3D(sum.x, sum.z, -sum.y) * AU;
}

}  // namespace Corvane::Astronomy::Planets::Theories::NeptuneMoonsOrbit
