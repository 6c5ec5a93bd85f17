/*
 * Draws the air of a globe with two materials: an outer one on this node's shell and an inner one
 * added to the globe's own renderer. Init makes materials and ramps and listens for the end of the
 * globe's loading, which brings the mesh and renderer that both parts need. UpdateMaterial writes
 * light and colour in each frame, while OnMainSurfaceWillRender writes what depends on the camera,
 * using the lightDir that UpdateMaterial stored. It also decides whether the shell is shown, and
 * OnFrame carries that out.
 */
#include "sky/render/surfaces/AtmosphereSurface.h"

#include <cmath>

#include "engine/scene/Node.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/helpers/Ramp.h"

ENGINE_REGISTER(Corvane::Sky::AtmosphereSurface, "Corvane.Sky.AtmosphereSurface")

namespace Corvane::Sky {

using Engine::Material;
using Engine::Ref;
using Engine::Vector3;
using Engine::Vector4;
using Engine::Math::InverseLerp;

namespace {

// How much larger than the globe the shell is drawn.
constexpr float ShellScale = 1.03f;

Vector4 ToVector4(const Vector3& v) {
    return {v.x, v.y, v.z, 0};
}

// Shorter waves scatter more, by the Rayleigh law: 0.475 gives about 19.6 and 0.65 about 5.6. No
// channel may be 0, since it divides.
float InverseFourthPower(float wave) {
    return 1 / std::pow(wave, 4.0f);
}

}  // namespace

void AtmosphereSurface::Describe(Engine::ClassBuilder<AtmosphereSurface>& c) {
    using This = AtmosphereSurface;
    c.Field("Color", &This::Color)
        .Field("Brightness", &This::Brightness)
        .Field("LightingBrightness", &This::LightingBrightness)
        .Field("LightingColor", &This::LightingColor)
        .Field("MieSharpness", &This::MieSharpness)
        .Field("MieStrength", &This::MieStrength)
        .Field("RayleighStrength", &This::RayleighStrength)
        .Field("MiddlePower", &This::MiddlePower)
        .Field("MiddleRatio", &This::MiddleRatio)
        .Field("OuterPower", &This::OuterPower)
        .Field("NightGlow", &This::NightGlow)
        .Field("OuterMeshRadius", &This::OuterMeshRadius)
        .Field("InnerMeshRadius", &This::InnerMeshRadius)
        .Field("DensityColor", &This::DensityColor)
        .Field("DensityScale", &This::DensityScale)
        .Field("Height", &This::Height)
        .Field("Fog", &This::Fog)
        .Field("waveLength", &This::waveLength)
        .Field("ESun", &This::ESun)
        .Field("Kr", &This::Kr)
        .Field("Km", &This::Km)
        .Field("rayleighScaleDepth", &This::rayleighScaleDepth);
}

void AtmosphereSurface::Init(BaseBody* body) {
    BaseSurface::Init(body);
    // Kept until OnDestroy, not just while enabled, so a globe that finishes loading in the
    // meantime isn't missed.
    loaded_ = body->eventMainSurfaceLoadingComplete.Add(
        [this](int lod, BaseSurface* surface) { OnMainSurfaceLoadingComplete(lod, surface); });
    GetNode()->SetLocalScale(Vector3::One * ShellScale);
    // Before the materials, which take the two ramps as textures.
    BakeRamps();

    innerMaterial = Helper::CreateTempMaterial("Corvane/AtmosphereInner");
    outerMaterial = Helper::CreateTempMaterial("Corvane/AtmosphereOuter");
    if (outerMaterial) {
        outerMaterial->SetTexture("_AtmosphereLut", atmosphereLut);
        outerMaterial->SetTexture("_LightingLut", lightingLut);
        outerMaterial->SetFloat("_AtmosphereScale", DensityScale);
        // The ground as a share of the outer radius: 1 of 1.25 is 0.8.
        outerMaterial->SetFloat("_Ground", Helper::Divide(InnerMeshRadius, OuterRadius()));
        outerMaterial->SetColor("_NightGlow", NightGlow);
    }
    outerRenderer_ = GetNode()->Get<Engine::MeshRenderer>();
    outerMeshFilter_ = GetNode()->Get<Engine::MeshFilter>();
    if (outerRenderer_)
        outerRenderer_->SetOwnMaterial(outerMaterial);
    WriteScatteringConstants();
    UpdateMaterial();
}

void AtmosphereSurface::BakeRamps() {
    Ramp::Bake(lightingLut, [this](float t) {
        const Engine::Color brightness = LightingBrightness.Evaluate(t);
        const Engine::Color color = LightingColor.Evaluate(t);
        const float r = brightness.r * color.r, g = brightness.g * color.g;
        const float b = brightness.b * color.b;
        // Alpha carries the luma of the lit colour; the weights add up to 1, so white gives 1.
        return Engine::Color{r, g, b, 0.299f * r + 0.587f * g + 0.114f * b};
    });
    Ramp::Bake(atmosphereLut, DensityColor);
}

void AtmosphereSurface::WriteScatteringConstants() {
    if (!innerMaterial)
        return;
    constexpr float FourPi = 4 * Engine::Math::Pi;
    innerMaterial->SetColor("_InvWaveLength",
                            {InverseFourthPower(waveLength.r), InverseFourthPower(waveLength.g),
                             InverseFourthPower(waveLength.b), 1});
    innerMaterial->SetFloat("_KrESun", Kr * ESun);
    innerMaterial->SetFloat("_KmESun", Km * ESun);
    innerMaterial->SetFloat("_Kr4PI", Kr * FourPi);
    innerMaterial->SetFloat("_Km4PI", Km * FourPi);
    innerMaterial->SetFloat("_ScaleDepth", rayleighScaleDepth);
}

void AtmosphereSurface::OnMainSurfaceLoadingComplete(int, BaseSurface* surface) {
    innerMeshFilter_ = surface->meshFilter;
    innerRenderer_ = surface->meshRenderer;
    // The inner air has no renderer of its own: it becomes one more material on the globe's, which
    // OnDestroy takes off again.
    Helper::AddMaterial(innerRenderer_.Get(), innerMaterial);
}

void AtmosphereSurface::UpdateMaterial() {
    IBodyProvider& body = *baseBody->bodyObject;
    const Engine::Matrix4x4 worldToLocal =
        Helper::Scaling(Helper::Divide(OuterMeshRadius, OuterRadius())) * GetNode()->WorldToLocal();
    Engine::Color color = Helper::Brighten(Color, Brightness);
    // Main colour and opacity set the alpha; that of Color is overwritten.
    color.a = mainColor.a * opacity;
    lightDir = static_cast<Vector3>(body.LightDirection());
    const Vector4 localLight = ToVector4(GetNode()->InverseTransformDirection(lightDir));

    if (outerMaterial) {
        outerMaterial->SetVector("_LightDir", localLight);
        outerMaterial->SetVector("_LightPosition",
                                 ToVector4(static_cast<Vector3>(body.LightPosition())));
        outerMaterial->SetColor("_Color", color);
        outerMaterial->SetMatrix("_WorldToLocal", worldToLocal);
        // The shell alone takes these; the inner material gets its scattering from Kr and Km in
        // WriteScatteringConstants.
        const Ref<Material> materials[] = {outerMaterial};
        Helper::WriteMie(MieSharpness, MieStrength, materials);
        Helper::WriteRayleigh(RayleighStrength, materials);
    }
    if (innerMaterial) {
        innerMaterial->SetVector("_LightDir", localLight);
        innerMaterial->SetColor("_Color", color);
    }
    Helper::SetKeywords(outerMaterial.Get(), keywordsOn, keywordsOff);
    Helper::SetKeywords(innerMaterial.Get(), keywordsOn, keywordsOff);
}

void AtmosphereSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) {
    if (outerMaterial) {
        const float altitude = InverseLerp(MiddleRadius(), OuterRadius(), info.localDistance);
        const float ground = Helper::Divide(InnerMeshRadius, OuterRadius());
        // In units of the outer radius, which is why the outer edge passed below is 1 and a
        // distance above 1 means outside.
        const float distance = Helper::Divide(info.localDistance, OuterRadius());
        // A screen size of 0.275 gives (0.275 - 0.1) / 0.35 = 0.5, and 0.1 gives 0.
        const float fade = InverseLerp(0.1f, 0.45f, info.verticalScreenSize);
        outerMaterial->SetFloat("_DistanceFade", fade);
        // Just noted here, for OnFrame to apply. The event belongs to the main surface, not to the
        // shell, so a hidden shell can come back.
        outerRendererShouldBeActive_ = !Helper::Zero(fade);

        float groundThickness = 0, skyThickness = 0;
        Helper::CalculateAtmosphereThicknessAtHorizon(ground, 1, distance, groundThickness,
                                                      skyThickness);
        if (distance > 1)
            EnableKeyword("CAMERA_OUTSIDE");
        else
            DisableKeyword("CAMERA_OUTSIDE");
        Helper::SetKeywords(outerMaterial.Get(), keywordsOn, keywordsOff);
        // A Fog of 0.2 leaves 0.8 of the thickness, so the reciprocal grows by a quarter.
        outerMaterial->SetFloat("_HorizonLengthRecip",
                                Helper::Reciprocal((1 - Fog) * skyThickness));
        outerMaterial->SetFloat("_Power", CalculateOuterPower(info.worldCameraPosition, altitude));
    }
    if (innerMeshFilter_) {
        // The shell shows the globe's mesh, made larger by ShellScale, and takes it anew each time
        // in case the globe has changed it.
        if (outerMeshFilter_)
            outerMeshFilter_->SetSharedMesh(innerMeshFilter_->SharedMesh());
        WriteInnerView(info.worldCameraPosition);
    }
}

void AtmosphereSurface::WriteInnerView(const Vector3& camera) {
    if (!innerMaterial)
        return;
    const Engine::Node& globe = *innerMeshFilter_->GetNode();
    const Vector3 local = globe.InverseTransformPoint(camera);
    // OuterRadius must be above InnerMeshRadius, as their gap divides. A gap of 0.25 gives 4.
    const float scale = 1 / (OuterRadius() - InnerMeshRadius);
    innerMaterial->SetFloat("_OuterRadius", OuterRadius());
    innerMaterial->SetFloat("_OuterRadius2", OuterRadius() * OuterRadius());
    innerMaterial->SetFloat("_InnerRadius", InnerMeshRadius);
    innerMaterial->SetFloat("_Scale", scale);
    innerMaterial->SetFloat("_ScaleOverScaleDepth", scale / rayleighScaleDepth);
    // One axis stands for all three, so the globe must be scaled evenly.
    innerMaterial->SetFloat("_ScaleRadius", globe.LossyScale().x);
    innerMaterial->SetVector("_CameraPos", ToVector4(local));
    innerMaterial->SetFloat("_CameraHeight2", local.SqrLength());
    // Written again here, so changes to the wave lengths or strengths show without a new Init.
    WriteScatteringConstants();
}

float AtmosphereSurface::CalculateOuterPower(const Vector3& cameraPosition,
                                             float clampedAltitude) const {
    const Vector3 direction = (cameraPosition - GetNode()->Position()).Normalized();
    const float sun = Vector3::Dot(lightDir, direction) * 0.5f + 0.5f;
    const float day = LightingBrightness.Evaluate(sun).a;
    // Equal to 1 - day * (1 - altitude): a day of 0.8 at altitude 0.5 gives 0.6. At altitude 1 it
    // is 1, so OuterPower holds whatever the light.
    const float t = (1 - clampedAltitude) * (1 - day) + clampedAltitude;
    return Engine::Math::Lerp(MiddlePower, OuterPower, t);
}

void AtmosphereSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    // With order 3 the inner material gets 2032 and the outer 2030; steps of ten keep the pairs of
    // other orders apart.
    if (innerMaterial)
        innerMaterial->SetRenderQueue(info.order * 10 + 2002);
    if (outerMaterial)
        outerMaterial->SetRenderQueue(info.order * 10 + 2000);
}

void AtmosphereSurface::UpdateFadeColor(const Engine::Color& color) {
    for (const Ref<Material>& material : {outerMaterial, innerMaterial}) {
        if (material)
            material->SetColor("_FadeColor", color);
    }
}

void AtmosphereSurface::OnFrame() {
    if (!baseBody)
        return;
    UpdateMaterial();
    if (outerRenderer_ && outerRenderer_->Enabled() != outerRendererShouldBeActive_)
        outerRenderer_->SetEnabled(outerRendererShouldBeActive_);
}

void AtmosphereSurface::OnEnable() {
    // Without a body there are no events to join, so it must be set before the surface is enabled.
    if (!baseBody)
        return;
    willRender_ = baseBody->eventMainSurfaceWillRender.Add(
        [this](const BaseBody::WillRenderInfo& info) { OnMainSurfaceWillRender(info); });
    sorted_ = baseBody->eventTransparentSort.Add(
        [this](const BaseBody::TransparentOrderInfo& info) { OnTransparentSorted(info); });
}

void AtmosphereSurface::OnDisable() {
    willRender_.Reset();
    sorted_.Reset();
}

void AtmosphereSurface::OnDestroy() {
    // First, so that no late load can add the inner material again. The material is dropped last,
    // because it is needed to find it on the globe's renderer.
    loaded_.Reset();
    Helper::RemoveMaterial(innerRenderer_.Get(), innerMaterial);
    if (outerRenderer_)
        outerRenderer_->SetOwnMaterial(nullptr);
    innerMaterial = outerMaterial = nullptr;
    atmosphereLut = lightingLut = nullptr;
}

}  // namespace Corvane::Sky
