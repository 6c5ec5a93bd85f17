#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Past Venus to Halley's comet.
ORBIT_BUILDER(VegaOrbitBuilder);

}  // namespace Corvane::Sky
