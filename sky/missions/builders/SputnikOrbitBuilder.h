#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Satellites and stations around the Earth that no element set tells of.
ORBIT_BUILDER(SputnikOrbitBuilder);

}  // namespace Corvane::Sky
