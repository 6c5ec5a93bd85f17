/*
 * Hangs the loaded model of a star's prominences below this node and keeps its colour, visibility
 * and draw order current. LoadingComplete finds the ProManager through which the other methods
 * reach the model; without one there is nothing to colour or to switch. When the main surface is
 * about to be drawn, the distance fade and a flag are set, and OnFrame later turns the model on or
 * off by that flag.
 */
#include "sky/render/surfaces/ProminencesSurface.h"

#include "engine/scene/Node.h"
#include "foundation/screen/SceneObjectExtensions.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::ProminencesSurface, "Corvane.Sky.ProminencesSurface")

namespace Corvane::Sky {

void ProminencesSurface::Describe(Engine::ClassBuilder<ProminencesSurface>& c) {
    c.Field("RenderQueueOffset", &ProminencesSurface::RenderQueueOffset)
        .Field("templateLoader", &ProminencesSurface::templateLoader);
}

Engine::Material* ProminencesSurface::SharedMaterial() const {
    return pro ? pro->material.Get() : nullptr;
}

void ProminencesSurface::ConfigureLoader() {
    templateLoader->LoadingComplete = [this](int lod) { LoadingComplete(lod); };
}

void ProminencesSurface::LoadingComplete(int) {
    constexpr float LoopScale = 0.1f;  // in radii of the star
    Engine::Node* model = templateLoader->LodSceneObject();
    if (!model)
        return;
    model->SetParent(GetNode(), false);
    SceneObjectExtensions::SetLayerRecursively(model, GetNode()->Layer());
    pro = model->Get<ProManager>();
    if (pro)
        pro->SetItemsScale(LoopScale);
    UpdateTransformation();
    UpdateMaterial();
}

void ProminencesSurface::UpdateMaterial() {
    if (!pro)
        return;
    const float fade = StepFade();
    // Alpha fades along with the colour: at a fade of 0.5, (1, 0.8, 0.6, 1) becomes (0.5, 0.4,
    // 0.3, 0.5).
    pro->color = {mainColor.r * fade, mainColor.g * fade, mainColor.b * fade, mainColor.a * fade};
    Helper::SetKeywords(SharedMaterial(), keywordsOn, keywordsOff);
}

void ProminencesSurface::UpdateFadeColor(const Engine::Color& color) {
    if (auto* material = SharedMaterial())
        material->SetColor("_FadeColor", color);
}

void ProminencesSurface::OnFrame() {
    UpdateTransformation();
    if (!IsReady() || !pro)
        return;
    if (pro->GetNode()->ActiveSelf() != prominenceShouldBeActive)
        pro->GetNode()->SetActive(prominenceShouldBeActive);
    UpdateMaterial();
}

void ProminencesSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) {
    if (!IsReady())
        return;
    // A height of 0.275 lies halfway and gives 0.5. At 0.1 the fade is 0, which clears the flag
    // and lets OnFrame switch the model off.
    const float fade = Engine::Math::InverseLerp(0.1f, 0.45f, info.verticalScreenSize);
    prominenceShouldBeActive = !Helper::Zero(fade);
    if (auto* material = SharedMaterial())
        material->SetFloat("_DistanceFade", fade);
}

void ProminencesSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    if (auto* material = SharedMaterial())
        material->SetRenderQueue(RenderQueueOffset + info.order * 10 + 2000);
}

}  // namespace Corvane::Sky
