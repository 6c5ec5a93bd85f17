#pragma once

#include <memory>
#include <string>
#include <utility>

#include "resources/loader/LodResourceCache.h"
#include "resources/loader/LodResourceLoader.h"

/// Other forms of the loader's operations.
namespace Corvane::LodResourceLoaderExtensions {

using Loader = LodResourceLoader;

// Name and level stand in the records.

inline MeshWork EnqueueLoadMeshAsyncWithParams(Loader& loader, Loader::Source source,
                                               Loader::MeshParams parameters,
                                               Loader::MeshCallback callback) {
    return loader.EnqueueLoadMeshAsync("", {}, std::move(callback), source, std::move(parameters));
}

inline TextureWork EnqueueLoadTextureAsyncWithParams(Loader& loader, Loader::Source source,
                                                     Loader::TextureParams parameters,
                                                     Loader::TextureCallback callback) {
    return loader.EnqueueLoadTextureAsync("", {}, std::move(callback), source,
                                          std::move(parameters));
}

inline MeshAndMaterialWork EnqueueLoadMeshAndMaterialAsyncWithParams(
    Loader& loader, const std::string& shaderName, Loader::Source source,
    Loader::MeshParams meshParameters, Loader::MaterialParams materialParameters,
    Loader::MeshAndMaterialCallback callback) {
    return loader.EnqueueLoadMeshAndMaterialAsync(shaderName, "", "", {}, std::move(callback),
                                                  source, source, std::move(meshParameters),
                                                  std::move(materialParameters));
}

/// Runs a load. With `makePersistent` what it delivers stays loaded until
/// `LodResourceCache::RemoveAndDisposeUnusedPersistentResources`. `load` gets the callback to use.
template <class T, class Load>
std::shared_ptr<LodResourceLoadWork<LodResource<T>>> LoadAndMakePersistent(
    Load load, Loader::Callback<LodResource<T>> callback, bool makePersistent) {
    if (!makePersistent)
        return load(std::move(callback));
    const auto work = load([callback](const std::shared_ptr<LodResource<T>>& handle) {
        LodResourceCache::AddPersistentResource(handle);
        if (callback)
            callback(handle);
    });
    // Known at once, it isn't called back.
    if (work->IsCompleted())
        LodResourceCache::AddPersistentResource(work->LoadedResource());
    return work;
}

// The loader's operations of the same names, with that choice

inline MeshWork EnqueueLoadMeshAsync(Loader& loader, const std::string& name, Loader::Lod lod,
                                     Loader::MeshCallback callback, Loader::Source source,
                                     Loader::MeshParams parameters, bool makePersistent) {
    return LoadAndMakePersistent<Engine::Mesh>(
        [&](auto done) {
            return loader.EnqueueLoadMeshAsync(name, lod, std::move(done), source,
                                               std::move(parameters));
        },
        std::move(callback), makePersistent);
}

inline TextureWork EnqueueLoadTextureAsync(Loader& loader, const std::string& name, Loader::Lod lod,
                                           Loader::TextureCallback callback, Loader::Source source,
                                           Loader::TextureParams parameters, bool makePersistent) {
    return LoadAndMakePersistent<Engine::Texture>(
        [&](auto done) {
            return loader.EnqueueLoadTextureAsync(name, lod, std::move(done), source,
                                                  std::move(parameters));
        },
        std::move(callback), makePersistent);
}

inline SceneObjectWork EnqueueLoadSceneObjectAsync(
    Loader& loader, const std::string& name, Loader::Lod lod, Loader::SceneObjectCallback callback,
    Loader::Source source, Loader::SceneObjectParams parameters, bool makePersistent) {
    return LoadAndMakePersistent<Engine::Template>(
        [&](auto done) {
            return loader.EnqueueLoadSceneObjectAsync(name, lod, std::move(done), source,
                                                      std::move(parameters));
        },
        std::move(callback), makePersistent);
}

}  // namespace Corvane::LodResourceLoaderExtensions
