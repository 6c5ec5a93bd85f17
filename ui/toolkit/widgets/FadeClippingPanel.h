#pragma once

#include "engine/render/Material.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Interface {

/// A clipping panel whose picture gets transparent towards its edges.
class FadeClippingPanel : public ClippingPanel {
    ENGINE_CLASS(FadeClippingPanel)

public:
    Engine::Ref<Engine::Shader> fadeShader;
    // Widths in points; 0: a hard edge.
    float topFade = 0;
    float bottomFade = 0;
    float leftFade = 0;
    float rightFade = 0;

    /// Null without a shader.
    Engine::Ref<Engine::Material> material();

    void OnCreate() override;
    void OnRenderImage(Engine::RenderTarget* source, Engine::RenderTarget* destination) override;

private:
    Engine::Ref<Engine::Material> material_;
    Engine::Ref<Engine::Material> plainMaterial_;  // Without a fade
    bool hasVertical_ = false;
    bool hasHorizontal_ = false;
};

}  // namespace Corvane::Interface
