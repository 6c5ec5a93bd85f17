#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An arc to a planet that ends on its ground.
ORBIT_BUILDER(PlanetLanderOrbitBuilder);

}  // namespace Corvane::Sky
