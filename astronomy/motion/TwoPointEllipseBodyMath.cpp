/*
 * Fits a conic through an apsis and a second point, with its focus on the vertical axis. The
 * constructor fixes plane, shape and period; GetPosition turns the apsis direction and scales it
 * by the conic's distance at that angle.
 */
#include "astronomy/motion/TwoPointEllipseBodyMath.h"

#include <cmath>

#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

using MathLib::Vector3D;
using MotionMath::TwoPi;

TwoPointEllipseBodyMath::TwoPointEllipseBodyMath(const Vector3D& apsis, const Vector3D& pt,
                                                 double apsisJD, double ptJD)
    : JD1_(apsisJD), C_(Vector3D::up * ((apsis.y + pt.y) / 2)) {
    const double d1 = (apsis - C_).magnitude(), d2 = (pt - C_).magnitude();
    X1_ = (apsis - C_) / d1;
    const Vector3D X2 = (pt - C_) / d2;
    double angle = Vector3D::Angle(X1_, X2);
    axis_ = Vector3D::Cross(X1_, X2).normalized() * (ptJD < apsisJD ? -1 : 1);
    // The axis mustn't point up; turning it over means going the other way round, so 90 degrees
    // become 270.
    if (axis_.y > 0) {
        axis_ = -axis_;
        angle = TwoPi - angle;
    }
    // The conic with an apsis at d1 that passes d2 after this angle
    E_ = (1 - std::cos(angle)) / (d1 / d2 - std::cos(angle)) - 1;
    // With d1 = 1, d2 = 2 and half a turn, E_ is 1/3 and A_ is 1.5. When d1 is the larger one, E_
    // is negative and the start is the far apsis.
    A_ = d1 / (1 - E_);
    orbitPeriod_ = std::abs(ptJD - apsisJD) * TwoPi / angle;
    orbitSize_ = A_ / (1 - E_);
    curvature_ = MotionMath::FineCurvature;
}

Vector3D TwoPointEllipseBodyMath::GetPosition(double jd) {
    const double angle = (jd - JD1_) * TwoPi / orbitPeriod_;
    const double distance = A_ * (1 - E_ * E_) / (E_ * std::cos(angle) + 1);
    return orbitFrame * (MathLib::QuaternionD::AngleAxis(angle, axis_) * X1_ * distance + C_);
}

}  // namespace Corvane::Astronomy
