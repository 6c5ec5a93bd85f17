#include "astronomy/orbits/MixedOrbit.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::Vector3D;
using MathLib::MathEx::Rad2Deg;

namespace {

/// In radians; it grows with the motion of the planets.
double Longitude(Orbit& orbit, double t) {
    const Vector3D p = orbit.positionAtTime(t);
    return std::atan2(-p.z, p.x);
}

/// The mean time of a revolution between `t` and the theory's other end, from a first guess.
double MeanPeriod(Orbit& orbit, double period, double t, double otherEnd) {
    // Each count is short enough for the last result to tell whole revolutions apart.
    for (const double revolutions : {1, 10, 100}) {
        const double span = std::copysign(revolutions * period, otherEnd - t);
        if (std::abs(span) > std::abs(otherEnd - t))
            break;
        const double ahead =
            Longitude(orbit, std::max(t, t + span)) - Longitude(orbit, std::min(t, t + span));
        period = std::abs(span) / (revolutions + std::remainder(ahead / (2 * std::numbers::pi), 1));
    }
    return period;
}

/// The ellipse on which the planet is at that moment. Moons and neighbours shake its speed, from
/// which the period follows: the Earth's would be a quarter of a day wrong, and after some
/// centuries the seasons in other months. So that comes from the theory.
EllipticalOrbit Fit(Orbit& orbit, double mass, double t, double otherEnd) {
    const Vector3D position = orbit.positionAtTime(t);
    const Vector3D velocity = (orbit.positionAtTime(t + 1.0 / 1440) - position) / 60;
    EllipticalOrbit ellipse = MixedOrbit::StateVectorToOrbit(position, velocity, mass, t);
    ellipse.period = MeanPeriod(orbit, ellipse.period, t, otherEnd);
    return ellipse;
}

}  // namespace

MixedOrbit::MixedOrbit(std::unique_ptr<Orbit> orbit, double t0, double t1, double mass)
    : primary_(std::move(orbit)),
      afterApprox_(Fit(*primary_, mass, t1, t0)),
      beforeApprox_(Fit(*primary_, mass, t0, t1)),
      begin_(t0),
      end_(t1),
      boundingRadius_(std::max({beforeApprox_.getBoundingRadius(), primary_->getBoundingRadius(),
                                afterApprox_.getBoundingRadius()})) {}

Orbit& MixedOrbit::At(double jd) {
    if (jd < begin_)
        return beforeApprox_;
    if (jd >= end_)
        return afterApprox_;
    return *primary_;
}

EllipticalOrbit MixedOrbit::StateVectorToOrbit(const Vector3D& position, const Vector3D& velocity,
                                               double mass, double t) {
    const double GM = mass * 6.672e-20;  // km³/s²
    const Vector3D L = Vector3D::Cross(position, velocity), pole = L.normalized();
    const double r = position.magnitude(), l = L.magnitude();
    const Vector3D U = position / r, W = Vector3D::Cross(pole, U);

    const double a = 1 / (2 / r - velocity.sqrMagnitude() / GM);
    const double ex = 1 - r / a, ey = Vector3D::Dot(position, velocity) / std::sqrt(GM * a);
    const double e = std::hypot(ex, ey), E = std::atan2(ey, ex);
    const double M = E - e * std::sin(E);

    const double i = pole.y < 1 ? std::acos(pole.y) : 0;
    const double node = std::atan2(pole.x, pole.z);

    const double k = l / GM;
    const double c = (Vector3D::Dot(velocity, W) * k - 1) / e;
    const double s = Vector3D::Dot(velocity, U) * k / e;
    const Vector3D P = U * c - W * s, Q = U * s + W * c;
    const double periapsis = std::atan2(P.y, Q.y);

    const double period = 2 * std::numbers::pi * std::sqrt(a * a * a / GM) / 86400;
    return {a * (1 - e),         e,           i * Rad2Deg, node * Rad2Deg,
            periapsis * Rad2Deg, M * Rad2Deg, period,      t};
}

}  // namespace Corvane::Astronomy::Planets::Theories
