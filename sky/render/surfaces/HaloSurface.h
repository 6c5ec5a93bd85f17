#pragma once

#include "engine/render/Texture.h"
#include "sky/render/surfaces/FadingSurface.h"

namespace Corvane::Sky {

/// A glow around a star that always faces the camera. The first halo makes the quad for all.
class HaloSurface : public FadingSurface {
    ENGINE_CLASS(HaloSurface)
public:
    Engine::Ref<Engine::Texture> texture;
    Engine::Color color = Engine::Color::White;
    float Radius = 2;  // half the quad's side, in radii of the star
    Engine::Ref<Engine::Material> planesMaterial;

    static Engine::Ref<Engine::Mesh>& planeMesh();
    void CreateMesh();

    void UpdateMaterial() override;
    void UpdateFadeColor(const Engine::Color& fadeColor) override;
    bool IsReady() const override { return true; }
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) override;
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) override;

    void OnEnable() override;
    void OnDestroy() override;
};

}  // namespace Corvane::Sky
