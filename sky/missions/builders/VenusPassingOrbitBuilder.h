#pragma once

#include "sky/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An arc that passes Venus.
ORBIT_BUILDER(VenusPassingOrbitBuilder);

}  // namespace Corvane::Sky
