#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Around two asteroids, one after the other.
ORBIT_BUILDER(DawnOrbitBuilder);

}  // namespace Corvane::Sky
