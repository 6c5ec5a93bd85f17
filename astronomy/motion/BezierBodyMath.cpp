/*
 * Builds a cubic Bézier curve from two end points and their speeds, with the inner control points
 * placed along those speeds. GetPosition evaluates it directly from the date, without clamping, so
 * dates outside the flight extrapolate.
 */
#include "astronomy/motion/BezierBodyMath.h"

#include <algorithm>

#include "astronomy/motion/TwoPointSplineBodyMath.h"

namespace Corvane::Astronomy {

using MathLib::Vector3D;

BezierBodyMath::BezierBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                               MotionMath::BodyPtr next, double startJD, double finishJD,
                               double startCoef, double finishCoef)
    : startJD_(startJD), T_(finishJD - startJD) {
    TwoPointSplineBodyMath::SetStartXS(*parent, *from, startJD, X1_, S1_);
    TwoPointSplineBodyMath::SetFinishXS(*parent, *next, finishJD, X2_, S2_);
    Y1_ = X1_ + S1_ * (startCoef * PlainDuration());
    Y2_ = X2_ - S2_ * (finishCoef * PlainDuration());
    orbitPeriod_ = MotionMath::PeriodBetween(X1_, X2_, T_);
    orbitSize_ = std::max(X1_.magnitude(), X2_.magnitude());
}

// Distance over the mean of both speeds: 100 at speeds 4 and 6 gives 20.
double BezierBodyMath::PlainDuration() const {
    return 2 * (X2_ - X1_).magnitude() / (S1_.magnitude() + S2_.magnitude());
}

// S2_ changes first, so PlainDuration already sees the new speed. The coefficient replaces
// finishCoef in Y2_.
void BezierBodyMath::SetLanding(double coef) {
    S2_ -= X2_.normalized() * coef;
    Y2_ = X2_ - S2_ * (coef * PlainDuration());
}

Vector3D BezierBodyMath::GetPosition(double jd) {
    const double s = (jd - startJD_) / T_, r = 1 - s;
    return r * r * r * X1_ + 3 * s * r * r * Y1_ + 3 * s * s * r * Y2_ + s * s * s * X2_;
}

}  // namespace Corvane::Astronomy
