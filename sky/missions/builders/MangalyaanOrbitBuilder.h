#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Ever wider ellipses around the Earth, an arc to Mars and an orbit there.
ORBIT_BUILDER(MangalyaanOrbitBuilder);

}  // namespace Corvane::Sky
