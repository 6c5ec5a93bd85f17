#pragma once

#include "sky/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Past Venus and three times past Mercury.
ORBIT_BUILDER(MarinerOrbitBuilder);

}  // namespace Corvane::Sky
