#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// A table to Mars and down to its ground.
ORBIT_BUILDER(MarsLanderOrbitBuilder);

}  // namespace Corvane::Sky
