/*
 * Turns one body-fixed vector, computed once from latitude, longitude and distance, with the
 * parent's rotation at the requested date; the orientation is built from the position found that
 * way.
 */
#include "astronomy/motion/StationaryBodyMath.h"

#include <cmath>

#include "astronomy/motion/LaunchBodyMath.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

StationaryBodyMath::StationaryBodyMath(MotionMath::BodyPtr parent, double latitude,
                                       double longitude, double altitude)
    : parent_(std::move(parent)),
      latitude_(latitude),
      longitude_(longitude),
      originalPosition_(MathLib::MathEx::LonLatDegToDecart(longitude, latitude) * altitude) {
    orbitSize_ = altitude;
    // A period is a length of time, so the sign of the parent's rotation is dropped.
    orbitPeriod_ = std::abs(parent_->RotationPeriod());
}

Vector3D StationaryBodyMath::GetPosition(double jd) {
    return LaunchBodyMath::LocalRotation(*parent_, jd) * originalPosition_;
}

QuaternionD StationaryBodyMath::GetEquatorOrientation(double jd) {
    const Vector3D position = GetPosition(jd);
    const QuaternionD q =
        QuaternionD::LookRotation(position.orthogonal().normalized(), position.normalized());
    return {-q.x, q.y, q.z, q.w};
}

}  // namespace Corvane::Astronomy
