/*
 * Hangs a loaded model under a planet's node and fades it by the planet's size on the screen. The
 * loader's callback attaches the model; opacity and queue then reach its materials through
 * ForEachMaterial, which does nothing until the loader is ready. The size seen before a render
 * sets the opacity at once, while switching the model on or off waits for the next OnFrame.
 */
#include "sky/render/surfaces/AuroraSurface.h"

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/screen/SceneObjectExtensions.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::AuroraSurface, "Corvane.Sky.AuroraSurface")

namespace Corvane::Sky {

using Engine::Material;

void AuroraSurface::Describe(Engine::ClassBuilder<AuroraSurface>& c) {
    c.Field("templateLoader", &AuroraSurface::templateLoader);
}

void AuroraSurface::ForEachMaterial(const std::function<void(Material&)>& action) const {
    if (CanFade())
        Utils::UpdateMaterialRecursively(templateLoader->LodSceneObject(), action);
}

void AuroraSurface::ConfigureLoader() {
    templateLoader->LoadingComplete = [this](int lod) { LoadingComplete(lod); };
}

void AuroraSurface::LoadingComplete(int) {
    if (Engine::Node* model = templateLoader->LodSceneObject()) {
        model->SetParent(GetNode(), false);
        SceneObjectExtensions::SetLayerRecursively(model, GetNode()->Layer());
    }
    UpdateTransformation();
    UpdateMaterial();
}

void AuroraSurface::UpdateMaterial() {
    if (!CanFade())
        return;
    // Leaves out the fade by size, which OnMainSurfaceWillRender multiplies in.
    const float shown = StepFade() * mainColor.a;
    ForEachMaterial([&](Material& material) { material.SetFloat("_Opacity", shown); });
}

void AuroraSurface::OnFrame() {
    FadingSurface::OnFrame();
    Engine::Node* model = templateLoader ? templateLoader->LodSceneObject() : nullptr;
    if (model && model->ActiveSelf() != lodSceneObjectShouldBeActive)
        model->SetActive(lodSceneObjectShouldBeActive);
}

void AuroraSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) {
    // Runs from 0 at a size of 0.1 to 1 at 0.45, so 0.275 gives 0.5.
    const float fade = Engine::Math::InverseLerp(0.1f, 0.45f, info.verticalScreenSize);
    lodSceneObjectShouldBeActive = !Helper::Zero(fade);
    ForEachMaterial([&](Material& material) {
        material.SetFloat("_Opacity", fade * alphaAnim.Current() * mainColor.a);
    });
}

void AuroraSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    // An order of 2 gives 3023. Steps of ten keep the layers of neighbouring orders apart.
    ForEachMaterial([&](Material& material) { material.SetRenderQueue(info.order * 10 + 3003); });
}

}  // namespace Corvane::Sky
