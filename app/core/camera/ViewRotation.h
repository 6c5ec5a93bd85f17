#pragma once

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Kelvara2 {

/// The rotation of a camera that looks along `forward` (of length 1), with the screen's upper edge
/// towards `up`. When the two are parallel but for rounding, `up` says nothing and the camera is
/// rolled in some fixed way; it always looks exactly along `forward`.
MathLib::QuaternionD ViewRotation(const MathLib::Vector3D& forward, const MathLib::Vector3D& up);

}  // namespace Corvane::Kelvara2
