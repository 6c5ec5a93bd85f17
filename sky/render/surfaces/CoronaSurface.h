#pragma once

#include "engine/render/RenderTarget.h"
#include "sky/render/surfaces/FadingSurface.h"

namespace Corvane::Sky {

/// The corona of a star: a picture of rays, drawn anew in each frame, on planes that cross the star
/// in all directions. Together they look like one volume.
///
/// The first corona makes the planes for all.
class CoronaSurface : public FadingSurface {
    ENGINE_CLASS(CoronaSurface)
public:
    int Seed = 0;  // of the planes' directions
    int PlaneCount = 8;
    float Radius = 1;  // half a plane's side, in radii of the star
    float FadePower = 2;
    float ClipPower = 2;
    Engine::Ref<Engine::Material> planesMaterial, coronaMaterial;
    // Of the template: what the picture is made of
    Engine::Ref<Engine::Mesh> ringMesh;
    Engine::Ref<Engine::Texture> noiseTexture, maskTexture;
    Engine::Ref<Engine::RenderTarget> coronaTexture;

    static Engine::Ref<Engine::Mesh>& planeMesh();
    void CreateMesh();
    void RenderCorona();

    void UpdateMaterial() override;
    void UpdateFadeColor(const Engine::Color& color) override;
    bool IsReady() const override { return true; }
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) override;
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) override;

    void OnEnable() override;
    void OnWillRender(Engine::Camera& camera) override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void MakeMaterials();
};

}  // namespace Corvane::Sky
