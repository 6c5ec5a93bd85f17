#pragma once

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Kelvara2 {

/// Pixels from the lower left of the screen, z = 1, of a point that is `world` away from the
/// camera; (0, 0, -1) behind it. `tanHalfFov` belongs to the vertical field of view.
MathLib::Vector3D FastWorldToScreenPoint(const MathLib::Vector3D& world,
                                         const MathLib::QuaternionD& rotation, double tanHalfFov);

}  // namespace Corvane::Kelvara2
