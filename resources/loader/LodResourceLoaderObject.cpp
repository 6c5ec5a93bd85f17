/*
 * Loads a mesh and a material for the level in targetLOD_ and puts them on the filter and the
 * renderer. LoadTargetLOD cancels the works still pending, then loads the two either separately or
 * as a pair. Results from a cache, from a work complete on return and from a callback all pass
 * through LoadMeshCompletion and LoadMaterialCompletion, and FinishLoad closes the load once both
 * are known. lodMesh_ and lodMaterial_ hold the current handles; a mesh goes on the filter only
 * once there is a material.
 */
#include "resources/loader/LodResourceLoaderObject.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "resources/loader/LodResourceLoader.h"

namespace Corvane {

ENGINE_REGISTER(LodResourceLoaderObject, "Corvane.LodResourceLoaderObject")

void LodResourceLoaderObject::Describe(Engine::ClassBuilder<LodResourceLoaderObject>& c) {
    using This = LodResourceLoaderObject;
    c.Field("meshFilter", &This::meshFilter)
        .Field("meshRenderer", &This::meshRenderer)
        .Field("shaders", &This::shaders)
        .Field("meshPath", &This::meshPath)
        .Field("meshType", &This::meshType)
        .Field("texturesPath", &This::texturesPath)
        .Field("texturesType", &This::texturesType)
        .Field("meshAndMaterialAreNotSynced", &This::meshAndMaterialAreNotSynced);
}

/// Whether the two results of a load were accepted, as far as they are known.
struct LodResourceLoaderObject::Halves {
    // Empty means still pending, false means that nothing was found. A result passed over for a
    // better one on show counts as true.
    std::optional<bool> mesh;
    std::optional<bool> material;
};

std::string LodResourceLoaderObject::ShaderByLOD(int lod) const {
    if (shaders.empty())
        return "";
    // Starts at the wanted level, or the nearest one in range, and goes down to the first name
    // that isn't empty. With "A", "", "B", level 1 gives "A" and level 7 gives "B". The empty list
    // has to be ruled out before, as std::clamp needs a valid range.
    for (int i = std::clamp(lod, 0, static_cast<int>(shaders.size()) - 1); i >= 0; --i)
        if (!shaders[i].empty())
            return shaders[i];
    return shaders[0];
}

void LodResourceLoaderObject::LoadTargetLOD() {
    // A cancelled work doesn't call back, so a result for an earlier target can't be taken for the
    // new one. The member is emptied first, and the loop runs over the list taken out.
    for (const auto& work : std::exchange(loadWorks_, {}))
        work->Cancel();
    std::shared_ptr<LodMaterialLoadParams> parameters;
    if (materialTextureNameParams) {
        parameters = std::make_shared<LodMaterialLoadParams>();
        parameters->MaterialTextureNameToParams = materialTextureNameParams(targetLOD_);
    }
    if (meshAndMaterialAreNotSynced)
        LoadSeparately(parameters);
    else
        LoadAsPair(parameters);
}

void LodResourceLoaderObject::LoadSeparately(
    const std::shared_ptr<LodMaterialLoadParams>& parameters) {
    // While no material is there yet, a cached one of level 0 bridges the wait. It also lets a
    // mesh that arrives before the real material be shown at once.
    if (const auto poorest = materialLodCache_.find(0);
        !lodMaterial_ && poorest != materialLodCache_.end()) {
        lodMaterial_ = poorest->second;
        if (meshRenderer) {
            ShowMaterial();
            if (MaterialLoaded)
                MaterialLoaded(0);
        }
    }
    // Shared by both callbacks, which can run long after this method has returned. Whichever
    // result comes second finds both values set and finishes the load.
    const auto halves = std::make_shared<Halves>();
    const auto finish = [this, halves] {
        if (halves->mesh && halves->material)
            FinishLoad(*halves->material, *halves->mesh);
    };
    // A callback may come after this component's end, which its reference then tells.
    const Engine::Ref<LodResourceLoaderObject> self(this);
    LodResourceLoader& loader = LodResourceLoader::MainLoader();

    // A cached mesh completes its half right here; finish waits until the material's half has been
    // dealt with too.
    if (const auto cached = meshLodCache_.find(targetLOD_); cached != meshLodCache_.end())
        halves->mesh = LoadMeshCompletion(MeshHandle(cached->second));
    else {
        const MeshWork work = loader.LoadMeshAsync(
            meshPath, Lod(),
            [=, this](const MeshHandle& mesh) {
                if (!self)
                    return;
                halves->mesh = LoadMeshCompletion(mesh);
                finish();
            },
            meshType);
        // A work complete on return doesn't call back, so its result is taken here. Only pending
        // works are kept for cancelling.
        if (work->IsCompleted())
            halves->mesh = LoadMeshCompletion(work->LoadedResource());
        else
            loadWorks_.push_back(work);
    }

    const std::string shader = ShaderByLOD(targetLOD_);
    const auto take = [=, this](const MaterialHandle& material) {
        if (!self)
            return;
        halves->material = LoadMaterialCompletion(material);
        finish();
    };
    // The mesh load above begins at once in either case; the material waits its turn in the
    // loader's queue unless isAwaited is set.
    const MaterialWork work =
        isAwaited
            ? loader.LoadMaterialAsync(shader, texturesPath, Lod(), take, texturesType, parameters)
            : loader.EnqueueLoadMaterialAsync(shader, texturesPath, Lod(), take, texturesType,
                                              parameters);
    if (work->IsCompleted())
        halves->material = LoadMaterialCompletion(work->LoadedResource());
    else
        loadWorks_.push_back(work);
    // Needed when both halves were known at once, since no callback would then finish the load. If
    // one is pending, this does nothing and its callback finishes.
    finish();
}

void LodResourceLoaderObject::LoadAsPair(const std::shared_ptr<LodMaterialLoadParams>& parameters) {
    const auto mesh = meshLodCache_.find(targetLOD_);
    const auto material = materialLodCache_.find(targetLOD_);
    // Both must be cached, or both are requested again. LoadMaterialCompletion stores materials
    // under level 0 alone, so it fills this shortcut only for a target of 0.
    if (mesh != meshLodCache_.end() && material != materialLodCache_.end()) {
        LoadCompletion(MeshHandle(mesh->second), MaterialHandle(material->second));
        return;
    }
    // Without a pair both handles are null: what is shown stays, and the load ends without
    // LoadingComplete.
    const auto take = [this](const std::shared_ptr<LodMeshAndMaterial>& pair) {
        LoadCompletion(pair ? pair->LodMesh : nullptr, pair ? pair->LodMaterial : nullptr);
    };
    // The callback tests this reference before it calls `take`, which uses the bare `this`.
    const Engine::Ref<LodResourceLoaderObject> self(this);
    const auto load = isAwaited ? &LodResourceLoader::LoadMeshAndMaterialAsync
                                : &LodResourceLoader::EnqueueLoadMeshAndMaterialAsync;
    const MeshAndMaterialWork work = (LodResourceLoader::MainLoader().*load)(
        ShaderByLOD(targetLOD_), texturesPath, meshPath, Lod(),
        [=](const std::shared_ptr<LodMeshAndMaterial>& pair) {
            if (self)
                take(pair);
        },
        meshType, texturesType, nullptr, parameters);
    if (work->IsCompleted())
        take(work->LoadedResource());
    else
        loadWorks_.push_back(work);
}

void LodResourceLoaderObject::LoadCompletion(const MeshHandle& mesh,
                                             const MaterialHandle& material) {
    // With the material first, a mesh can go on the filter directly, before MeshLoaded is raised.
    const bool materialAccepted = LoadMaterialCompletion(material);
    const bool meshAccepted = LoadMeshCompletion(mesh);
    FinishLoad(materialAccepted, meshAccepted);
}

void LodResourceLoaderObject::FinishLoad(bool materialAccepted, bool meshAccepted) {
    if (materialAccepted && meshAccepted && LoadingComplete)
        LoadingComplete(targetLOD_);
    // This happens after a failure as well, and after LoadingComplete has returned.
    isLoading_ = false;
}

bool LodResourceLoaderObject::IsPoorer(const LodResourceBase& delivered,
                                       const LodResourceBase* shown) const {
    // True only if the result misses the target and is worse than what is shown. With target 5 and
    // level 4 on show, a delivered 2 is poorer; with target 2 it isn't, as the lower level is then
    // wanted. A missing level on either side gives false.
    return delivered.Lod() && *delivered.Lod() < targetLOD_ && shown && shown->Lod() &&
           *shown->Lod() > *delivered.Lod();
}

bool LodResourceLoaderObject::LoadMeshCompletion(const MeshHandle& mesh) {
    if (!mesh)
        return false;
    // The better mesh stays, yet the load counts as successful. MeshLoaded isn't raised and the
    // poorer mesh isn't cached.
    if (IsPoorer(*mesh, lodMesh_.get()))
        return true;
    lodMesh_ = mesh;
    // The key is the level delivered, not the one wanted: a level 3 mesh that stands in for 5 is
    // found again under 3 only.
    if (CacheZeroLodIsEnabled() && mesh->Lod())
        meshLodCache_[*mesh->Lod()] = mesh;
    // Without a material it would be drawn in the colour of missing ones.
    if (lodMaterial_)
        ShowMesh();
    // The level reported is the target, even if a lower one was delivered.
    if (MeshLoaded)
        MeshLoaded(targetLOD_);
    return true;
}

bool LodResourceLoaderObject::LoadMaterialCompletion(const MaterialHandle& material) {
    if (!material)
        return false;
    // Caching comes before the checks below, so a level 0 material is kept for later even if it
    // isn't shown now.
    if (CacheZeroLodIsEnabled() && material->Lod() == 0)
        materialLodCache_[0] = material;
    // Unloaded meanwhile.
    if (targetLOD_ < 0 || IsPoorer(*material, lodMaterial_.get()))
        return true;
    lodMaterial_ = material;
    ShowMaterial();
    // A mesh that arrived before any material has been waiting in lodMesh_ for this moment.
    if (!meshIsSet_ && lodMesh_)
        ShowMesh();
    if (MaterialLoaded)
        MaterialLoaded(targetLOD_);
    return true;
}

// Needs lodMesh_ to be set. Without a filter meshIsSet_ stays false, so the next accepted material
// tries again.
void LodResourceLoaderObject::ShowMesh() {
    if (!meshFilter)
        return;
    meshFilter->SetSharedMesh(lodMesh_->Asset());
    meshIsSet_ = true;
}

void LodResourceLoaderObject::ShowMaterial() {
    if (meshRenderer)
        meshRenderer->SetOwnMaterial(lodMaterial_->Asset());
}

void LodResourceLoaderObject::UnloadResources() {
    if (meshRenderer)
        meshRenderer->SetSharedMaterials({});
    lodMaterial_ = nullptr;
    lodMesh_ = nullptr;
    if (meshFilter)
        meshFilter->SetSharedMesh(nullptr);
    // Otherwise the next material would take the mesh for shown and leave a waiting one off the
    // filter.
    meshIsSet_ = false;
    BaseResourceLoaderObject::UnloadResources();
}

void LodResourceLoaderObject::ClearLodCache() {
    // What is on show stays, because lodMesh_ and lodMaterial_ hold handles of their own.
    meshLodCache_.clear();
    materialLodCache_.clear();
}

}  // namespace Corvane
