#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An orbiter by a table of its arrival, or the lander that leaves it.
ORBIT_BUILDER(PlanetExpressOrbitBuilder);

}  // namespace Corvane::Sky
