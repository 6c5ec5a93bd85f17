#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/threads/ICancelable.h"
#include "resources/loader/BaseResourceLoaderObject.h"
#include "resources/loader/LodLoadParams.h"
#include "resources/loader/LodResource.h"

namespace Corvane {

/// Shows a mesh and a material through the renderer of a node. What is on display is never replaced
/// by something poorer while the wanted level is above both.
class LodResourceLoaderObject : public BaseResourceLoaderObject {
    ENGINE_CLASS(LodResourceLoaderObject)

public:
    using TextureParams = std::map<std::string, std::shared_ptr<LodMaterialTextureLoadParams>>;

    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    /// One for each level; empty ones stand for the next lower.
    std::vector<std::string> shaders;
    std::string meshPath;
    ResourceSourceType meshType = ResourceSourceType::BuiltInResource;
    std::string texturesPath;
    ResourceSourceType texturesType = ResourceSourceType::BuiltInResource;
    /// Whether mesh and material come one by one, instead of both at once.
    bool meshAndMaterialAreNotSynced = false;
    /// Records for texture slots of a level; may be empty.
    std::function<TextureParams(int)> materialTextureNameParams;

    /// Called with the wanted level when one was put on display.
    std::function<void(int)> MeshLoaded;
    std::function<void(int)> MaterialLoaded;

    std::string ShaderByLOD(int lod) const;
    void UnloadResources() override;
    bool IsReady() const override { return lodMesh_ && lodMaterial_; }
    void ClearLodCache() override;

    /// What is on display; null when nothing is.
    const MeshHandle& LodMesh() const { return lodMesh_; }
    const MaterialHandle& LodMaterial() const { return lodMaterial_; }

protected:
    void LoadTargetLOD() override;

private:
    struct Halves;

    void LoadSeparately(const std::shared_ptr<LodMaterialLoadParams>& parameters);
    void LoadAsPair(const std::shared_ptr<LodMaterialLoadParams>& parameters);
    void LoadCompletion(const MeshHandle& mesh, const MaterialHandle& material);
    bool LoadMeshCompletion(const MeshHandle& mesh);
    bool LoadMaterialCompletion(const MaterialHandle& material);
    void FinishLoad(bool materialAccepted, bool meshAccepted);
    bool IsPoorer(const LodResourceBase& delivered, const LodResourceBase* shown) const;
    void ShowMesh();
    void ShowMaterial();

    MeshHandle lodMesh_;
    MaterialHandle lodMaterial_;
    std::map<int, MeshHandle> meshLodCache_;
    std::map<int, MaterialHandle> materialLodCache_;  // holds level 0 only
    bool meshIsSet_ = false;
    std::vector<std::shared_ptr<ICancelable>> loadWorks_;
};

}  // namespace Corvane
