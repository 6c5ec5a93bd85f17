/*
 * Passes load requests on to a LodResourceLoader in two other shapes: with name and level carried
 * by the parameter records, and with the choice to keep the result in LodResourceCache. Meshes,
 * textures and templates go through WithChoice, materials through two templates of their own, and
 * both ways end in LoadAndMakePersistent. That one registers the handle whether the work is
 * complete on return or calls back later. Nothing here has default arguments, so a caller passes
 * each one, with an empty callback or source where none is wanted.
 */
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "resources/loader/LodResourceCache.h"
#include "resources/loader/LodResourceLoader.h"

/// Other forms of the loader's operations.
namespace Corvane::LodResourceLoaderExtensions {

using Loader = LodResourceLoader;
template <class T>
using Work = std::shared_ptr<LodResourceLoadWork<LodResource<T>>>;
template <class T>
using Callback = Loader::Callback<LodResource<T>>;

// Name and level stand in the records.

inline MeshWork EnqueueLoadMeshAsyncWithParams(Loader& loader, Loader::Source source,
                                               Loader::MeshParams parameters,
                                               Loader::MeshCallback callback) {
    // The record is moved on, so a caller that wants to look at it later keeps a pointer of its
    // own.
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
    // The one source goes in twice, for the mesh and for the textures; only the loader's own form
    // can tell them apart.
    return loader.EnqueueLoadMeshAndMaterialAsync(shaderName, "", "", {}, std::move(callback),
                                                  source, source, std::move(meshParameters),
                                                  std::move(materialParameters));
}

/// Runs a load. With `makePersistent` the handle that it delivers is kept, and with it the
/// resource, until `LodResourceCache::RemoveAndDisposeUnusedPersistentResources`: don't dispose of
/// it. `load` gets the callback to use.
template <class T, class Load>
Work<T> LoadAndMakePersistent(Load load, Callback<T> callback, bool makePersistent) {
    // `load` runs once on either path and before this function returns. The lambdas below rely on
    // that: they capture by reference, and one moves its parameters out.
    if (!makePersistent)
        return load(std::move(callback));
    // The handle is registered before the caller's callback runs, so the resource stays even if
    // that callback drops its handle. An empty callback is fine, since the wrapper tests it.
    const Work<T> work = load([callback](const std::shared_ptr<LodResource<T>>& handle) {
        LodResourceCache::AddPersistentResource(handle);
        if (callback)
            callback(handle);
    });
    // Known at once, it isn't called back.
    if (work->IsCompleted())
        LodResourceCache::AddPersistentResource(work->LoadedResource());
    return work;
}

// The loader's operations of the same names, with that choice as last argument

template <class T, class P>
using Operation = Work<T> (Loader::*)(const std::string&, Loader::Lod, Callback<T>, Loader::Source,
                                      std::shared_ptr<P>);

// The member function is a template argument, so each instance is a plain function with a fixed
// target. Its signature must match Operation exactly, including the order of callback before
// source.
template <class T, class P, Operation<T, P> Load>
Work<T> WithChoice(Loader& loader, const std::string& name, Loader::Lod lod, Callback<T> callback,
                   Loader::Source source, std::shared_ptr<P> parameters, bool makePersistent) {
    const auto load = [&](Callback<T> done) {
        return (loader.*Load)(name, lod, std::move(done), source, std::move(parameters));
    };
    return LoadAndMakePersistent<T>(load, std::move(callback), makePersistent);
}

// These are pointers to finished instances, not templates: nothing is deduced at the call, so a
// lambda converts to the callback type and `{}` or nullptr can be passed.
inline constexpr auto LoadMeshAsync =
    WithChoice<Engine::Mesh, LodMeshLoadParams, &Loader::LoadMeshAsync>;
inline constexpr auto EnqueueLoadMeshAsync =
    WithChoice<Engine::Mesh, LodMeshLoadParams, &Loader::EnqueueLoadMeshAsync>;
inline constexpr auto LoadTextureAsync =
    WithChoice<Engine::Texture, LodTextureLoadParams, &Loader::LoadTextureAsync>;
inline constexpr auto EnqueueLoadTextureAsync =
    WithChoice<Engine::Texture, LodTextureLoadParams, &Loader::EnqueueLoadTextureAsync>;
inline constexpr auto LoadSceneObjectAsync =
    WithChoice<Engine::Template, LodSceneObjectLoadParams, &Loader::LoadSceneObjectAsync>;
inline constexpr auto EnqueueLoadSceneObjectAsync =
    WithChoice<Engine::Template, LodSceneObjectLoadParams, &Loader::EnqueueLoadSceneObjectAsync>;

/// `shader` is a shader's name or the material to fill.
template <class Shader>
MaterialWork LoadMaterialAsync(Loader& loader, const Shader& shader, const std::string& name,
                               Loader::Lod lod, Loader::MaterialCallback callback,
                               Loader::Source source, Loader::MaterialParams parameters,
                               bool makePersistent) {
    // The type of `shader` picks the loader's overload: a string makes a new material, a reference
    // to a material fills that one. Being overloaded, these operations can't go through WithChoice
    // without naming the overload.
    const auto load = [&](Loader::MaterialCallback done) {
        return loader.LoadMaterialAsync(shader, name, lod, std::move(done), source, parameters);
    };
    return LoadAndMakePersistent<Engine::Material>(load, std::move(callback), makePersistent);
}

template <class Shader>
MaterialWork EnqueueLoadMaterialAsync(Loader& loader, const Shader& shader, const std::string& name,
                                      Loader::Lod lod, Loader::MaterialCallback callback,
                                      Loader::Source source, Loader::MaterialParams parameters,
                                      bool makePersistent) {
    // A queued load dropped by ClearLoadQueue never calls back, so nothing becomes persistent for
    // it.
    const auto load = [&](Loader::MaterialCallback done) {
        return loader.EnqueueLoadMaterialAsync(shader, name, lod, std::move(done), source,
                                               parameters);
    };
    return LoadAndMakePersistent<Engine::Material>(load, std::move(callback), makePersistent);
}

}  // namespace Corvane::LodResourceLoaderExtensions
