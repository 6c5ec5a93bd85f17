#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// Two tables to Venus, then one wide ellipse.
ORBIT_BUILDER(VenusExpressOrbitBuilder);

}  // namespace Corvane::Sky
