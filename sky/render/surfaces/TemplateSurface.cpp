/*
 * Passes light, colour, shadow and matrix to all materials of a model that a separate loader
 * brings in. ConfigureLoader ties the loader to this surface, and LoadingComplete brings a new
 * model up to date, since updates made before it arrived found no materials to change. Until then
 * most updates do nothing, because ForEachMaterial has no tree to walk.
 */
#include "sky/render/surfaces/TemplateSurface.h"

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::TemplateSurface, "Corvane.Sky.TemplateSurface")

namespace Corvane::Sky {

using Engine::Material;

void TemplateSurface::Describe(Engine::ClassBuilder<TemplateSurface>& c) {
    c.Field("templateLoader", &TemplateSurface::templateLoader);
}

void TemplateSurface::ForEachMaterial(const std::function<void(Material&)>& action) const {
    if (Engine::Node* model = templateLoader ? templateLoader->LodSceneObject() : nullptr)
        Utils::UpdateMaterialRecursively(model, action);
}

Engine::Bounds TemplateSurface::Shape() const {
    const Engine::Node* model = templateLoader ? templateLoader->LodSceneObject() : nullptr;
    // The bounds come from one mesh filter found in the tree, in that mesh's own coordinates, not
    // from the whole model. Without a model or mesh they are default bounds.
    const auto* filter = model ? model->GetInChildren<Engine::MeshFilter>(false) : nullptr;
    const auto mesh = filter ? filter->SharedMesh() : nullptr;
    return mesh ? mesh->Bounds() : Engine::Bounds();
}

void TemplateSurface::ConfigureLoader() {
    std::string& path = templateLoader->sourcePath;
    // The tag is appended to the loader's own path, so this must run once per loader. "Models" and
    // the tag "x" become "Models/x"; an empty path becomes just "x".
    path += (path.empty() ? "" : "/") + solarObject()->tag();
    // Both callbacks hold a bare pointer to this surface, so it must outlive the loader's use of
    // them.
    templateLoader->NeededLOD = [this] { return baseBody->LODNumber(); };
    templateLoader->LoadingComplete = [this](int lod) { LoadingComplete(lod); };
}

void TemplateSurface::LoadResources() {
    // Set before the request, so that the loader already knows it when loading starts.
    templateLoader->isAwaited = SkyCoreBase::IsBusy(solarObject());
    templateLoader->LoadResources();
}

void TemplateSurface::UnloadResources() {
    Engine::Log::Info("Template UnloadResources");
    templateLoader->UnloadResources();
}

bool TemplateSurface::IsReady() const {
    return templateLoader && templateLoader->IsReady();
}

void TemplateSurface::LoadingComplete(int) {
    // The new nodes take on the layer of this surface's node, so that cameras which choose by
    // layer treat both alike.
    if (Engine::Node* model = templateLoader->LodSceneObject())
        Utils::SetLayerRecursively(model, GetNode()->Layer());
    FitHitSphere();
    UpdateTransformation();
    UpdateMaterial();
}

void TemplateSurface::UpdateTransformation() {
    ForEachMaterial([this](Material& material) { material.SetMatrix("mvp1", mvp1); });
}

void TemplateSurface::UpdateLightDirection() const {
    // The direction is turned into the node's frame, so it has to be sent again whenever the node
    // or the light turns; UpdateMaterial does so on each call.
    const Engine::Vector3 light = GetNode()->InverseTransformDirection(
        static_cast<Engine::Vector3>(baseBody->bodyObject->LightDirection()));
    ForEachMaterial([&](Material& material) {
        material.SetVector("_LightDir", {light.x, light.y, light.z, 0});
    });
}

void TemplateSurface::UpdateMaterial() {
    UpdateLightDirection();
    UpdateColors(ColorInUse());
    UpdateShadowIntensity(*solarObject()->baseObject, SkyCoreBase::Viewer()->Position());
    // Unlike the steps above, this walks the tree from the surface's own node, so it also runs
    // while no model is loaded.
    Utils::UpdateMaterialRecursively(GetNode(), [this](Material& material) {
        Helper::SetKeywords(&material, keywordsOn, keywordsOff);
    });
}

void TemplateSurface::UpdateColors(const Engine::Color& color) {
    ForEachMaterial([&](Material& material) { material.SetColor("_Color", color); });
}

void TemplateSurface::UpdateFadeColor(const Engine::Color& color) {
    ForEachMaterial([&](Material& material) { material.SetColor("_FadeColor", color); });
}

void TemplateSurface::UpdateShadowIntensity(BaseSolarObject& obj,
                                            const MathLib::Vector3D& observer) {
    const float shadow = CalculateShadow(obj, observer);
    ForEachMaterial([&](Material& material) {
        // The two parts add up to 1: a shadow of 0.3 is sent as 0.3 and 0.7.
        material.SetVector("_ShadowIntensity", {shadow, 1 - shadow, 0, 0});
    });
}

}  // namespace Corvane::Sky
