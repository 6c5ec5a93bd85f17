#pragma once

#include "engine/text/Font.h"
#include "engine/text/FontFiles.h"

namespace Engine {

/// The font of the interface, straight from its file. `SansFont` makes it once.
Ref<Font> MakeSansFont();
Ref<Font> SansFont();

}  // namespace Engine
