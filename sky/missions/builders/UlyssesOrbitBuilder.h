#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Out of the plane of the planets.
ORBIT_BUILDER(UlyssesOrbitBuilder);

}  // namespace Corvane::Sky
