/*
 * Carries a body from one orbit into another by turning its start direction about a pole that
 * swings from the first plane into the second. The constructor samples both neighbours at the
 * joints for distance, speeds and plane. If the next one is an eccentric SatelliteBodyMath whose
 * elements fit, FindTargetEllipse sets E_ and the distance follows an ellipse growing into the
 * target; otherwise E_ stays 0 and a clamped spline gives the distance. Outside the dates the
 * neighbours answer.
 */
#include "astronomy/motion/MergeEllipseBodyMath.h"

#include <algorithm>
#include <cmath>

#include "astronomy/motion/SatelliteBodyMath.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Spline;
using MotionMath::PositionAround;
using MotionMath::TwoPi;

namespace {

constexpr double RoundOrbit = 0.01;   // Eccentricity up to which an orbit counts as a circle
constexpr double HalfProbe = 0.0005;  // Days before and after a date, to find the speed there

}  // namespace

MergeEllipseBodyMath::MergeEllipseBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                                           MotionMath::BodyPtr next, double startJD,
                                           double finishJD)
    : parent_(std::move(parent)),
      from_(std::move(from)),
      next_(std::move(next)),
      startJD_(startJD),
      finishJD_(finishJD) {
    const double period1 = from_->OrbitPeriod(startJD), period2 = next_->OrbitPeriod(finishJD);
    // The shorter of period and valid span sets the step, so that a brief segment is probed close
    // to its joint, too.
    const double step1 = std::min(period1, MotionMath::ValidSpan(*from_)) / 1e4;
    const double step2 = std::min(period2, MotionMath::ValidSpan(*next_)) / 1e4;
    const Vector3D a = PositionAround(*parent_, *from_, startJD);
    const Vector3D before = PositionAround(*parent_, *from_, startJD - step1);
    const Vector3D b = PositionAround(*parent_, *next_, finishJD);
    const Vector3D after = PositionAround(*parent_, *next_, finishJD + step2);

    h1_ = a.magnitude();
    h2_ = b.magnitude();
    p1_ = a / h1_;
    const Vector3D p2 = b / h2_;
    dh1_ = (h1_ - before.magnitude()) / step1;
    dh2_ = (after.magnitude() - h2_) / step2;
    angleSpeed1_ = Vector3D::Angle(before, p1_) / step1;
    angleSpeed2_ = Vector3D::Angle(p2, after) / step2;
    n1_ = Vector3D::Cross(before, p1_).normalized();
    const Vector3D n2 = Vector3D::Cross(p2, after).normalized();

    axisCorr_ = QuaternionD::FromToRotation(n1_, n2);
    const Vector3D turned = axisCorr_ * p1_;
    double firstAngle = Vector3D::Angle(turned, p2);
    // The way has to follow the sense of n2; if the short one runs against it, the rest of the
    // circle is taken.
    if (Vector3D::Dot(n2, Vector3D::Cross(turned, p2)) < 0)
        firstAngle = TwoPi - firstAngle;
    angle_ = firstAngle + WholeTurns();
    FindTargetEllipse(period2, after.magnitude(), firstAngle);

    orbitPeriod_ = period2;
    orbitSize_ = next_->OrbitSize(finishJD);
    minValidDate_ = startJD;
    maxValidDate_ = finishJD;
}

/// As many turns as fit the mean of both speeds, in radians.
double MergeEllipseBodyMath::WholeTurns() const {
    // 3 days at 10 and 14 radians a day give 36 / TwoPi = 5.73, hence 6 turns.
    const double turns = (finishJD_ - startJD_) * (angleSpeed1_ / 2 + angleSpeed2_ / 2) / TwoPi;
    return TwoPi * std::trunc(turns + 0.5);
}

void MergeEllipseBodyMath::FindTargetEllipse(double period2, double lengthAfter,
                                             double firstAngle) {
    const auto* satellite = dynamic_cast<const SatelliteBodyMath*>(next_.get());
    if (!satellite || satellite->Eccentricity() <= RoundOrbit)
        return;
    const double e = satellite->Eccentricity();
    double axis = next_->OrbitSize(finishJD_);
    // The ellipse equation solved for the cosine of the true anomaly: e = 0.5, an axis of 2 and
    // h2_ = 1 give (1.5 - 1) / 0.5 = 1, the pericentre.
    double cosine = ((1 - e * e) * axis / h2_ - 1) / e;
    if (std::abs(cosine) > 1) {  // The elements don't quite fit the place: take the far side, too.
        const double opposite = next_->GetPosition(finishJD_ + period2 / 2).magnitude();
        cosine = (opposite - h2_) / (opposite + h2_) / e;
        axis = h2_ * (1 + e * cosine) / (1 - e * e);
    }
    // The negated test catches NaN as well; E_ then stays 0 and GetPosition uses the spline.
    if (!(std::abs(cosine) <= 1))
        return;
    E_ = e;
    A_ = axis;
    // A falling distance means that the pericentre is still ahead, so the true anomaly is
    // negative. Fi0_ is the same place as an eccentric anomaly.
    Fi_ = h2_ > lengthAfter ? -std::acos(cosine) : std::acos(cosine);
    Fi0_ = std::atan2(h2_ * std::sin(Fi_) / std::sqrt(1 - e * e), h2_ * std::cos(Fi_) + e * A_);
    // The mean speed of the whole orbit replaces the momentary one. It must be set before
    // WholeTurns counts again, and angle_ and angle0_ share that count.
    angleSpeed2_ = TwoPi / period2;
    const double turns = WholeTurns();
    angle_ = firstAngle + turns;
    angle0_ = firstAngle + Fi0_ - Fi_ + turns;
}

double MergeEllipseBodyMath::AngleAt(double t) const {
    return Spline(0, angle_, angleSpeed1_, angleSpeed2_, finishJD_ - startJD_, t);
}

/// The distance where the angle `theta` of the even course stands, which becomes the true angle.
double MergeEllipseBodyMath::DistanceOnEllipse(double& theta) const {
    const double T = finishJD_ - startJD_;
    const double phase = T * theta / angle_;
    // The ratio counts as days. With A_ = 10, h1_ = 2 and T = 20 the ellipse is full-grown at
    // phase 5; at 2.5, e is half of E_ and a is 6.
    const double growing = std::min(A_ / h1_, T);
    double e = E_, a = A_;
    if (phase < growing) {
        e = phase * E_ / growing;
        a = phase * A_ / growing + (1 - phase / growing) * h1_;
    }
    const double eccentric = Fi0_ - (1 - phase / T) * angle0_;
    const double anomaly =
        std::atan2(a * std::sin(eccentric) * std::sqrt(1 - e * e), a * std::cos(eccentric) - e * a);
    // At the end the anomaly is Fi_ and theta becomes angle_. atan2 drops whole turns, which makes
    // no difference to the rotation.
    theta = anomaly + angle_ - Fi_;
    return a * (1 - e * e) / (e * std::cos(anomaly) + 1);
}

Vector3D MergeEllipseBodyMath::GetPosition(double jd) {
    if (jd < startJD_)
        return PositionAround(*parent_, *from_, jd);
    if (jd >= finishJD_)
        return PositionAround(*parent_, *next_, jd);

    const double T = finishJD_ - startJD_, t = jd - startJD_;
    double theta = AngleAt(t), distance;
    if (E_ != 0) {
        distance = DistanceOnEllipse(theta);
    } else {
        const double low = std::min(h1_, h2_), high = std::max(h1_, h2_);
        // The radial speeds at the ends can make the spline overshoot; between 2 and 4 the
        // distance is held within 2 to 5.
        distance = MathLib::MathEx::clamp(Spline(h1_, h2_, dh1_, dh2_, T, t), low,
                                          high + 0.5 * (high - low));
    }
    const QuaternionD plane = MotionMath::PartOf(axisCorr_, MotionMath::Blend(t / T));
    return QuaternionD::AngleAxis(theta, plane * n1_) * (plane * p1_) * distance;
}

double MergeEllipseBodyMath::OrbitPeriod(double jd) {
    if (jd - HalfProbe < startJD_)
        return from_->OrbitPeriod(jd);
    if (jd + HalfProbe > finishJD_)
        return next_->OrbitPeriod(jd);
    const double t = jd - startJD_;
    // The checks above keep both probes inside the dates. A change of 0.01 radians over these
    // 0.001 days gives a period of 0.63 days.
    return 2 * HalfProbe * TwoPi / std::abs(AngleAt(t - HalfProbe) - AngleAt(t + HalfProbe));
}

}  // namespace Corvane::Astronomy
