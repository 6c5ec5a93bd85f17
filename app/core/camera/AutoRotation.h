#pragma once

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class CameraControl;
class SkyViewerScript;

/// Turns the view as the finger wants, and gently back to the followed object when that leaves the
/// screen. Landed spacecraft stand upright.
void AutoRotation(SkyViewerScript& viewer, CameraControl& control, Sky::SkyObject& object);

}  // namespace Corvane::Kelvara2
