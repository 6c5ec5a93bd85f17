#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Past Venus and three times past Mercury.
ORBIT_BUILDER(MarinerOrbitBuilder);

}  // namespace Corvane::Sky
