#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An arc that ends on the ground of Mars.
ORBIT_BUILDER(PathfinderOrbitBuilder);

}  // namespace Corvane::Sky
