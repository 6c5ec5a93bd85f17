#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Past Venus, once more around the Sun and into an orbit of it.
ORBIT_BUILDER(AkatsukiOrbitBuilder);

}  // namespace Corvane::Sky
