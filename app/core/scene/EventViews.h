#pragma once

#include "foundation/numbers/Vector3D.h"

namespace Corvane::Kelvara2 {

class IShownEvent;

/// Shows astronomical events from where they look best.
namespace EventViews {

/// Jumps to the event's object, date, view and time speed.
void Show(IShownEvent& event);

/// Where a ray (of unit direction) enters the sphere, or its nearest point when it passes by. False
/// when that lies behind the start.
bool RaySphereIntersection(const MathLib::Vector3D& rayPos, const MathLib::Vector3D& rayDir,
                           const MathLib::Vector3D& spherePos, double radius,
                           MathLib::Vector3D& hit);

}  // namespace EventViews

}  // namespace Corvane::Kelvara2
