/*
 * Joins an orbit, a rotation model and their frames into one motion model. The shorter
 * constructors wrap the parent in equator frames and delegate to the first, which reads period and
 * size from the orbit once; later changes to the orbit don't reach them. The orbit must not be
 * null.
 */
#include "astronomy/motion/BodyMath.h"

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/frames/BodyMeanEquatorFrame.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

BodyMath::BodyMath(OrbitPtr orbit, RotationPtr rotation, FramePtr bodyFrame, FramePtr orbitFrame)
    : orbit_(std::move(orbit)) {
    rotation_ = std::move(rotation);
    bodyFrame_ = std::move(bodyFrame);
    orbitFrame_ = std::move(orbitFrame);
    orbitPeriod_ = orbit_->getPeriod();
    orbitSize_ = orbit_->getBoundingRadius() * AstroConstants::EarthRadiusKMInverse;
}

BodyMath::BodyMath(OrbitPtr orbit, RotationPtr rotation, FramePtr bodyFrame,
                   std::shared_ptr<IBodyMath> parent)
    : BodyMath(std::move(orbit), std::move(rotation), std::move(bodyFrame),
               std::make_shared<BodyMeanEquatorFrame>(std::move(parent))) {}

// The parent is copied, not moved, because both frames need it.
BodyMath::BodyMath(OrbitPtr orbit, RotationPtr rotation, std::shared_ptr<IBodyMath> parent)
    : BodyMath(std::move(orbit), std::move(rotation),
               std::make_shared<BodyMeanEquatorFrame>(parent),
               std::make_shared<BodyMeanEquatorFrame>(parent)) {}

Vector3D BodyMath::GetPosition(double jd) {
    // The conjugate leads from the orbit's frame back to the ecliptic axes, in Earth radii;
    // negating x then mirrors the result.
    const Vector3D p = QuaternionD::Conjugate(orbitFrame_->getOrientation(jd)) *
                       (orbit_->positionAtTime(jd) * AstroConstants::EarthRadiusKMInverse);
    return {-p.x, p.y, p.z};
}

}  // namespace Corvane::Astronomy
