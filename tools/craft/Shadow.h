#pragma once

#include "tools/craft/Solid.h"
#include "tools/maps/Picture.h"

namespace Corvane::Craft {

/// How much of the sky a finished, landed craft hides from each place on its ground: 0 far from it,
/// 1 right under its feet. Seen from above, as far as `Sky/Land` expects it.
Maps::Picture ShadowOf(const Solid& finished);

}  // namespace Corvane::Craft
