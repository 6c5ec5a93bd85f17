/*
 * Blurs chosen rectangles of a camera's picture. SetBluredRects stores them, and OnRenderImage
 * first copies the sharp picture to the destination, then runs Blur for each rectangle. Blur draws
 * the rectangle with a margin into a smaller temporary buffer, lets Soften pass it from buffer to
 * buffer, and draws the middle back over the sharp picture. The temporary buffers are released by
 * hand, each once its content has been drawn on.
 */
#include "foundation/screen/BlurManager.h"

#include <cmath>

#include "engine/render/Immediate.h"
#include "engine/runtime/Screen.h"
#include "foundation/screen/ActiveRenderTexture.h"
#include "foundation/screen/GLExt.h"

using Engine::Material;
using Engine::Rect;
using Engine::Ref;
using Engine::RenderTarget;

ENGINE_REGISTER(BlurManager, "BlurManager")

void BlurManager::Describe(Engine::ClassBuilder<BlurManager>& c) {
    c.Field("blurShader", &BlurManager::blurShader)
        .Field("screenShader", &BlurManager::screenShader)
        .Field("blurType", &BlurManager::blurType)
        .Field("blurIterations", &BlurManager::blurIterations)
        .Field("downsample", &BlurManager::downsample)
        .Field("blurSize", &BlurManager::blurSize)
        .Field("blurSpread", &BlurManager::blurSpread);
}

namespace {

/// Draws a part of a picture, in pixels, over a part of the target.
void DrawPart(RenderTarget& picture, const Rect& from, RenderTarget* target, const Rect& to,
              Material& material) {
    const auto pictureWidth = static_cast<float>(picture.Width());
    const auto pictureHeight = static_cast<float>(picture.Height());
    // A null target is the screen, which then supplies the size.
    const int width = target ? target->Width() : Engine::Screen::Width();
    const int height = target ? target->Height() : Engine::Screen::Height();
    ActiveRenderTexture::Set(target);
    Engine::Immediate::PushMatrix();
    Engine::Immediate::LoadPixelMatrix(0, static_cast<float>(width), 0, static_cast<float>(height));
    material.SetMainTexture(Ref<Engine::Texture>(&picture));
    // The source part is passed as shares of the picture's size, so x = 50 in a picture 200 wide
    // becomes 0.25, while `to` stays in pixels.
    if (material.SetPass(0))
        GLExt::DrawQuad({from.x / pictureWidth, from.y / pictureHeight, from.width / pictureWidth,
                         from.height / pictureHeight},
                        to);
    Engine::Immediate::PopMatrix();
    ActiveRenderTexture::Reset();
    // Lets go of the picture, which may be a temporary buffer about to be released.
    material.SetMainTexture(nullptr);
}

Ref<RenderTarget> MakeBuffer(int width, int height) {
    const Ref<RenderTarget> buffer = RenderTarget::Temporary(width, height);
    // Samples beyond the border repeat the edge pixels instead of fetching those of the opposite
    // side.
    buffer->SetWrap(Engine::WrapMode::Clamp);
    return buffer;
}

Ref<Material> MakeMaterial(const Ref<Engine::Shader>& shader) {
    return shader ? Ref<Material>(new Material(shader.Get())) : nullptr;
}

}  // namespace

void BlurManager::SetBluredRects(std::vector<BluredRect> rects) {
    bluredRects_ = std::move(rects);
    const bool wanted = !bluredRects_.empty();
    // The new rectangles are already stored; only a change between none and some goes further.
    if (wanted == begin_)
        return;
    auto& handlers = wanted ? onBeginBlur : onEndBlur;
    if (handlers.HasHandlers())
        handlers.Raise(*this);
    else
        begin_ = wanted;
}

void BlurManager::OnRenderImage(RenderTarget* source, RenderTarget* destination) {
    RenderTarget& screen = screenTexture ? *screenTexture : *source;
    RenderTarget::Blit(&screen, destination);
    if (!begin_)
        return;
    // Made on first use and then kept. Without a shader it stays null, and the next picture tries
    // again.
    if (!blurMaterial_)
        blurMaterial_ = MakeMaterial(blurShader);
    if (!screenMaterial_)
        screenMaterial_ = MakeMaterial(screenShader);
    if (blurMaterial_ && screenMaterial_)
        for (const BluredRect& rect : bluredRects_)
            Blur(rect, screen, destination);
}

// Reads from `screen`, not from the destination, so one rectangle's result doesn't feed the next
// one's blur.
void BlurManager::Blur(const BluredRect& rect, RenderTarget& screen, RenderTarget* destination) {
    Rect inner = rect;
    GLExt::RoundToInt(inner);
    // Blurring mixes in what lies around, so a margin is blurred too and then left away.
    const float margin = 2 * blurSize;
    const Rect outer{inner.x - margin, inner.y - margin, inner.width + 2 * margin,
                     inner.height + 2 * margin};
    const auto scale = static_cast<float>(std::max(downsample, 1));
    // Rounded up so that a partly covered pixel still gets room. With blurSize 3 and downsample 2,
    // a 100 × 50 rectangle has a margin of 6, grows to 112 × 62 and gets a 56 × 31 buffer.
    Ref<RenderTarget> buffer = MakeBuffer(static_cast<int>(std::ceil(outer.width / scale)),
                                          static_cast<int>(std::ceil(outer.height / scale)));
    const Rect whole{0, 0, static_cast<float>(buffer->Width()),
                     static_cast<float>(buffer->Height())};
    DrawPart(screen, outer, buffer.Get(), whole, *blurMaterial_);
    // Soften replaces the buffer with one of equal size, so `whole` stays valid. With no
    // iterations only the first, scaled-down draw remains.
    for (int i = 0; i < blurIterations; ++i)
        Soften(buffer, i);

    // The margin in buffer pixels: in the example above 6 / 2 = 3, which leaves 50 × 25 to be
    // stretched over the 100 × 50 rectangle.
    const float edge = margin / scale;
    screenMaterial_->SetMainColor({1, 1, 1, rect.intensity});
    DrawPart(*buffer, {edge, edge, whole.width - 2 * edge, whole.height - 2 * edge}, destination,
             inner, *screenMaterial_);
    RenderTarget::Release(buffer);
}

void BlurManager::Soften(Ref<RenderTarget>& buffer, int iteration) {
    const auto step = static_cast<float>(iteration);
    // Draws the current buffer into a fresh one, releases the old and puts the new in its place.
    // The order matters: `draw` still reads the old buffer, and the caller's reference must end on
    // the newest.
    const auto pass = [&](auto draw) {
        const Ref<RenderTarget> next = MakeBuffer(buffer->Width(), buffer->Height());
        draw(next.Get());
        RenderTarget::Release(buffer);
        buffer = next;
    };
    if (blurType == BlurType::SimpleBlur) {
        // The four diagonal samples move outwards with each round: 0.5, 1.1, 1.7 at a spread of
        // 0.6.
        const float o = blurSpread * step + 0.5f;
        pass([&](RenderTarget* next) {
            RenderTarget::BlitTaps(buffer.Get(), next, *blurMaterial_, {-o, -o}, {-o, o}, {o, o},
                                   {o, -o});
        });
        return;
    }
    // Divided by the scale because the buffer is smaller, then widened by 1 each round: 1.5, 2.5,
    // 3.5 with the defaults.
    const float spacing = blurSize / static_cast<float>(std::max(downsample, 1)) + step;
    blurMaterial_->SetVector("_Parameter", {spacing, -spacing, 0, 0});
    const int vertical = blurType == BlurType::StandardGauss ? 1 : 3;
    // Shader passes 1 and 2 for StandardGauss, otherwise 3 and 4; the second works on the first
    // one's result.
    for (const int number : {vertical, vertical + 1})
        pass([&](RenderTarget* next) {
            RenderTarget::Blit(buffer.Get(), next, *blurMaterial_, number);
        });
}
