#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "foundation/threads/AsyncWorkQueue.h"
#include "resources/loader/LodLoadParams.h"
#include "resources/loader/LodResourceLoadWork.h"
#include "resources/loader/LodResourceLoaderHelper.h"

namespace Corvane {

/// Loads meshes, textures, materials and component templates by name and level of detail. A level
/// that no source has is replaced by the next lower one.
///
///     work = LodResourceLoader::MainLoader().LoadMeshAsync("Planets/Earth", 5, show);
///     if (work->IsCompleted())
///         show(work->LoadedResource());
///
/// A result that is known at once comes with the work, and **the callback isn't called**. Any later
/// one calls it exactly once, with null when nothing was found. Cancelling the work keeps it from
/// being called. The `Load…` forms begin at once, the `Enqueue…` forms wait for their turn, one
/// after the other. Main thread; needs the Dispatcher.
///
/// Textures, meshes and templates are shared by all who ask for them; a material belongs to its
/// request alone.
class LodResourceLoader {
public:
    using Lod = std::optional<int>;
    using Source = std::optional<ResourceSourceType>;
    template <class R>
    using Callback = std::function<void(const std::shared_ptr<R>&)>;
    using MeshCallback = Callback<LodResource<Engine::Mesh>>;
    using TextureCallback = Callback<LodResource<Engine::Texture>>;
    using MaterialCallback = Callback<LodResource<Engine::Material>>;
    using SceneObjectCallback = Callback<LodResource<Engine::Template>>;
    using MeshAndMaterialCallback = Callback<LodMeshAndMaterial>;
    using MeshParams = std::shared_ptr<LodMeshLoadParams>;
    using TextureParams = std::shared_ptr<LodTextureLoadParams>;
    using MaterialParams = std::shared_ptr<LodMaterialLoadParams>;
    using SceneObjectParams = std::shared_ptr<LodSceneObjectLoadParams>;

    /// The only one.
    static LodResourceLoader& MainLoader();

    LodResourceLoaderHelper Helper;

    MeshWork LoadMeshAsync(const std::string& name, Lod lod, MeshCallback callback = {},
                           Source source = {}, MeshParams parameters = {});
    MeshWork EnqueueLoadMeshAsync(const std::string& name, Lod lod, MeshCallback callback = {},
                                  Source source = {}, MeshParams parameters = {});
    TextureWork LoadTextureAsync(const std::string& name, Lod lod, TextureCallback callback = {},
                                 Source source = {}, TextureParams parameters = {});
    TextureWork EnqueueLoadTextureAsync(const std::string& name, Lod lod,
                                        TextureCallback callback = {}, Source source = {},
                                        TextureParams parameters = {});
    /// Templates have no usual places: without a source nothing is found.
    SceneObjectWork LoadSceneObjectAsync(const std::string& name, Lod lod,
                                         SceneObjectCallback callback = {}, Source source = {},
                                         SceneObjectParams parameters = {});
    SceneObjectWork EnqueueLoadSceneObjectAsync(const std::string& name, Lod lod,
                                                SceneObjectCallback callback = {},
                                                Source source = {},
                                                SceneObjectParams parameters = {});

    /// A new material with a texture in each of the shader's slots for which there is one: the slot
    /// "Night" of "Planets/Earth" takes "Planets/Night/Earth". `source` is the textures'.
    MaterialWork LoadMaterialAsync(const std::string& shaderName, const std::string& name, Lod lod,
                                   MaterialCallback callback = {}, Source source = {},
                                   MaterialParams parameters = {});
    MaterialWork EnqueueLoadMaterialAsync(const std::string& shaderName, const std::string& name,
                                          Lod lod, MaterialCallback callback = {},
                                          Source source = {}, MaterialParams parameters = {});
    /// Fills the caller's material, which is never destroyed here.
    MaterialWork LoadMaterialAsync(const Engine::Ref<Engine::Material>& materialToFill,
                                   const std::string& name, Lod lod, MaterialCallback callback = {},
                                   Source source = {}, MaterialParams parameters = {});
    MaterialWork EnqueueLoadMaterialAsync(const Engine::Ref<Engine::Material>& materialToFill,
                                          const std::string& name, Lod lod,
                                          MaterialCallback callback = {}, Source source = {},
                                          MaterialParams parameters = {});

    /// Both or none. An empty `meshName` stands for `name`.
    MeshAndMaterialWork LoadMeshAndMaterialAsync(const std::string& shaderName,
                                                 const std::string& name,
                                                 const std::string& meshName, Lod lod,
                                                 MeshAndMaterialCallback callback = {},
                                                 Source meshSource = {}, Source textureSource = {},
                                                 MeshParams meshParameters = {},
                                                 MaterialParams materialParameters = {});
    MeshAndMaterialWork EnqueueLoadMeshAndMaterialAsync(
        const std::string& shaderName, const std::string& name, const std::string& meshName,
        Lod lod, MeshAndMaterialCallback callback = {}, Source meshSource = {},
        Source textureSource = {}, MeshParams meshParameters = {},
        MaterialParams materialParameters = {});

    /// Drops the queued loads that haven't begun. Their works never complete.
    void ClearLoadQueue() { loadQueue_.Clear(); }
    bool IsProcessingEnqueuedLoads() const { return loadQueue_.IsProcessing(); }

private:
    LodResourceLoader() = default;

    AsyncWorkQueue loadQueue_;
};

}  // namespace Corvane
