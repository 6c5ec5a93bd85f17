/*
 * Bakes colour gradients into ramp textures, hands them to the globe's material and casts another
 * body's shadow on it. Init bakes the lighting ramp, and LoadingComplete puts it on the material
 * once that has loaded. The shadow ramp is baked only by RegenerateShadowLut, so a subclass has to
 * call that before its UpdateEclipse can write a shadow. When a camera is about to draw,
 * OnWillRender passes the view data on through the body.
 */
#include "sky/render/surfaces/NewSolidSurface.h"

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/render/helpers/Ramp.h"
#include "sky/render/surfaces/CameraView.h"
#include "sky/render/surfaces/EclipseShadow.h"

ENGINE_REGISTER(Corvane::Sky::NewSolidSurface, "Corvane.Sky.NewSolidSurface")

namespace Corvane::Sky {

using Engine::Vector4;

namespace {

constexpr const char* ShadowKeyword = "SHADOW_1";

Vector4 ToVector4(const MathLib::Vector3D& v) {
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z), 0};
}

}  // namespace

void NewSolidSurface::Describe(Engine::ClassBuilder<NewSolidSurface>& c) {
    using This = NewSolidSurface;
    c.Field("Power", &This::Power)
        .Field("Density", &This::Density)
        .Field("RimColor", &This::RimColor)
        .Field("lightingColor", &This::lightingColor)
        .Field("shadowColor", &This::shadowColor);
}

void NewSolidSurface::Init(BaseBody* body) {
    SolidSurface::Init(body);
    RegenerateLightingLut();
}

void NewSolidSurface::RegenerateLightingLut() {
    Ramp::Bake(lightingLut, lightingColor);
}

void NewSolidSurface::RegenerateShadowLut() {
    // Bake comes first, as it fills the whole ramp and would replace the white last step.
    Ramp::Bake(shadowLut, shadowColor);
    // Outside the penumbra there is no shadow, whatever the gradient says.
    shadowLut->SetPixel(0, Ramp::Steps - 1, Engine::Color::White);
    shadowLut->Apply();
}

void NewSolidSurface::UpdateMaterial() {
    // The base class goes first, so that the opacity of 1 set below is what remains.
    SolidSurface::UpdateMaterial();
    // Without the object's external alpha: the globe hides what lies behind it.
    if (auto* material = SharedMaterial())
        material->SetFloat("_Opacity", 1);
}

void NewSolidSurface::LoadingComplete(int lod) {
    SolidSurface::LoadingComplete(lod);
    if (auto* material = SharedMaterial()) {
        material->SetTexture("_LightingLut", lightingLut);
        // Power, Density and RimColor are written here and nowhere else in the class, so a later
        // change shows only after the next load.
        material->SetFloat("_Power", Power);
        material->SetFloat("_Density", Density);
        material->SetColor("_RimColor", RimColor);
    }
    // Raised last, so that listeners find the material filled in, and raised even when there is no
    // material.
    baseBody->RaiseMainSurfaceLoadingComplete(lod, this);
}

void NewSolidSurface::OnWillRender(Engine::Camera& camera) {
    if (!solarObject())
        return;
    FillRenderInfo(info, camera, *GetNode());
    baseBody->RaiseMainSurfaceWillRender(info);
}

void NewSolidSurface::WriteShadows(SolarObject& shadowObject, SolarObject& lightObject,
                                   Helper::Materials materials) {
    const MathLib::Vector3D place = baseBody->bodyObject->Position();
    const auto shadow =
        EclipseShadow::Between({lightObject.position, lightObject.baseObject->Radius},
                               {shadowObject.position, shadowObject.baseObject->Radius},
                               {place, baseBody->bodyObject->Radius()});
    // No shadow reaches this body, so the keyword must go, or the values of an earlier eclipse
    // would stay in use.
    if (!shadow) {
        DisableShadows(materials);
        return;
    }
    const float size = static_cast<float>(shadow->penumbraRadius);
    const float umbra = static_cast<float>(shadow->umbraRadius);
    for (const auto& material : materials) {
        if (!material)
            continue;
        material->SetTexture("_Shadow1Texture", shadowLut);
        material->SetVector("_Shadow1SP", ToVector4(shadow->planePoint));
        material->SetVector("_Shadow1SPNormal", ToVector4(-shadow->axis));
        material->SetFloat("_Shadow1SPDistance", static_cast<float>(shadow->planeDistance));
        material->SetFloat("_Shadow1ShadowSize", size);
        material->SetFloat("_Shadow1PenumbraSize", size - umbra);
        // Both factors map a width to 0.5, together the whole ramp. With a penumbra radius of 10
        // and an umbra radius of 4, the umbra gets 0.5 / 4 = 0.125 and the 6 beyond it 0.5 / 6 ≈
        // 0.083, so 4 · 0.125 + 6 · 0.083 ≈ 1.
        material->SetFloat("_Shadow1UmbraK", 0.5f / umbra);
        material->SetFloat("_Shadow1PenumbraK", 0.5f / (size - umbra));
        material->SetVector("_ShadowSRPos", ToVector4(place));
        material->EnableKeyword(ShadowKeyword);
    }
}

void NewSolidSurface::DisableShadows(Helper::Materials materials) {
    for (const auto& material : materials) {
        if (material)
            material->DisableKeyword(ShadowKeyword);
    }
}

void NewSolidSurface::UpdateEclipse(SolarObject* shadowObject) {
    // The air before the globe darkens with it.
    const auto& materials = meshRenderer->SharedMaterials();
    SolarObject* sun = Objects::sun();
    if (!shadowObject || !sun || !baseBody->bodyObject->IsInScene() ||
        Objects::Instance().FakeSizeProgress() != 0)
        DisableShadows(materials);
    else
        WriteShadows(*shadowObject, *sun, materials);
}

}  // namespace Corvane::Sky
