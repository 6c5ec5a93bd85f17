#pragma once

#include "engine/render/RenderTarget.h"
#include "engine/render/Texture.h"
#include "engine/render/TextureFormat.h"

namespace Engine {

/// Six square pictures around a point, read with a direction. Cameras draw into it
/// (`Camera::RenderToCubemap`). Faces 0 to 5 look along +x −x +y −y +z −z.
class Cubemap : public Texture {
public:
    Cubemap(int size, TextureFormat format, bool mips);

    TextureFormat Format() const { return format_; }
    bool IsCube() const override { return true; }
    /// What its faces are drawn in before they come here.
    RenderFormat TargetFormat() const;
    /// Copies a picture of the same size whose upper edge is that of the face. Without a context
    /// nothing happens.
    void TakeFace(int face, RenderTarget& picture);
    /// Makes the smaller levels anew.
    void FacesChanged();

protected:
    void Prepare(CardTexture& texture) override;
    int LastLevel() const override;

private:
    TextureFormat format_;
    bool mips_;
};

}  // namespace Engine
