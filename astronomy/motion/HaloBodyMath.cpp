/*
 * Works out the place on the circle from the date at each query, while period, size and valid
 * range are fixed at construction.
 */
#include "astronomy/motion/HaloBodyMath.h"

#include <cmath>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

HaloBodyMath::HaloBodyMath(MotionMath::BodyPtr parentBody, double epochJD, double centerCoef,
                           double radius, double period, double phase)
    : parentBody_(std::move(parentBody)),
      centerCoef_(centerCoef),
      radius_(radius),
      period_(period),
      phase_(phase),
      epochJD_(epochJD) {
    orbitPeriod_ = std::abs(period);
    orbitSize_ = radius;
    // `parentBody` has been moved from, so the range is read through the member.
    minValidDate_ = parentBody_->MinValidDate();
    maxValidDate_ = parentBody_->MaxValidDate();
    curvature_ = MotionMath::FineCurvature;
}

Vector3D HaloBodyMath::GetPosition(double jd) {
    const Vector3D parent = parentBody_->GetPosition(jd);
    const double angle = MathLib::MathEx::Remainder(
        phase_ + (jd - epochJD_) * MotionMath::TwoPi / period_, MotionMath::TwoPi);
    const double radius = GetRadius ? GetRadius(jd) : radius_;
    const double center = GetCenter ? GetCenter(jd) : centerCoef_;
    // `parent` is measured from its own parent but the result from the parent itself, hence center
    // - 1: 1.01 puts the centre 0.01 distances beyond the parent. At angle 0 the body stands at
    // the circle's upper point.
    return parent * (center - 1) + QuaternionD::LookRotation(parent.normalized(), Vector3D::up) *
                                       Vector3D{-std::sin(angle), std::cos(angle), 0} * radius;
}

}  // namespace Corvane::Astronomy
