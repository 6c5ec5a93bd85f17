/*
 * Draws a star's globe from loaded intensity maps, three tints and a flow that moves with time.
 * ConfigureLoader makes the loader call LoadingComplete when a material arrives, which then gets
 * its colours; UpdateMaterial keeps the values that change, density and phase, up to date.
 * OnWillRender announces the view through the body, and the subscriptions made in OnEnable bring
 * view and sorting order to this surface.
 */
#include "sky/render/surfaces/NewStarSurface.h"

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/surfaces/CameraView.h"
#include "sky/render/surfaces/FlowPhase.h"

ENGINE_REGISTER(Corvane::Sky::NewStarSurface, "Corvane.Sky.NewStarSurface")

namespace Corvane::Sky {

void NewStarSurface::Describe(Engine::ClassBuilder<NewStarSurface>& c) {
    using This = NewStarSurface;
    c.Field("RenderQueueOffset", &This::RenderQueueOffset)
        .Field("Power", &This::Power)
        .Field("Density", &This::Density)
        .Field("AnimationSpeed", &This::AnimationSpeed);
}

LodResourceLoaderObject* NewStarSurface::lodLoader() const {
    return dynamic_cast<LodResourceLoaderObject*>(loader());
}

Engine::Material* NewStarSurface::SharedMaterial() const {
    return meshRenderer ? meshRenderer->SharedMaterial().Get() : nullptr;
}

void NewStarSurface::ConfigureLoader() {
    // The loader has to be a LodResourceLoaderObject; with another kind the cast in lodLoader
    // yields null.
    LodResourceLoaderObject& resources = *lodLoader();
    resources.NeededLOD = [this] { return baseBody->LODNumber(); };
    resources.MaterialLoaded = [this](int lod) { LoadingComplete(lod); };
    resources.meshPath = "Planets/Default";
    resources.meshAndMaterialAreNotSynced = true;
}

void NewStarSurface::LoadingComplete(int lod) {
    // Around the poles the map is seen at a low angle.
    if (const auto map = SharedMaterial() ? SharedMaterial()->MainTexture() : nullptr)
        map->SetAnisotropy(8);
    BaseLoadingSurface::LoadingComplete(lod);
    // Has to follow each load, as the tints live in the material and a new one doesn't have them
    // yet.
    UpdateColors();
}

void NewStarSurface::UpdateColors() {
    auto* material = SharedMaterial();
    if (!material)
        return;
    const auto write = [&](const char* name, const Engine::Vector3& color) {
        material->SetVector(name, {color.x, color.y, color.z, 0});
    };
    material->SetFloat("_Power", Power);
    write("_DetailColor", detailColor);
    write("_Detail2Color", detail2Color);
    write("_ActivityColor", activityColor);
}

void NewStarSurface::UpdateMaterial() {
    if (auto* material = SharedMaterial()) {
        // Density is scaled by the current opacity: 0.5 · 10 gives 5. _Power doesn't depend on it
        // and is left to UpdateColors.
        material->SetFloat("_Density", opacity * Density);
        material->SetVector("_AnimPhase",
                            FlowPhase(Engine::Time::SinceSceneLoad(), AnimationSpeed));
        Helper::SetKeywords(material, keywordsOn, keywordsOff);
    }
}

void NewStarSurface::OnWillRender(Engine::Camera& camera) {
    if (!baseBody)
        return;
    FillRenderInfo(info, camera, *GetNode());
    baseBody->RaiseMainSurfaceWillRender(info);
}

void NewStarSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& seen) {
    UpdateFakeDistance(*this, seen, SharedMaterial());
}

void NewStarSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& order) {
    // Bodies lie ten queue places apart, which leaves room for offsets 0 to 9 within one: order 3
    // and offset 2 give 2 + 30 + 2000 = 2032.
    if (auto* material = SharedMaterial())
        material->SetRenderQueue(RenderQueueOffset + 10 * order.order + 2000);
}

void NewStarSurface::OnEnable() {
    // Enabled before it has a body, the surface gets no events until it is enabled again.
    if (!baseBody)
        return;
    willRender_ = baseBody->eventMainSurfaceWillRender.Add(
        [this](const BaseBody::WillRenderInfo& seen) { OnMainSurfaceWillRender(seen); });
    sorted_ = baseBody->eventTransparentSort.Add(
        [this](const BaseBody::TransparentOrderInfo& order) { OnTransparentSorted(order); });
}

void NewStarSurface::OnDisable() {
    willRender_.Reset();
    sorted_.Reset();
}

}  // namespace Corvane::Sky
