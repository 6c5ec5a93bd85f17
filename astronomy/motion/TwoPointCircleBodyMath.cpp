/*
 * Moves a body round the vertical axis in cylindrical terms. The constructor splits both end
 * states into radius, height and angle with their daily rates, and fixes the total angle.
 * GetPosition then evaluates the three curves and puts them together as a turned direction, a
 * length and a lift.
 */
#include "astronomy/motion/TwoPointCircleBodyMath.h"

#include <algorithm>

#include "astronomy/motion/LaunchBodyMath.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::Vector3D;
using MathLib::MathEx::Spline;
using MotionMath::SpeedStep;

namespace {

Vector3D Level(const Vector3D& v) {
    return {v.x, 0, v.z};
}

const Vector3D Axis = Vector3D::down;  // Most bodies go round anticlockwise seen from the north.

}  // namespace

// The radius changes by the part of the horizontal speed that lies along it. The angle's rate is
// the angle swept in one SpeedStep, divided by that step.
TwoPointCircleBodyMath::End::End(const Vector3D& position, const Vector3D& speed)
    : level(Level(position)),
      radius(level.magnitude()),
      height(position.y),
      dRadius(Vector3D::Dot(Level(speed), level.normalized())),
      dHeight(speed.y),
      dAngle(Vector3D::Angle(level, level + Level(speed) * SpeedStep) / SpeedStep) {}

// Members are set in declared order, and angle_ needs both ends and T_ before it.
TwoPointCircleBodyMath::TwoPointCircleBodyMath(const Vector3D& X1, const Vector3D& X2,
                                               const Vector3D& S1, const Vector3D& S2, double JD1,
                                               double JD2)
    : first_(X1, S1),
      last_(X2, S2),
      JD1_(JD1),
      T_(JD2 - JD1),
      angle_(LaunchBodyMath::GetAngle(first_.level, last_.level, Axis,
                                      (first_.dAngle + last_.dAngle) / 2, T_)) {
    // A quarter turn in 2 days gives a period of 8.
    orbitPeriod_ = T_ * MotionMath::TwoPi / angle_;
    orbitSize_ = std::max(first_.radius, last_.radius);
}

Vector3D TwoPointCircleBodyMath::GetPosition(double jd) {
    const double t = jd - JD1_;
    const double radius =
        GetRadius ? GetRadius(jd)
                  : Spline(first_.radius, last_.radius, first_.dRadius, last_.dRadius, T_, t);
    const double height =
        GetY ? GetY(jd) : Spline(first_.height, last_.height, first_.dHeight, last_.dHeight, T_, t);
    const double angle = Spline(0, angle_, first_.dAngle, last_.dAngle, T_, t);
    // Dividing by the start radius leaves a unit direction, so the start must lie off the axis.
    return MathLib::QuaternionD::AngleAxis(angle, Axis) * (first_.level / first_.radius) * radius +
           Vector3D::up * height;
}

}  // namespace Corvane::Astronomy
