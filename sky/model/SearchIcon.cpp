/*
 * Builds a texture path from a folder, the name and a density suffix: at pixel scale 2 or more,
 * "Planets/Mars" loads "Textures/Interface/Search/Planets/Mars@2x".
 */
#include "sky/model/SearchIcon.h"

#include "engine/assets/Resources.h"
#include "engine/render/Texture2D.h"
#include "foundation/Utils.h"

namespace Corvane::Sky {

Engine::Ref<Engine::Texture2D> LoadSearchIcon(const std::string& name) {
    const char* suffix = Utils::PixelScale() >= 2 ? "@2x" : "";
    return Engine::Resources::Load<Engine::Texture2D>("Textures/Interface/Search/" + name + suffix);
}

}  // namespace Corvane::Sky
