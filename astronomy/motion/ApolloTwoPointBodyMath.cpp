/*
 * Moves a spacecraft along one cubic curve while a separate clock decides how far along it is. The
 * constructors first settle both end points and speeds, then CalculateCurveForm derives the
 * clock's rates at the ends, and FinishInit needs all of these to lay out the phases and the
 * curve. GetPosition turns the date into clock time and reads the curve there.
 */
#include "astronomy/motion/ApolloTwoPointBodyMath.h"

#include <algorithm>
#include <cmath>

#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::Vector3D;

namespace {

constexpr double CruiseRate = 0.75;

}  // namespace

ApolloTwoPointBodyMath::ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                                               MotionMath::BodyPtr next, double startJD,
                                               double finishJD, double geometry) {
    TwoPointSplineBodyMath::SetStartXS(*parent, *from, startJD, X1_, S1_);
    TwoPointSplineBodyMath::SetFinishXS(*parent, *next, finishJD, X2_, S2_);
    CalculateCurveForm(geometry);
    FinishInit(startJD, finishJD);
}

ApolloTwoPointBodyMath::ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                                               const Vector3D& X2, const Vector3D& S2,
                                               double startJD, double finishJD, double geometry)
    : X2_(X2), S2_(S2) {
    TwoPointSplineBodyMath::SetStartXS(*parent, *from, startJD, X1_, S1_);
    CalculateCurveForm(geometry);
    FinishInit(startJD, finishJD);
}

ApolloTwoPointBodyMath::ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, const Vector3D& X1,
                                               const Vector3D& S1, MotionMath::BodyPtr next,
                                               double startJD, double finishJD, double geometry)
    : X1_(X1), S1_(S1) {
    TwoPointSplineBodyMath::SetFinishXS(*parent, *next, finishJD, X2_, S2_);
    CalculateCurveForm(geometry);
    FinishInit(startJD, finishJD);
}

ApolloTwoPointBodyMath::ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, const Vector3D& X1,
                                               const Vector3D& S1, MotionMath::BodyPtr next,
                                               double startJD, double finishJD, double startCurve,
                                               double finishCurve)
    : X1_(X1), S1_(S1) {
    TwoPointSplineBodyMath::SetFinishXS(*parent, *next, finishJD, X2_, S2_);
    CalculateCurveForm(startCurve, finishCurve);
    FinishInit(startJD, finishJD);
}

ApolloTwoPointBodyMath::ApolloTwoPointBodyMath(MotionMath::BodyPtr, const Vector3D& X1,
                                               const Vector3D& S1, const Vector3D& X2,
                                               const Vector3D& S2, double startJD, double finishJD,
                                               double geometry)
    : X1_(X1), S1_(S1), X2_(X2), S2_(S2) {
    CalculateCurveForm(geometry);
    FinishInit(startJD, finishJD);
}

void ApolloTwoPointBodyMath::CalculateCurveForm(double geometry) {
    // Both ends share one curve speed: with speeds 3000 and 4500 and geometry 1 it is 3000, and
    // the clock's rates become 1 and 1.5.
    const double slower = std::min(S1_.magnitude(), S2_.magnitude());
    CalculateCurveForm(slower * geometry, slower * geometry);
}

// The curve speeds are divisors here and must not be zero.
void ApolloTwoPointBodyMath::CalculateCurveForm(double startCurve, double finishCurve) {
    C1_ = S1_.magnitude() / startCurve;
    C2_ = S2_.magnitude() / finishCurve;
}

void ApolloTwoPointBodyMath::FinishInit(double startJD, double finishJD) {
    startJD_ = minValidDate_ = startJD;
    T_ = finishJD - startJD;
    C_ = CruiseRate;
    // Chosen so that the clock still shows T_ at the finish. The 0.5 is 2 · (1 − CruiseRate) and
    // has to change with it. With both end rates 2 and T_ = 10, acc_ is 0.625, T1_ is 2 and T2_ is
    // 8; the clock gains 2.75 + 4.5 + 2.75 = 10.
    acc_ = (std::pow(C1_ - C_, 2) + std::pow(C2_ - C_, 2)) / (0.5 * T_);
    if (acc_ < (C1_ + C2_ - 2 * C_) / T_) {  // No time to cruise: both phases would overlap.
        // The lower root of the quadratic that makes T1_ and T2_ meet while the total stays T_.
        // End rates of 1.2 give C_ = 0.8 and a meeting at T_ / 2. Algebraically the radicand can't
        // be negative, so the maximum only catches rounding.
        C_ = 1 -
             0.25 * std::sqrt(std::max(0.0, 16 - 8 * (2 * C1_ + 2 * C2_ - C1_ * C1_ - C2_ * C2_)));
        acc_ = (C1_ + C2_ - 2 * C_) / T_;
    }
    T1_ = (C1_ - C_) / acc_;
    T2_ = T_ - (C2_ - C_) / acc_;

    // Dividing by the rates cancels the clock's own speed at the ends, so the motion keeps S1_ and
    // S2_.
    curve_ = MotionMath::Cubic::Between(X1_, S1_ / C1_, X2_, S2_ / C2_, T_);
    orbitPeriod_ = MotionMath::PeriodBetween(X1_, X2_, T_);
    orbitSize_ = std::max(X1_.magnitude(), X2_.magnitude());
    curvature_ = MotionMath::FineCurvature;
}

Vector3D ApolloTwoPointBodyMath::GetPosition(double jd) {
    // Only the lower limit is set here; without SetMaxValidDate the clock runs on after finishJD.
    const double t = MathLib::MathEx::clamp(jd, minValidDate_, maxValidDate_) - startJD_;
    double clock = t < T1_ ? C1_ * t - acc_ * t * t / 2 : (t - T1_) * C_ + T1_ * (C1_ + C_) / 2;
    // Adds just the surplus over cruising, which the line above has already counted up to t.
    if (t >= T2_)
        clock += acc_ * (t - T2_) * (t - T2_) / 2;
    return curve_.At(clock);
}

}  // namespace Corvane::Astronomy
