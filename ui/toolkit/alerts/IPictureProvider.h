#pragma once

#include <functional>
#include <string>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace Corvane::Interface {

/// Where gallery pictures come from. Main thread.
class IPictureProvider {
public:
    using TextureUpdate = std::function<void(const std::string& mediaId,
                                             const Engine::Ref<Engine::Texture>& texture)>;

    virtual ~IPictureProvider() = default;

    /// Shown until there is something else, with its texture.
    virtual Engine::Ref<Engine::Material> DummyMaterial(bool isThumb) = 0;
    /// A new one for each caller.
    virtual Engine::Ref<Engine::Material> ImageMaterial() = 0;
    /// Known, with at least one size.
    virtual bool HasMedia(const std::string& mediaId) = 0;
    /// The answer may come much later, or never.
    virtual void GetTextureByMediaId(const std::string& mediaId, bool isThumb,
                                     TextureUpdate textureUpdate) = 0;
};

}  // namespace Corvane::Interface
