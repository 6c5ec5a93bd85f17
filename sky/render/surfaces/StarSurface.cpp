/*
 * Loads a star's mesh and material for the level of detail that fits its size on the screen, and
 * keeps the material's colours and drifting maps up to date. LoadResources starts at most one load
 * at a time and Take receives the result, shows it and marks the surface ready. SurfaceUpdate then
 * refreshes scale and material each frame. UnloadResources returns everything to the state before
 * the first load.
 */
#include "sky/render/surfaces/StarSurface.h"

#include <algorithm>
#include <bit>

#include "engine/assets/Resources.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "resources/loader/LodResourceLoader.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/VisualState.h"
#include "sky/render/stars/StarLevel.h"
#include "sky/render/surfaces/DetailMaps.h"

ENGINE_REGISTER(Corvane::Sky::StarSurface, "Corvane.Sky.StarSurface")

namespace Corvane::Sky {

void StarSurface::Describe(Engine::ClassBuilder<StarSurface>& c) {
    using This = StarSurface;
    c.Field("color", &This::color)
        .Field("Size", &This::Size)
        .Field("meshRenderer", &This::meshRenderer)
        .Field("meshFilter", &This::meshFilter)
        .Field("shaders", &This::shaders)
        .Field("meshPrefix", &This::meshPrefix)
        .Field("textureName", &This::textureName)
        .Field("Speed", &This::Speed);
}

const std::string& StarSurface::ResourcesByLOD(int lod, const std::vector<std::string>& names) {
    // Walks down from the wanted level to the nearest one that has a name. With "a", "", "c", ""
    // level 3 gives "c" and level 1 gives "a"; level 9 is clamped to 3. The list must hold at
    // least one entry, and the result refers into it, so it must outlive the use.
    for (int i = std::clamp(lod, 0, static_cast<int>(names.size()) - 1); i > 0; --i) {
        if (!names[i].empty())
            return names[i];
    }
    return names.front();
}

void StarSurface::OnStart() {
    // The node starts hidden; whoever wants the star shown has to activate it.
    GetNode()->SetActive(false);
}

void StarSurface::SurfaceUpdate() {
    UpdateTransformation();
    UpdateMaterial();
}

void StarSurface::UpdateTransformation() {
    GetNode()->SetLocalScale(Engine::Vector3::One * Size);
}

float StarSurface::PixelSize() const {
    return static_cast<float>(Size * Engine::Screen::Height() / SkyCoreBase::Viewer()->Tan());
}

int StarSurface::LODNumber() const {
    const auto& preloads = VisualState::Current().SupportPreloadSelectedObject;
    // The cap comes before the cast because a tiny Tan() can make the size larger than an int
    // holds, even infinite.
    return preloads && preloads() ? StarLevelForScreen()
                                  : StarLevel(static_cast<int>(std::min(PixelSize(), 1e6f)));
}

void StarSurface::LoadResources() {
    const int lod = LODNumber();
    // While a load runs, a change of level is not queued; it is noticed by the next call after
    // Take has cleared isLoading_.
    if (lod == targetLOD || isLoading_)
        return;
    targetLOD = lod;
    isLoading_ = true;
    auto parameters = std::make_shared<LodMaterialLoadParams>();
    parameters->MaterialTextureNameToParams = StarDetailMaps(targetLOD);
    constexpr auto Source = ResourceSourceType::StreamingAssetsAssetBundle;
    const Engine::Ref<StarSurface> self(this);
    const MeshAndMaterialWork work =
        LodResourceLoader::MainLoader().EnqueueLoadMeshAndMaterialAsync(
            ResourcesByLOD(lod, shaders), textureName, meshPrefix, targetLOD,
            [self](const std::shared_ptr<LodMeshAndMaterial>& pair) {
                // The answer may come long after this call, so the surface is tested before it is
                // used.
                if (self)
                    self->Take(pair);
            },
            Source, Source, nullptr, parameters);
    // A work that is already finished is taken at once, so its result shows without waiting for a
    // later frame.
    if (work->IsCompleted())
        Take(work->LoadedResource());
}

void StarSurface::Take(const std::shared_ptr<LodMeshAndMaterial>& pair) {
    isLoading_ = false;
    if (!pair)
        return;
    // The level may have changed since the request: UnloadResources sets targetLOD to −1, so a
    // material that arrives late for another level is not put on.
    if (pair->LodMaterial && pair->LodMaterial->Lod() == targetLOD) {
        lodMaterial = pair->LodMaterial;
        meshRenderer->SetOwnMaterial(lodMaterial->Asset());
        UpdateTransformation();
        UpdateMaterial();
    }
    // Without a material there is nothing to draw the mesh with, so the surface stays unready and
    // currentLOD keeps its value.
    if (lodMaterial) {
        UpdateMesh(pair->LodMesh);
        currentLOD = targetLOD;
        SetIsReady(true);
    }
}

void StarSurface::UpdateMesh(const MeshHandle& mesh) {
    lodMesh = mesh;
    meshFilter->SetSharedMesh(mesh ? mesh->Asset() : nullptr);
}

void StarSurface::UnloadResources() {
    if (GetNode()->ActiveSelf())
        return;
    // The renderer and the filter let go of the assets first, and only then are the handles
    // dropped.
    meshRenderer->SetOwnMaterial(nullptr);
    meshFilter->SetSharedMesh(nullptr);
    lodMesh = nullptr;
    lodMaterial = nullptr;
    gradientTexture_ = nullptr;
    currentLOD = targetLOD = -1;
    SetIsReady(false);
}

Engine::Ref<Engine::Texture> StarSurface::GradientTexture() {
    // UnloadResources clears this field, so the texture is fetched again by the first
    // UpdateMaterial after a reload.
    if (!gradientTexture_)
        gradientTexture_ = Engine::Resources::Load<Engine::Texture>("Textures/Gradient");
    return gradientTexture_;
}

void StarSurface::UpdateMaterial() {
    const auto material = meshRenderer ? meshRenderer->OwnMaterial() : nullptr;
    if (!material)
        return;
    material->SetTexture("_LightTex", GradientTexture());
    DriftDetailMaps(*material, Speed);
    Engine::Color multiplier = Engine::Color::White;
    if (const auto& colors = VisualState::Current().GetColorByKey)
        multiplier = colors("starMultiplier", "");
    material->SetColor("_Color", {color.r * multiplier.r, color.g * multiplier.g,
                                  color.b * multiplier.b, color.a * multiplier.a});
}

void StarSurface::OnWillRender(Engine::Camera&) {
    // The height cancels out, leaving Size / Tan(). A star half as large as the screen is high
    // gets the factor 4.5.
    const float share = PixelSize() / static_cast<float>(Engine::Screen::Height());
    if (const auto material = meshRenderer ? meshRenderer->OwnMaterial() : nullptr)
        material->SetFloat("_AAFactor", Engine::Math::Lerp(3, 6, share));
}

}  // namespace Corvane::Sky
