#pragma once

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class SkyViewerScript;

/// How people look at spacecraft on the ground or near it: the horizon stays level, and the camera
/// above it. Directions lead from the craft to the camera.
namespace GroundView {

MathLib::Vector3D Zenith(Sky::SkyObject& craft, double jd, bool atLaunch);
/// First up or down, then round the zenith.
MathLib::QuaternionD Turn(const MathLib::Vector3D& from, const MathLib::Vector3D& to,
                          const MathLib::Vector3D& zenith);
/// What brings the camera back between the highest and the lowest view; a finger that holds it may
/// pull a little beyond.
MathLib::QuaternionD KeepOverHorizon(const MathLib::Vector3D& direction,
                                     const MathLib::Vector3D& zenith, bool atLaunch, bool isHeld);
/// Lifts the camera where it would dig into the body round which a spacecraft flies.
MathLib::QuaternionD KeepOutOfGround(Sky::SkyObject& craft, double jd,
                                     const MathLib::Vector3D& direction, double distance,
                                     SkyViewerScript& viewer);

}  // namespace GroundView

}  // namespace Corvane::Kelvara2
