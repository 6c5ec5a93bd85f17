#pragma once

#include <string>

#include "engine/core/JsonForward.h"
#include "tools/planetmaps/Globe.h"

namespace Corvane::Maps {

/// What `bodies/NAME.json` says. Throws an ArgumentError when there is none.
Json DescriptionOf(const std::string& body);

/// Paints all layers of a body's description; width 0 is that of the description. What only those
/// see who come close, its list "close", is painted on request.
Globe PaintGlobe(const Json& description, int width = 0, bool isForTiles = false);

}  // namespace Corvane::Maps
