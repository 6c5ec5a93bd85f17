/*
 * Gives the flight models their common arithmetic: positions, speeds, eased weights, partial turns
 * and cubics. Positions are read through each body's OrbitCache, so one must be attached before a
 * state is taken. Speeds are differences of two such positions, and two states with their speeds
 * are what Cubic::Between turns into a curve.
 */
#include "astronomy/motion/MotionMath.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "astronomy/motion/OrbitCache.h"
#include "engine/core/Errors.h"

namespace Corvane::Astronomy::MotionMath {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

/// Small against the orbit and against the time for which the model is valid.
double SpeedStepFor(IBodyMath& body, double jd) {
    // A period of half a day gives 0.00005 days; from one day up, SpeedStep is the limit, unless
    // the model is valid for less than a day.
    return std::min(SpeedStep, std::min(body.OrbitPeriod(jd), ValidSpan(body)) / 1e4);
}

}  // namespace

Vector3D RealPosition(IBodyMath& body, double jd) {
    if (!body.Cache())
        throw Engine::ArgumentError("A motion model needs a cache before others can start from it");
    return body.Cache()->GetRealPositionFromCache(jd);
}

Vector3D PositionAround(IBodyMath& parent, IBodyMath& body, double jd) {
    return RealPosition(body, jd) - RealPosition(parent, jd);
}

double ValidSpan(const IBodyMath& body) {
    const double span = body.MaxValidDate() - body.MinValidDate();
    return std::isfinite(span) ? span : std::numeric_limits<double>::infinity();
}

double Blend(double share) {
    // A quarter of the time gives about 0.146, half of it 0.5.
    return 0.5 + 0.5 * std::cos((share - 1) * std::numbers::pi);
}

QuaternionD PartOf(const QuaternionD& whole, double weight) {
    return QuaternionD::Slerp(QuaternionD::identity, whole, weight);
}

void StateBefore(IBodyMath& parent, IBodyMath& body, double jd, Vector3D& position,
                 Vector3D& speed) {
    const double step = SpeedStepFor(body, jd);
    position = PositionAround(parent, body, jd);
    // The second sample lies before the date, so a model that ends or changes course there isn't
    // read beyond it.
    speed = (position - PositionAround(parent, body, jd - step)) / step;
}

void StateAfter(IBodyMath& parent, IBodyMath& body, double jd, Vector3D& position,
                Vector3D& speed) {
    const double step = SpeedStepFor(body, jd);
    position = PositionAround(parent, body, jd);
    speed = (PositionAround(parent, body, jd + step) - position) / step;
}

Cubic Cubic::Between(const Vector3D& x1, const Vector3D& s1, const Vector3D& x2, const Vector3D& s2,
                     double T) {
    // From rest at 0 to rest at 1 in 2 days: a = -0.25, b = 0.75, and At(2) = -2 + 3 = 1. The
    // duration is a divisor and must not be zero.
    return {(s1 + s2) / (T * T) + 2 * (x1 - x2) / (T * T * T),
            3 * (x2 - x1) / (T * T) - s2 / T - 2 * s1 / T, s1, x1};
}

Vector3D Cubic::At(double t) const {
    return ((a * t + b) * t + speed) * t + start;
}

double PeriodBetween(const Vector3D& from, const Vector3D& to, double duration) {
    constexpr double SmallestAngle = 0.01;  // Else a body at rest would never come round.
    // A quarter turn in 10 days gives 40 days.
    return duration * TwoPi / std::max(SmallestAngle, Vector3D::Angle(from, to));
}

}  // namespace Corvane::Astronomy::MotionMath
