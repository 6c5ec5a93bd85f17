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

/// Runs a load and keeps what it delivers until
/// `LodResourceCache::RemoveAndDisposeUnusedPersistentResources`. `load` gets the callback to use.
///
///     LoadAndMakePersistent<Engine::Mesh>([&](auto done) {
///         return loader.EnqueueLoadMeshAsync("Planets/Earth", 0, done); }, callback);
template <class T, class Load>
std::shared_ptr<LodResourceLoadWork<LodResource<T>>> LoadAndMakePersistent(
    Load load, Loader::Callback<LodResource<T>> callback = {}) {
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

}  // namespace Corvane::LodResourceLoaderExtensions
