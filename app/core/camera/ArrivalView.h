#pragma once

#include "foundation/numbers/MathEx.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class CameraFlight;

/// How the camera looks at an object when its flight ends there. Objects are turned as at `jd`;
/// what starts or flies low at `launchJD` is seen over its ground. Angles are radians.
namespace ArrivalView {

/// Beside a landed spacecraft, so that the horizon comes into view.
constexpr double LandedTilt = -5 * MathLib::MathEx::Deg2Rad;

/// Along the object's front, slightly from above; past a spacecraft also on the world that it is
/// at.
MathLib::QuaternionD Of(Sky::SkyObject& object, double jd, double launchJD);
/// The direction `forward`, turned no farther than until a third of a world's disc lies in
/// daylight, or the world that a spacecraft is at comes into view.
MathLib::Vector3D Turned(const Sky::SkyObject& object, double jd, const MathLib::Vector3D& forward);
/// The direction straight down on it, from above.
MathLib::Vector3D DownOn(Sky::SkyObject& object, double jd, double launchJD);

/// Plans the last leg to an object with a chosen view; a landed one is seen a little lower.
void Plan(CameraFlight& flight, Sky::SkyObject& from, Sky::SkyObject& to, double distance,
          const MathLib::QuaternionD& view, float time);

}  // namespace ArrivalView

}  // namespace Corvane::Kelvara2
