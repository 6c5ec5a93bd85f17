#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Wide ellipses around the Earth, loops between Earth and Moon, then an orbit of the Moon.
ORBIT_BUILDER(ArtemisOrbitBuilder);

}  // namespace Corvane::Sky
