#pragma once

#include <string>

#include "engine/core/Ref.h"

namespace Engine {
class Texture2D;
}

namespace Corvane::Sky {

/// The small picture "Planets/Mars", in the size that fits the screen. Null when there is none.
Engine::Ref<Engine::Texture2D> LoadSearchIcon(const std::string& name);

}  // namespace Corvane::Sky
