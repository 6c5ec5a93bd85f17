#pragma once

#include "engine/core/Event.h"
#include "engine/math/Gradient.h"
#include "engine/render/Texture2D.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// The air of a planet, drawn twice: beyond the globe's edge as a shell of its own, and before the
/// globe as a further material on the globe's renderer. It borrows the globe's mesh and is ready
/// when that is there.
///
/// Radii count in the shell's own units, in which the planet's radius is `InnerMeshRadius`.
class AtmosphereSurface : public BaseSurface {
    ENGINE_CLASS(AtmosphereSurface)
public:
    Engine::Color Color = Engine::Color::White;
    float Brightness = 1;
    // Over the height of the Sun: 0 midnight, 1 noon
    Engine::Gradient LightingBrightness;
    Engine::Gradient LightingColor;
    float MieSharpness = 2;
    float MieStrength = 1;
    float RayleighStrength = 0.1f;
    float MiddlePower = 0;
    float MiddleRatio = 0.5f;  // of the height, where the change of power begins
    float OuterPower = 3;
    /// A thin line above the horizon by night, seen from near; black: none.
    Engine::Color NightGlow{0, 0, 0, 1};
    float OuterMeshRadius = 1;
    float InnerMeshRadius = 1;
    Engine::Gradient DensityColor;
    float DensityScale = 1;
    float Height = 0.1f;
    float Fog = 0;  // 0 to 1: shortens the way to the horizon

    // Constants of the scattering before the globe (O'Neil, GPU Gems 2, 2005)
    Engine::Color waveLength{0.65f, 0.57f, 0.475f, 1};  // micrometres
    float ESun = 15;
    float Kr = 0.0025f;
    float Km = 0.0015f;
    float rayleighScaleDepth = 0.25f;

    Engine::Ref<Engine::Material> innerMaterial, outerMaterial;
    Engine::Ref<Engine::Texture2D> atmosphereLut, lightingLut;
    Engine::Vector3 lightDir;  // in the scene

    float OuterRadius() const { return InnerMeshRadius + Height; }
    float MiddleRadius() const { return InnerMeshRadius + MiddleRatio * Height; }
    /// `clampedAltitude`: 0 near the ground, 1 from the shell on.
    float CalculateOuterPower(const Engine::Vector3& cameraPosition, float clampedAltitude) const;

    void OnMainSurfaceLoadingComplete(int lod, BaseSurface* surface);
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info);
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info);

    void Init(BaseBody* body) override;
    void UpdateMaterial() override;
    // It has no use for the body's matrix.
    void UpdateTransformation(const Engine::Matrix4x4&) override {}
    void UpdateTransformation() override {}
    void UpdateFadeColor(const Engine::Color& color) override;
    bool IsReady() const override { return bool(innerMeshFilter_); }

    void OnFrame() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void BakeRamps();
    void WriteScatteringConstants();
    void WriteInnerView(const Engine::Vector3& camera);

    Engine::Ref<Engine::MeshRenderer> outerRenderer_, innerRenderer_;
    Engine::Ref<Engine::MeshFilter> outerMeshFilter_, innerMeshFilter_;
    bool outerRendererShouldBeActive_ = false;
    Engine::Subscription loaded_, willRender_, sorted_;
};

}  // namespace Corvane::Sky
