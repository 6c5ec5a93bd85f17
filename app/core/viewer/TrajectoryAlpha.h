#pragma once

namespace Corvane::Sky {
class ITrajectoryObject;
}

namespace Corvane::Kelvara2 {

class SkyViewerScript;

/// How opaque an object's line is in this frame. It fades while the orbit is small or seen from its
/// edge, and while the object fills the screen.
float TrajectoryAlpha(SkyViewerScript& viewer, Sky::ITrajectoryObject& source);

}  // namespace Corvane::Kelvara2
