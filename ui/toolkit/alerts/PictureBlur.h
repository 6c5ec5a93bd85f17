#pragma once

#include "engine/render/Material.h"
#include "engine/render/RenderTarget.h"

namespace Corvane::Interface {

/// A small, soft copy of a picture, to lie behind text.
class PictureBlur {
public:
    int downsample = 6;  // pixels of the picture for one of the copy
    int blurIterations = 2;
    float blurSize = 0.01f;  // of the copy's width

    /// The copy, which belongs to this object and holds until the next call. Null without a picture
    /// and on a device that draws nothing.
    const Engine::Ref<Engine::RenderTarget>& Update(const Engine::Ref<Engine::Texture>& picture);

private:
    Engine::Ref<Engine::Material> blurMaterial_;
    Engine::Ref<Engine::RenderTarget> blurTexture_;
};

}  // namespace Corvane::Interface
