#pragma once

#include <vector>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"
#include "engine/math/Rect.h"
#include "engine/render/Material.h"
#include "engine/render/RenderTarget.h"
#include "engine/scene/Component.h"

/// A part of a camera's picture, in pixels.
struct BluredRect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    float intensity = 1;  // share of the blurred picture over the sharp one

    operator Engine::Rect() const { return {x, y, width, height}; }
    bool operator==(const BluredRect&) const = default;
};

enum class BlurType { StandardGauss, SgxGauss, SimpleBlur };

/// Blurs rectangles of the picture of the camera on its node, behind panels. Nothing in this
/// program asks for it.
class BlurManager : public Engine::Component {
    ENGINE_CLASS(BlurManager)

public:
    Engine::Ref<Engine::Shader> blurShader;
    Engine::Ref<Engine::Shader> screenShader;
    BlurType blurType = BlurType::SgxGauss;
    int blurIterations = 3;
    int downsample = 2;
    float blurSize = 3;
    float blurSpread = 0.6f;
    /// What is blurred; the camera's own picture until it is set.
    Engine::Ref<Engine::RenderTarget> screenTexture;

    /// Whoever handles one of them decides itself whether blurring begins or ends.
    Engine::Event<BlurManager&> onBeginBlur;
    Engine::Event<BlurManager&> onEndBlur;

    const std::vector<BluredRect>& bluredRects() const { return bluredRects_; }
    /// None end the blurring.
    void SetBluredRects(std::vector<BluredRect> rects);

    void OnRenderImage(Engine::RenderTarget* source, Engine::RenderTarget* destination) override;

private:
    void Blur(const BluredRect& rect, Engine::RenderTarget& screen,
              Engine::RenderTarget* destination);
    void Soften(Engine::Ref<Engine::RenderTarget>& buffer, int iteration);

    std::vector<BluredRect> bluredRects_;
    Engine::Ref<Engine::Material> blurMaterial_;
    Engine::Ref<Engine::Material> screenMaterial_;
    bool begin_ = false;
};
