/*
 * Builds a camera's rotation and drops `up` where it can't settle the roll.
 */
#include "app/core/camera/ViewRotation.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;

QuaternionD ViewRotation(const Vector3D& forward, const Vector3D& up) {
    constexpr double Parallel = 1e-9;
    // Negated so that a zero or NaN `up` counts as useless too.
    const bool isUseless = !(Vector3D::Cross(up, forward).magnitude() > Parallel * up.magnitude());
    return QuaternionD::LookRotation(forward, isUseless ? Vector3D::zero : up).normalized();
}

}  // namespace Corvane::Kelvara2
