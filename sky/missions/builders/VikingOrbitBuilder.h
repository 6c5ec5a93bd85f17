#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An orbiter of Mars, and the lander that leaves it.
ORBIT_BUILDER(VikingOrbitBuilder);

}  // namespace Corvane::Sky
