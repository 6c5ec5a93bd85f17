#pragma once

#include "engine/core/JsonForward.h"
#include "tools/planetmaps/Globe.h"

namespace Corvane::Maps {

/// Paints all layers of a body's description; width 0 is that of the description.
Globe PaintGlobe(const Json& description, int width = 0);

}  // namespace Corvane::Maps
