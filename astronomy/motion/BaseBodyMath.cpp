#include "astronomy/motion/BaseBodyMath.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;

QuaternionD BaseBodyMath::GetSpin(double jd) {
    return rotation_ ? rotation_->ComputeSpin(jd) : QuaternionD::identity;
}

QuaternionD BaseBodyMath::GetEquatorOrientation(double jd) {
    if (!rotation_)
        return QuaternionD::identity;
    const QuaternionD orientation = rotation_->ComputeEquatorOrientation(jd);
    // The model is told in the frame's axes, so the turn into the frame acts first.
    return bodyFrame_ ? orientation * bodyFrame_->getOrientation(jd) : orientation;
}

double BaseBodyMath::RotationPeriod() const {
    return rotation_ ? rotation_->Period() : Infinity;
}

}  // namespace Corvane::Astronomy
