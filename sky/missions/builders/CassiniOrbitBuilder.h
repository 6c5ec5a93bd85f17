#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To Saturn, around it and into it.
ORBIT_BUILDER(CassiniOrbitBuilder);

}  // namespace Corvane::Sky
