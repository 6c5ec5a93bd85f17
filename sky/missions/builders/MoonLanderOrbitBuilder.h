#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To the Moon without a way back: landers, rovers and an impact.
ORBIT_BUILDER(MoonLanderOrbitBuilder);

}  // namespace Corvane::Sky
