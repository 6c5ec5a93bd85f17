#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Around such a point and back to the ground.
ORBIT_BUILDER(GenesisOrbitBuilder);

}  // namespace Corvane::Sky
