#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To an asteroid and down to its ground.
ORBIT_BUILDER(ShoemakerOrbitBuilder);

}  // namespace Corvane::Sky
