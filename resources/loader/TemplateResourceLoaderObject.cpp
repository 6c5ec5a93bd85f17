/*
 * Keeps one copy of a template under the node for the level in targetLOD_. LoadTargetLOD takes the
 * template from the level cache or from the main loader, and both ways end in LoadCompletion,
 * which swaps the copy. An unload during a load only sets cancelLoading_; LoadCompletion reads
 * that flag, and a new load clears it.
 */
#include "resources/loader/TemplateResourceLoaderObject.h"

#include <utility>

#include "resources/loader/LodResourceLoader.h"

namespace Corvane {

ENGINE_REGISTER(TemplateResourceLoaderObject, "Corvane.TemplateResourceLoaderObject")

void TemplateResourceLoaderObject::Describe(Engine::ClassBuilder<TemplateResourceLoaderObject>& c) {
    c.Field("sourceType", &TemplateResourceLoaderObject::sourceType)
        .Field("sourcePath", &TemplateResourceLoaderObject::sourcePath);
}

void TemplateResourceLoaderObject::LoadTargetLOD() {
    if (const auto work = std::exchange(loadWork_, nullptr))
        work->Cancel();
    // The unload that asked for it concerned the load before.
    cancelLoading_ = false;
    if (const auto cached = lodCache_.find(targetLOD_); Lod() && cached != lodCache_.end()) {
        // The handle is copied, since LoadCompletion may write to the cache and its callback may
        // clear it.
        LoadCompletion(SceneObjectHandle(cached->second));
        return;
    }
    // Tested when the result arrives, so that a component gone by then isn't touched.
    const Engine::Ref<TemplateResourceLoaderObject> self(this);
    const auto load = isAwaited ? &LodResourceLoader::LoadSceneObjectAsync
                                : &LodResourceLoader::EnqueueLoadSceneObjectAsync;
    const SceneObjectWork work = (LodResourceLoader::MainLoader().*load)(
        sourcePath, Lod(),
        [self](const SceneObjectHandle& loaded) {
            if (self)
                self->LoadCompletion(loaded);
        },
        sourceType, nullptr);
    // A load that finished inside the call is taken from the work here.
    if (work->IsCompleted())
        LoadCompletion(work->LoadedResource());
    else
        loadWork_ = work;
}

void TemplateResourceLoaderObject::LoadCompletion(const SceneObjectHandle& loaded) {
    if (loaded && !cancelLoading_) {
        lodObject_ = loaded;
        Engine::Destroy(lodSceneObject_.Get());
        Engine::Node* copy = Engine::Instantiate(loaded->Asset(), GetNode());
        // The copy sits exactly on the node, whatever placement the template had.
        copy->SetLocalPosition({});
        copy->SetLocalRotation({});
        copy->SetLocalScale({1, 1, 1});
        lodSceneObject_ = copy;
        if (LoadingComplete)
            LoadingComplete(targetLOD_);
        if (CacheZeroLodIsEnabled() && loaded->Lod() == 0)
            lodCache_[0] = loaded;
    } else
        targetLOD_ = NoLod;
    cancelLoading_ = false;
    isLoading_ = false;
}

void TemplateResourceLoaderObject::UnloadResources() {
    if (IsLoading())
        cancelLoading_ = true;
    else {
        Engine::Destroy(lodSceneObject_.Get());
        lodSceneObject_ = nullptr;
        lodObject_ = nullptr;
    }
    BaseResourceLoaderObject::UnloadResources();
}

}  // namespace Corvane
