/*
 * Scales the small body's cached position by a factor that is worked out once from the mass ratio.
 * LissajoisDeviation computes a wobble about the resulting point; GetPosition adds one if
 * GetDeviation supplies it.
 */
#include "astronomy/motion/LagrangeBodyMath.h"

#include <cmath>

#include "astronomy/motion/OrbitCache.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

LagrangeBodyMath::LagrangeBodyMath(MotionMath::BodyPtr, MotionMath::BodyPtr smallBody,
                                   double massRatio, double radiusCorr, int number)
    : smallBody_(std::move(smallBody)), posCoef_(PosCoef(massRatio, number) * radiusCorr) {}

double LagrangeBodyMath::PosCoef(double massRatio, int number) {
    // The small body's share of the total mass. For EarthToSunMassRatio cbrt(q / 3) is about 0.01,
    // so points 1 and 2 lie at about 0.99 and 1.01; the minus sign puts point 3 beyond the big
    // body.
    const double q = massRatio / (1 + massRatio);
    switch (number) {
        case 1:
            return 1 - std::cbrt(q / 3);
        case 2:
            return 1 + std::cbrt(q / 3);
        case 3:
            return -(1 + 5 * q / 12);
        default:
            return 1;
    }
}

Vector3D LagrangeBodyMath::GetPosition(double jd) {
    if (!smallBody_->Cache())
        throw Engine::ArgumentError("LagrangeBodyMath: the small body needs a cache");
    const Vector3D point = smallBody_->Cache()->GetPositionFromCache(jd) * posCoef_;
    return GetDeviation ? point + GetDeviation(jd) : point;
}

Vector3D LagrangeBodyMath::LissajoisDeviation(double jd, double fromJD, double period,
                                              double amplitude, double phaseDeg, double kY,
                                              double kZ, double cZ) {
    if (posCoef_ == 1)
        return Vector3D::zero;
    // Runs from the small body towards the point. At a factor of exactly 1 both coincide and there
    // is no such direction, hence the early zero.
    const Vector3D outwards = smallBody_->GetPosition(jd).normalized() * (posCoef_ > 1 ? 1 : -1);
    const double theta = (jd - fromJD) * MotionMath::TwoPi / period;
    const double phase = phaseDeg * MathLib::MathEx::Deg2Rad;
    const Vector3D offset{-std::sin(theta + phase), std::cos(phase + theta * kY),
                          cZ * std::cos(theta * kZ)};
    return QuaternionD::LookRotation(outwards, Vector3D::up) * offset * amplitude;
}

}  // namespace Corvane::Astronomy
