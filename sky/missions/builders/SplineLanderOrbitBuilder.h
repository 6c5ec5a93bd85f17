#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// A table that begins at the craft that carries the probe.
ORBIT_BUILDER(SplineLanderOrbitBuilder);

}  // namespace Corvane::Sky
