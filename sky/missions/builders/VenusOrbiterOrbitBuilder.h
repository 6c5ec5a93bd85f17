#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An arc to Venus and an ellipse that turns into its plane there.
ORBIT_BUILDER(VenusOrbiterOrbitBuilder);

}  // namespace Corvane::Sky
