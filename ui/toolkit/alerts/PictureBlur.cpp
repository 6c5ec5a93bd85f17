/*
 * Makes a reduced, blurred copy of a picture with the graphics device. The picture is first shrunk
 * into blurTexture_; each round then blurs vertically into a temporary target and horizontally
 * back, so the result always ends in blurTexture_. The material is made once and kept, the target
 * anew for each picture.
 */
#include "ui/toolkit/alerts/PictureBlur.h"

#include <algorithm>

#include "engine/render/Graphics.h"
#include "engine/render/Shader.h"

namespace Corvane::Interface {

using Engine::RenderTarget;

const Engine::Ref<RenderTarget>& PictureBlur::Update(const Engine::Ref<Engine::Texture>& picture) {
    constexpr int Vertical = 1, Horizontal = 2;  // passes of the shader
    // Dropped first, so that the early return below hands out null and not the previous copy.
    blurTexture_ = nullptr;
    if (!blurMaterial_)
        if (Engine::Shader* shader = Engine::Shader::Find("Corvane/Blur"))
            blurMaterial_ = Engine::Make<Engine::Material>(shader);
    if (!picture || !blurMaterial_ || !Engine::Graphics::HasContext())
        return blurTexture_;
    const int width = std::max(1, picture->Width() / downsample);
    const int height = std::max(1, picture->Height() / downsample);
    blurTexture_ = Engine::Make<RenderTarget>(width, height, 0);
    RenderTarget::Blit(picture.Get(), blurTexture_.Get());
    const auto between = RenderTarget::Temporary(width, height);
    for (int i = 0; i < blurIterations; ++i) {
        // For a copy 320 wide the first round gives 0.01 * 320 + 0 = 3.2, the second 4.2.
        const auto spacing = [&](int length) { return blurSize * float(length) + float(i); };
        blurMaterial_->SetVector("_Parameter", {spacing(width), spacing(height), 0, 1});
        RenderTarget::Blit(blurTexture_.Get(), between.Get(), *blurMaterial_, Vertical);
        RenderTarget::Blit(between.Get(), blurTexture_.Get(), *blurMaterial_, Horizontal);
    }
    RenderTarget::Release(between);
    return blurTexture_;
}

}  // namespace Corvane::Interface
