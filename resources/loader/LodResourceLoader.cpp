/*
 * Turns the typed calls of users into the untyped steps of the loader and back. Each load merges
 * its arguments into a request record, wraps the callback to take a plain result, starts the step
 * and casts the returned work to the type of its kind. The enqueuing forms hand the step to the
 * loader's one queue, where it waits its turn. A mesh with its material is loaded as two halves
 * that end one common work, with both handles or with none.
 */
#include "resources/loader/LodResourceLoader.h"

#include "engine/runtime/Application.h"
#include "resources/loader/LoadSteps.h"

namespace Corvane {

namespace {

using Lod = LodResourceLoader::Lod;
using Source = LodResourceLoader::Source;

/// What the record holds wins over the arguments.
template <class P>
std::shared_ptr<P> Tune(std::shared_ptr<P> parameters, const std::string& name, Lod lod,
                        Source source) {
    // P comes from the caller's pointer type even when the pointer is null, so a texture request
    // still gets a record with the texture fields.
    if (!parameters)
        parameters = std::make_shared<P>();
    // A record with level 2 and no name, called with "Planets/Earth" and level 0, loads
    // Planets/Earth at level 2. The name is written into the caller's record, so using it again
    // for "Planets/Mars" would still ask for Earth.
    if (parameters->Name.empty())
        parameters->Name = name;
    if (!parameters->Lod)
        parameters->Lod = lod;
    if (!parameters->SourceType)
        parameters->SourceType = source;
    return parameters;
}

template <class R>
LoadSteps::Done Untyped(LodResourceLoader::Callback<R> callback) {
    // Stays empty, as a wrapper around no callback would look set and then fail when called.
    if (!callback)
        return {};
    return [callback = std::move(callback)](const LoadSteps::Result& result) {
        callback(std::dynamic_pointer_cast<R>(result));
    };
}

template <class R>
std::shared_ptr<LodResourceLoadWork<R>> Typed(const LoadSteps::Work& work) {
    // Not checked at run time: the work must have been created for the kind that belongs to R. The
    // simple loads ensure this by taking both from the same T.
    return std::static_pointer_cast<LodResourceLoadWork<R>>(work);
}

template <class T, class P>
auto LoadSimple(const std::string& name, Lod lod, LodResourceLoader::Callback<LodResource<T>> done,
                Source source, std::shared_ptr<P> parameters) {
    return Typed<LodResource<T>>(LoadSteps::LoadSimpleResource(
        KindOf<T>, Tune(std::move(parameters), name, lod, source), Untyped(std::move(done))));
}

template <class T, class P>
auto EnqueueSimple(AsyncWorkQueue& queue, const std::string& name, Lod lod,
                   LodResourceLoader::Callback<LodResource<T>> done, Source source,
                   std::shared_ptr<P> parameters) {
    return Typed<LodResource<T>>(LoadSteps::EnqueueSimpleResource(
        queue, KindOf<T>, Tune(std::move(parameters), name, lod, source),
        Untyped(std::move(done))));
}

// The call brings either a shader name or a material and leaves the other empty. The record may
// still hold that other one, so both can end up set: a record with a ShaderName, used with a
// material to fill, keeps the two.
LodResourceLoader::MaterialParams TuneMaterial(LodResourceLoader::MaterialParams parameters,
                                               const std::string& shaderName,
                                               const Engine::Ref<Engine::Material>& materialToFill,
                                               const std::string& name, Lod lod, Source source) {
    parameters = Tune(std::move(parameters), name, lod, source);
    if (parameters->ShaderName.empty())
        parameters->ShaderName = shaderName;
    if (!parameters->MaterialToFill)
        parameters->MaterialToFill = materialToFill;
    return parameters;
}

/// The two halves of a pair as they arrive.
struct Pair {
    LoadSteps::Work work = LoadSteps::CreateLoadWork(ResourceKind::MeshAndMaterial);
    LoadSteps::Done done;  // Empty until the operation has returned.
    MeshHandle mesh;
    MaterialHandle material;
    int missing = 2;

    void Take() {
        // The first half brings the count from 2 to 1 and waits; the second brings it to 0 and
        // ends the work. After a cancel nothing is delivered, and the pair lets go of its handles
        // when it is destroyed.
        if (--missing > 0 || work->IsCanceled())
            return;
        LoadSteps::Result result;
        // A pair is all or nothing: if the mesh came but the material is null, the mesh is
        // disposed and the result stays null.
        if (mesh && material)
            result = std::make_shared<LodMeshAndMaterial>(mesh, material);
        else if (mesh)
            mesh->Dispose();
        else if (material)
            material->Dispose();
        LoadSteps::Finish(work, result, done);
    }
};

LoadSteps::Work LoadPair(const LodResourceLoader::MeshParams& meshParameters,
                         const LodResourceLoader::MaterialParams& materialParameters,
                         const LoadSteps::Done& done) {
    const auto pair = std::make_shared<Pair>();
    const auto takeMesh = [pair](const LoadSteps::Result& result) {
        pair->mesh = std::dynamic_pointer_cast<LodResource<Engine::Mesh>>(result);
        pair->Take();
    };
    const auto takeMaterial = [pair](const LoadSteps::Result& result) {
        pair->material = std::dynamic_pointer_cast<LodResource<Engine::Material>>(result);
        pair->Take();
    };
    // A half that is known at once comes with its work and doesn't call back, so it is taken here;
    // otherwise its callback takes it later. Both together would bring the count to 0 with the
    // other half still out. A half that still runs becomes a dependency, so that cancelling the
    // pair cancels it too.
    const auto start = [&](const LoadSteps::Work& half, const LoadSteps::Done& take) {
        if (half->IsCompleted())
            take(half->AnyResult());
        else
            pair->work->AddDependency(half);
    };
    // With a cached mesh and a material still loading, the mesh is taken right here, and the
    // material's callback later finishes the pair and calls done.
    start(LoadSteps::LoadSimpleResource(ResourceKind::Mesh, meshParameters, takeMesh), takeMesh);
    start(LoadSteps::LoadMaterial(materialParameters, takeMaterial), takeMaterial);
    // Must come after both starts. If both halves were known at once, the pair has already
    // finished without a callback, and the caller finds the result in the returned work.
    pair->done = done;
    return pair->work;
}

}  // namespace

LodResourceLoader& LodResourceLoader::MainLoader() {
    static LodResourceLoader loader;
    // Registers the reset handler once, on the first call. A reset assigns a new loader to the
    // same object, so references handed out earlier stay valid.
    static const bool cleared = [] {
        Engine::Application::OnReset([] { loader = {}; });
        return true;
    }();
    static_cast<void>(cleared);
    return loader;
}

MeshWork LodResourceLoader::LoadMeshAsync(const std::string& name, Lod lod, MeshCallback callback,
                                          Source source, MeshParams parameters) {
    return LoadSimple<Engine::Mesh>(name, lod, std::move(callback), source, std::move(parameters));
}

MeshWork LodResourceLoader::EnqueueLoadMeshAsync(const std::string& name, Lod lod,
                                                 MeshCallback callback, Source source,
                                                 MeshParams parameters) {
    // All kinds wait in this same queue, so a mesh may wait behind textures or materials.
    return EnqueueSimple<Engine::Mesh>(loadQueue_, name, lod, std::move(callback), source,
                                       std::move(parameters));
}

TextureWork LodResourceLoader::LoadTextureAsync(const std::string& name, Lod lod,
                                                TextureCallback callback, Source source,
                                                TextureParams parameters) {
    return LoadSimple<Engine::Texture>(name, lod, std::move(callback), source,
                                       std::move(parameters));
}

TextureWork LodResourceLoader::EnqueueLoadTextureAsync(const std::string& name, Lod lod,
                                                       TextureCallback callback, Source source,
                                                       TextureParams parameters) {
    return EnqueueSimple<Engine::Texture>(loadQueue_, name, lod, std::move(callback), source,
                                          std::move(parameters));
}

SceneObjectWork LodResourceLoader::LoadSceneObjectAsync(const std::string& name, Lod lod,
                                                        SceneObjectCallback callback, Source source,
                                                        SceneObjectParams parameters) {
    return LoadSimple<Engine::Template>(name, lod, std::move(callback), source,
                                        std::move(parameters));
}

SceneObjectWork LodResourceLoader::EnqueueLoadSceneObjectAsync(const std::string& name, Lod lod,
                                                               SceneObjectCallback callback,
                                                               Source source,
                                                               SceneObjectParams parameters) {
    return EnqueueSimple<Engine::Template>(loadQueue_, name, lod, std::move(callback), source,
                                           std::move(parameters));
}

MaterialWork LodResourceLoader::LoadMaterialAsync(const std::string& shaderName,
                                                  const std::string& name, Lod lod,
                                                  MaterialCallback callback, Source source,
                                                  MaterialParams parameters) {
    return Typed<LodResource<Engine::Material>>(LoadSteps::LoadMaterial(
        TuneMaterial(std::move(parameters), shaderName, nullptr, name, lod, source),
        Untyped(std::move(callback))));
}

MaterialWork LodResourceLoader::EnqueueLoadMaterialAsync(const std::string& shaderName,
                                                         const std::string& name, Lod lod,
                                                         MaterialCallback callback, Source source,
                                                         MaterialParams parameters) {
    return Typed<LodResource<Engine::Material>>(LoadSteps::EnqueueMaterial(
        loadQueue_, TuneMaterial(std::move(parameters), shaderName, nullptr, name, lod, source),
        Untyped(std::move(callback))));
}

MaterialWork LodResourceLoader::LoadMaterialAsync(
    const Engine::Ref<Engine::Material>& materialToFill, const std::string& name, Lod lod,
    MaterialCallback callback, Source source, MaterialParams parameters) {
    // This material is used only when the record holds none. The empty shader name leaves the
    // record's own in place.
    return Typed<LodResource<Engine::Material>>(LoadSteps::LoadMaterial(
        TuneMaterial(std::move(parameters), "", materialToFill, name, lod, source),
        Untyped(std::move(callback))));
}

MaterialWork LodResourceLoader::EnqueueLoadMaterialAsync(
    const Engine::Ref<Engine::Material>& materialToFill, const std::string& name, Lod lod,
    MaterialCallback callback, Source source, MaterialParams parameters) {
    return Typed<LodResource<Engine::Material>>(LoadSteps::EnqueueMaterial(
        loadQueue_, TuneMaterial(std::move(parameters), "", materialToFill, name, lod, source),
        Untyped(std::move(callback))));
}

MeshAndMaterialWork LodResourceLoader::LoadMeshAndMaterialAsync(
    const std::string& shaderName, const std::string& name, const std::string& meshName, Lod lod,
    MeshAndMaterialCallback callback, Source meshSource, Source textureSource,
    MeshParams meshParameters, MaterialParams materialParameters) {
    // Both halves start now, outside the queue. The name goes to the material and, when meshName
    // is empty, to the mesh as well: "Planets/Earth" with the mesh name "Planets/Sphere" gives an
    // Earth material on the sphere mesh. The level goes to both unless a record sets its own.
    return Typed<LodMeshAndMaterial>(LoadPair(
        Tune(std::move(meshParameters), meshName.empty() ? name : meshName, lod, meshSource),
        TuneMaterial(std::move(materialParameters), shaderName, nullptr, name, lod, textureSource),
        Untyped(std::move(callback))));
}

MeshAndMaterialWork LodResourceLoader::EnqueueLoadMeshAndMaterialAsync(
    const std::string& shaderName, const std::string& name, const std::string& meshName, Lod lod,
    MeshAndMaterialCallback callback, Source meshSource, Source textureSource,
    MeshParams meshParameters, MaterialParams materialParameters) {
    // Filled in before the lambda copies the pointers, so the queued load needs nothing but the
    // two records.
    meshParameters =
        Tune(std::move(meshParameters), meshName.empty() ? name : meshName, lod, meshSource);
    materialParameters =
        TuneMaterial(std::move(materialParameters), shaderName, nullptr, name, lod, textureSource);
    return Typed<LodMeshAndMaterial>(LoadSteps::Enqueue(
        loadQueue_, ResourceKind::MeshAndMaterial,
        [=](const LoadSteps::Done& done) {
            // The whole pair takes one turn: its halves load directly instead of being queued
            // again.
            return LoadPair(meshParameters, materialParameters, done);
        },
        Untyped(std::move(callback))));
}

}  // namespace Corvane
