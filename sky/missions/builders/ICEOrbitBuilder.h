#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Around such a point, through the Earth's tail and on to a comet.
ORBIT_BUILDER(ICEOrbitBuilder);

}  // namespace Corvane::Sky
