#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To the points where Sun and Earth keep a craft on their line.
ORBIT_BUILDER(LagrangeOrbitBuilder);

}  // namespace Corvane::Sky
