/*
 * Builds an ascent from a turn about a pole and a separate height profile, and hands over to the
 * next segment, if there is one, at the merge. The constructors set the start point and mostly the
 * pole; FinishInit samples next_ for the height, speed and plane that the arc must meet.
 * GetPosition blends two corrections in with time, so that the arc leaves from its start point and
 * still arrives in the other plane. SetAxisCorrection replaces those corrections after
 * construction.
 */
#include "astronomy/motion/LaunchBodyMath.h"

#include <algorithm>
#include <cmath>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using namespace MathLib::MathEx;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MotionMath::PositionAround;
using MotionMath::SpeedStep;
using MotionMath::TwoPi;

namespace {

constexpr double LaunchCurvature = 1000;
constexpr double LongestRise = 0.035;  // days

/// The vector or its opposite, whichever lies on the side of `towards`.
Vector3D OnSideOf(const Vector3D& vector, const Vector3D& towards) {
    return Vector3D::Dot(vector, towards) < 0 ? -vector : vector;
}

/// The northernmost point, seen from the parent's frame, of an orbit through the site.
Vector3D NorthernmostPoint(double longitude, double latitude, double inclination) {
    const double i = inclination * Deg2Rad;
    // beta is the arc from the site to the northernmost point, `east` the difference in longitude.
    // From the equator at an inclination of 30 degrees both are 90 degrees; at a latitude equal to
    // the inclination both are 0. A latitude beyond the inclination would leave acos without a
    // result, so the caller sorts that case out first.
    const double beta = std::acos(std::sin(latitude * Deg2Rad) / std::sin(i));
    const double east =
        std::numbers::pi / 2 - std::atan2(std::cos(beta) * std::cos(i), std::sin(beta));
    return LonLatDegToDecart(longitude + east * Rad2Deg, inclination);
}

}  // namespace

QuaternionD LaunchBodyMath::LocalRotation(IBodyMath& body, double jd) {
    return QuaternionD::Rh2Lh2(
        QuaternionD::Conjugate(body.GetSpin(jd) * body.GetEquatorOrientation(jd)));
}

double LaunchBodyMath::GetAngle(const Vector3D& p1, const Vector3D& p2, const Vector3D& axis,
                                double dx, double T) {
    double angle = Vector3D::Angle(p1, p2);
    if (Vector3D::Dot(axis, Vector3D::Cross(p1, p2)) < 0)
        angle = TwoPi - angle;
    // Rounds to the nearest number of turns: for an angle of 1 and dx * T = 12, 11 / TwoPi + 0.5 =
    // 2.25 gives two turns, 13.57 radians in all.
    return angle + TwoPi * std::trunc(std::max(0.0, dx * T - angle) / TwoPi + 0.5);
}

double LaunchBodyMath::Height(double h1, double h2, double dh, double T, double t) {
    if (t >= T)
        return (t - T) * dh + h2;
    double rise = clamp(T / 2, LT, LongestRise);
    double speedingUp = T - rise;
    // Limits the final climb so that the held distance doesn't fall below the lower of RH * h1 and
    // the middle between h1 and h2. For h1 = 1, h2 = 1.2, dh = 2 and T = 0.5 the climb lasts 0.17
    // days and starts from 1.03.
    if (dh > 0)
        speedingUp = std::min(speedingUp, 2 * std::max((h2 - h1) / 2, h2 - RH * h1) / dh);
    const double held = T - speedingUp;
    rise = std::min(rise, held);
    const double height = h2 - speedingUp * dh / 2 - h1;
    if (t < rise)
        return height * std::sin(t / rise * std::numbers::pi / 2) + h1;
    if (t < held)
        return height + h1;
    // The parabola starts level and reaches h2 with speed dh at T, so it joins the straight course
    // beyond without a jump.
    return height + h1 + dh / (2 * speedingUp) * (t - held) * (t - held);
}

LaunchBodyMath::LaunchBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr next,
                               double launchJD, double mergeJD, const Vector3D& site,
                               double inclination)
    : parent_(std::move(parent)), next_(std::move(next)) {
    const QuaternionD local = SetLaunchPH(launchJD, site);
    const Vector3D north = local * (std::abs(inclination) > 90 ? Vector3D::down : Vector3D::up);
    // An orbit that is flatter than the site's latitude never gets there: then straight east or
    // west.
    const double steepness = std::min(std::abs(inclination), 180 - std::abs(inclination));
    const Vector3D top = steepness <= std::abs(site.y)
                             ? lp_
                             : local * NorthernmostPoint(site.x, site.y, inclination);
    // At its northernmost point an orbit runs due east or west, so its pole is `north` without the
    // part along `top`. The minus sign sets the sense of the turn.
    launchAxis_ = -(north - top * Vector3D::Dot(north, top)).normalized();
    FinishInit(launchJD, mergeJD);
}

LaunchBodyMath::LaunchBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr next,
                               const Vector3D& site, const Vector3D& up, double launchJD,
                               double mergeJD)
    : parent_(std::move(parent)), next_(std::move(next)) {
    SetLaunchPH(launchJD, site);
    // Cross(lp_, up) is the pole of a turn that sets off towards `up`; the arc takes the same
    // sense.
    launchAxis_ =
        OnSideOf(Vector3D::Cross(PositionAround(*parent_, *next_, mergeJD), lp_).normalized(),
                 Vector3D::Cross(lp_, up));
    FinishInit(launchJD, mergeJD);
}

LaunchBodyMath::LaunchBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                               MotionMath::BodyPtr next, double launchJD, double mergeJD)
    : parent_(std::move(parent)), next_(std::move(next)) {
    launchPos_ = PositionAround(*parent_, *from, launchJD);
    h1_ = launchPos_.magnitude();
    lp_ = launchPos_ / h1_;
    FinishInit(launchJD, mergeJD);
}

LaunchBodyMath::LaunchBodyMath(MotionMath::BodyPtr parent, const Vector3D& site,
                               const Vector3D& toDir, const Vector3D& up, double launchJD,
                               double mergeJD)
    : parent_(std::move(parent)) {
    SetLaunchPH(launchJD, site);
    // Has to come first, because it sets T_. Its angle_ and dx_ are replaced below by a way that
    // stops at `end`, where the motion runs along toDir.
    FinishInit(launchJD, mergeJD);
    launchAxis_ = OnSideOf(Vector3D::Cross(toDir, lp_).normalized(), Vector3D::Cross(lp_, up));
    const Vector3D end = Vector3D::Cross(toDir, launchAxis_).normalized();
    angle_ = GetAngle(lp_, end, launchAxis_, RAS, T_);
    dx_ = angle_ / T_;
}

/// Start point, direction and distance; answers how the parent is turned.
QuaternionD LaunchBodyMath::SetLaunchPH(double launchJD, const Vector3D& site) {
    const QuaternionD local = LocalRotation(*parent_, launchJD);
    lp_ = local * LonLatDegToDecart(site.x, site.y);
    h1_ = site.z;
    launchPos_ = lp_ * h1_;
    return local;
}

void LaunchBodyMath::FinishInit(double launchJD, double mergeJD) {
    launchJD_ = launchJD;
    mergeJD_ = mergeJD;
    T_ = mergeJD - launchJD;
    if (next_) {
        const Vector3D b = PositionAround(*parent_, *next_, mergeJD);
        const Vector3D after = PositionAround(*parent_, *next_, mergeJD + SpeedStep);
        h2_ = b.magnitude();
        dh_ = (after.magnitude() - h2_) / SpeedStep;
        dx_ = Vector3D::Angle(b, after) / SpeedStep;
        const Vector3D pole = Vector3D::Cross(b, after).normalized();
        // The constructor that starts from another model sets no pole. The pole of next_ without
        // its part along lp_ is then the closest one at right angles to the start.
        if (launchAxis_.sqrMagnitude() == 0)
            launchAxis_ = OnSideOf((pole - lp_ * Vector3D::Dot(pole, lp_)).normalized(), pole);
        axisCorr_ = QuaternionD::FromToRotation(launchAxis_, pole);
        const Vector3D start = axisCorr_ * lp_, end = b / h2_;
        // Measured after the tilt, since the arc ends in the plane of next_; the mean of the final
        // and the parking speed decides the number of turns.
        angle_ = GetAngle(start, end, pole, (dx_ + RAS) / 2, T_);
        posCorr_ = QuaternionD::FromToRotation(QuaternionD::AngleAxis(angle_, pole) * start, end);
    } else {
        dx_ = RAS;
        angle_ = T_ * RAS;
        h2_ = RH * h1_;
    }
    orbitSize_ = h2_;
    curvature_ = LaunchCurvature;
    orbitPeriod_ = T_ * TwoPi / angle_;
    minValidDate_ = launchJD;
}

void LaunchBodyMath::SetAxisCorrection(IBodyMath& target) {
    const double step = target.OrbitPeriod(launchJD_) / 1000;
    const Vector3D pole = Vector3D::Cross(PositionAround(*parent_, target, launchJD_),
                                          PositionAround(*parent_, target, launchJD_ + step))
                              .normalized();
    // Of the two opposite poles, the one nearer to launchAxis_ keeps the arc from being turned
    // over. The old posCorr_ was worked out for another plane and is dropped.
    axisCorr_ = QuaternionD::FromToRotation(launchAxis_, OnSideOf(pole, launchAxis_));
    posCorr_ = QuaternionD::identity;
}

Vector3D LaunchBodyMath::GetPosition(double jd) {
    if (jd <= launchJD_)
        return launchPos_;
    if (jd >= mergeJD_ && next_)
        return PositionAround(*parent_, *next_, jd);
    const double t = jd - launchJD_;
    const double distance = Height(h1_, h2_, dh_, T_, t);
    const double theta = t > T_ ? angle_ + dx_ * (t - T_) : Spline(0, angle_, 0, dx_, T_, t);
    // Without next_ the time can pass T_; the clamp then holds both corrections at their final
    // state.
    const double weight = MotionMath::Blend(clamp01(t / T_));
    // The pole and the start direction are tilted together, which keeps the angle between them
    // while the plane swings over.
    const QuaternionD plane = MotionMath::PartOf(axisCorr_, weight);
    return MotionMath::PartOf(posCorr_, weight) *
           (QuaternionD::AngleAxis(theta, plane * launchAxis_) * (plane * lp_)) * distance;
}

}  // namespace Corvane::Astronomy
