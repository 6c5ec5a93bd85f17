#pragma once

#include <string>

#include "engine/core/Classes.h"
#include "engine/render/Texture2D.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Builds textures whose mip levels are pictures of their own.
class TextureProvider : public Engine::Component {
    ENGINE_CLASS(TextureProvider)
public:
    /// Made on first use.
    static TextureProvider* Instance();

    /// The built-in pictures PREFIX0, PREFIX1 and so on become the levels; 0 is the smallest, and
    /// each next one is twice as large. Without usable pictures: an error line and a white dot.
    Engine::Ref<Engine::Texture2D> GetMipMapedTexture(const std::string& pathPrefix);
    Engine::Ref<Engine::Texture2D> getDashTexture();

private:
    Engine::Ref<Engine::Texture2D> dashTexture;
};

}  // namespace Corvane::Sky
