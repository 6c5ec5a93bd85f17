#pragma once

#include "sky/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// A table to Mars and down to its ground.
ORBIT_BUILDER(MarsLanderOrbitBuilder);

}  // namespace Corvane::Sky
