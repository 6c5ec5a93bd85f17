#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// An arc to Mars and the orbit of the record.
ORBIT_BUILDER(MarsOrbiterOrbitBuilder);

}  // namespace Corvane::Sky
