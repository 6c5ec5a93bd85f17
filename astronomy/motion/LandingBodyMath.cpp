/*
 * Computes a descent by feeding the time left until landing into the ascent formulas of
 * LaunchBodyMath. The constructors fix the end point and the directions at both ends. With a
 * `from` segment, FinishInitFrom samples it to match its height, speed and plane at the start.
 * FinishInit comes last, because it derives the reported period and size from dx_ and h0_.
 */
#include "astronomy/motion/LandingBodyMath.h"

#include "astronomy/motion/LaunchBodyMath.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::LonLatDegToDecart;
using MotionMath::PositionAround;
using MotionMath::SpeedStep;
using MotionMath::TwoPi;

LandingBodyMath::LandingBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                                 const Vector3D& site, double startJD, double finishJD) {
    lp_ = LaunchBodyMath::LocalRotation(*parent, finishJD) * LonLatDegToDecart(site.x, site.y);
    h1_ = site.z;
    landingPos_ = lp_ * h1_;
    FinishInitFrom(*parent, *from, startJD, finishJD);
}

LandingBodyMath::LandingBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                                 MotionMath::BodyPtr next, double startJD, double finishJD) {
    landingPos_ = PositionAround(*parent, *next, finishJD);
    h1_ = landingPos_.magnitude();
    lp_ = landingPos_ / h1_;
    FinishInitFrom(*parent, *from, startJD, finishJD);
}

LandingBodyMath::LandingBodyMath(MotionMath::BodyPtr parent, const Vector3D& site,
                                 const Vector3D& fromDir, double startJD, double finishJD) {
    const Vector3D place = LonLatDegToDecart(site.x, site.y);
    const QuaternionD local = LaunchBodyMath::LocalRotation(*parent, finishJD);
    lp_ = local * place;
    const Vector3D south = local * -(Vector3D::up - place * place.y).normalized();
    landingAxis_ = Vector3D::Cross(fromDir, lp_).normalized();
    // A pole on the southern side makes the arc run eastwards, as in LaunchBodyMath.
    if (Vector3D::Dot(landingAxis_, south) < 0)
        landingAxis_ = -landingAxis_;
    // A turn about the axis moves this point along fromDir, so the arc begins in the direction of
    // arrival.
    sp_ = Vector3D::Cross(fromDir, landingAxis_).normalized();
    dx_ = LaunchBodyMath::RAS;
    angle_ = LaunchBodyMath::GetAngle(sp_, lp_, landingAxis_, dx_, finishJD - startJD);
    h1_ = site.z;
    h0_ = LaunchBodyMath::RH * h1_;
    landingPos_ = lp_ * h1_;
    FinishInit(startJD, finishJD);
}

void LandingBodyMath::FinishInitFrom(IBodyMath& parent, IBodyMath& from, double startJD,
                                     double finishJD) {
    const Vector3D start = PositionAround(parent, from, startJD);
    const Vector3D before = PositionAround(parent, from, startJD - SpeedStep);
    h0_ = start.magnitude();
    sp_ = start / h0_;
    landingAxis_ = Vector3D::Cross(before.normalized(), sp_).normalized();
    // Positive while `from` is coming down, because Height sees the descent as an ascent that ends
    // at h0_.
    dh_ = (before.magnitude() - h0_) / SpeedStep;
    dx_ = Vector3D::Angle(before, sp_) / SpeedStep;
    angle_ = LaunchBodyMath::GetAngle(sp_, lp_, landingAxis_, dx_, finishJD - startJD);
    // The turn stays in the plane of `from` and need not end at lp_; corr_ carries the end the
    // rest of the way.
    corr_ = QuaternionD::FromToRotation(QuaternionD::AngleAxis(angle_, landingAxis_) * sp_, lp_);
    FinishInit(startJD, finishJD);
}

void LandingBodyMath::FinishInit(double startJD, double finishJD) {
    constexpr double LandingCurvature = 1000;
    curvature_ = LandingCurvature;
    startJD_ = minValidDate_ = startJD;
    finishJD_ = maxValidDate_ = finishJD;
    orbitPeriod_ = TwoPi / dx_;
    orbitSize_ = h0_;
}

Vector3D LandingBodyMath::GetPosition(double jd) {
    if (jd >= finishJD_)
        return landingPos_;
    const double T = finishJD_ - startJD_, left = finishJD_ - jd;
    // With 0.1 days left this is the height of an ascent 0.1 days after lift-off.
    const double distance = LaunchBodyMath::Height(h1_, h0_, dh_, T, left);
    // Before the start `left` exceeds T, and the angle runs on at the steady speed dx_.
    const double theta =
        left > T ? angle_ + (left - T) * dx_ : MathLib::MathEx::Spline(0, angle_, 0, dx_, T, left);
    const double weight = MotionMath::Blend((jd - startJD_) / T);
    // At the start theta equals angle_, so the arc stands at sp_; at the end theta is 0 and the
    // full angle has been turned.
    return MotionMath::PartOf(corr_, weight) *
           (QuaternionD::AngleAxis(angle_ - theta, landingAxis_) * sp_) * distance;
}

}  // namespace Corvane::Astronomy
