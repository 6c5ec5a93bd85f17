#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An arc that passes Venus.
ORBIT_BUILDER(VenusPassingOrbitBuilder);

}  // namespace Corvane::Sky
