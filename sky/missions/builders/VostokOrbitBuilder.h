#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Into an orbit around the Earth and back to the ground.
ORBIT_BUILDER(VostokOrbitBuilder);

}  // namespace Corvane::Sky
