/*
 * Turns an offset from the camera into screen pixels by a perspective division, taking the
 * window's size from the engine and everything else from its arguments.
 */
#include "app/core/viewer/Projection.h"

#include "engine/runtime/Screen.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;

Vector3D FastWorldToScreenPoint(const Vector3D& world, const QuaternionD& rotation,
                                double tanHalfFov) {
    const Vector3D p = QuaternionD::Inverse(rotation) * world;
    // Written as a negation so that a NaN depth is rejected too.
    if (!(p.z > 0))
        return {0, 0, -1};
    const double halfWidth = Engine::Screen::Width() / 2.0;
    const double halfHeight = Engine::Screen::Height() / 2.0;
    const double scale = halfHeight / tanHalfFov / p.z;
    return {halfWidth + p.x * scale, halfHeight + p.y * scale, 1};
}

}  // namespace Corvane::Kelvara2
