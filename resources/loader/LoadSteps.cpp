/*
 * Looks for a resource in the cache, then at one level of detail after the other, and at each
 * level in one source after the other. The steps return a work: if it is completed on return, the
 * result is read from it and `done` isn't called; otherwise `done` brings the result later. An
 * inner work that is still open becomes a dependency of the outer one. The queued way runs the
 * same steps inside an AsyncWorkQueue, and what is found is counted in the cache before it is
 * handed out.
 */
#include "resources/loader/LoadSteps.h"

#include "engine/core/Log.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/LodHandles.h"
#include "resources/loader/LodResourceCache.h"
#include "resources/loader/LodResourceLoader.h"

namespace Corvane::LoadSteps {

namespace {

using Resource = LodResourceCache::Resource;

Resource MakeCountedHandle(const Resource& target, std::optional<int> lod) {
    return WithTypeOf(target->Kind(), [&]<class T>(std::type_identity<T>) -> Resource {
        return std::make_shared<RefCountedLodResource<T>>(target, lod);
    });
}

/// Somebody else may have loaded the same meanwhile: then theirs is used, and this one goes.
Resource CountInCache(const Resource& resource, std::optional<int> lod) {
    const LodResourceCache::CacheId id = LodResourceCache::IdOf(*resource);
    if (const Resource stored = LodResourceCache::GetResource(id))
        return MakeCountedHandle(stored, lod);
    // A count of our own keeps the entry while the handle is made, and is given back once the
    // handle exists.
    LodResourceCache::IncrementRefCount(resource);
    const Resource handle = MakeCountedHandle(resource, lod);
    LodResourceCache::DecrementRefCount(id);
    return handle;
}

/// The handle for the caller. What was found at another level is remembered under the wanted one.
Result Register(const Result& found, std::optional<int> wantedLod) {
    const auto resource = std::dynamic_pointer_cast<LodResourceBase>(found);
    if (!resource)
        return nullptr;
    // Wanted 0 and found 2: a handle marked 0 is made over the resource, then that one is stored
    // too, and the caller gets one marked 2 over it.
    const Resource handle = CountInCache(resource, wantedLod);
    return resource->Lod() == wantedLod ? handle : CountInCache(handle, resource->Lod());
}

Work LookIntoCache(ResourceKind kind, const SimpleParams& parameters, const Done& done,
                   const std::function<Work(const Done&)>& load) {
    // Copied first, since `TryLods` writes the levels it tries into the same parameters.
    const std::optional<int> lod = parameters->Lod;
    if (const Resource stored = LodResourceCache::GetResource({parameters->Name, lod, kind}))
        return Completed(kind, MakeCountedHandle(stored, stored->Lod()));
    const Work work = CreateLoadWork(kind);
    const Work inner = load([=](const Result& found) {
        // Checked before `Register`, so that nothing is put into the cache for a cancelled work.
        if (!work->IsCanceled())
            Finish(work, Register(found, lod), done);
    });
    if (inner->IsCompleted())
        Finish(work, Register(inner->AnyResult(), lod), nullptr);
    else
        work->AddDependency(inner);
    return work;
}

/// Starts one try after the other until one gives a resource.
class Tries : public std::enable_shared_from_this<Tries> {
public:
    /// Null when there is nothing left to try.
    using Next = std::function<Work(const Done&)>;

    static Work Run(ResourceKind kind, Next next, const Done& done) {
        const auto tries = std::make_shared<Tries>();
        tries->work_ = CreateLoadWork(kind);
        tries->next_ = std::move(next);
        // `done_` is still empty here: what ends in this first round is read from the returned
        // work, and only attempts that end later report through it.
        tries->GoOn(nullptr, nullptr);
        tries->done_ = done;
        return tries->work_;
    }

private:
    // Attempts that are complete at once are followed up in the loop; one that is still open ends
    // it, and its callback comes back here with the result. If the first of three sources fails at
    // once and the second later, the third starts from that callback.
    void GoOn(Result found, const Done& done) {
        while (!found && !work_->IsCanceled()) {
            const Work attempt = next_([self = shared_from_this()](const Result& result) {
                self->GoOn(result, self->done_);
            });
            if (!attempt)
                break;
            if (!attempt->IsCompleted()) {
                work_->AddDependency(attempt);
                return;
            }
            found = attempt->AnyResult();
        }
        Finish(work_, found, done);
    }

    Work work_;
    Next next_;
    Done done_;
};

Work TrySources(ResourceKind kind, const SimpleParams& parameters, const Done& done) {
    const LodResourceLoaderHelper& helper = LodResourceLoader::MainLoader().Helper;
    const bool isMesh = kind == ResourceKind::Mesh;
    const bool isTexture = kind == ResourceKind::Texture;
    if (!parameters->SourceType && isMesh)
        parameters->SourceType = helper.DefaultMeshSourceType;
    if (!parameters->SourceType && isTexture)
        parameters->SourceType = helper.DefaultTextureSourceType;
    if (parameters->SourceType)
        return LoadFromSource(kind, parameters, done);
    // Only meshes and textures have lists of sources to try; other kinds need a source type in the
    // parameters.
    if (!isMesh && !isTexture)
        return Completed(kind);

    // The list is copied and `place` lives in the closure, so each call goes on where the last one
    // stopped.
    auto next = [=, place = size_t{0},
                 sources = isMesh ? helper.MeshSourceTypePriorityList
                                  : helper.TextureSourceTypePriorityList](
                    const Done& tried) mutable -> Work {
        if (place == sources.size()) {
            // The next level begins with the first source again.
            parameters->SourceType.reset();
            return nullptr;
        }
        parameters->SourceType = sources[place++];
        return LoadFromSource(kind, parameters, tried);
    };
    return Tries::Run(kind, std::move(next), done);
}

Work TryLods(ResourceKind kind, const SimpleParams& parameters, const Done& done) {
    const LodResourceLoaderHelper& helper = LodResourceLoader::MainLoader().Helper;
    if (!helper.ResourceLODLookupEnabled || !parameters->Lod || !parameters->CustomFullName.empty())
        return TrySources(kind, parameters, done);
    // Levels 0 and 1 with sources A and B, and no default source, are tried as 0A, 0B, 1A, 1B.
    auto next = [=, place = size_t{0}, lods = helper.EnumerateLodsToLookup(*parameters->Lod)](
                    const Done& tried) mutable -> Work {
        if (place == lods.size())
            return nullptr;
        parameters->Lod = lods[place++];
        return TrySources(kind, parameters, tried);
    };
    return Tries::Run(kind, std::move(next), done);
}

}  // namespace

Work CreateLoadWork(ResourceKind kind) {
    if (kind == ResourceKind::MeshAndMaterial)
        return std::make_shared<LodResourceLoadWork<LodMeshAndMaterial>>();
    if (kind == ResourceKind::Material)
        return std::make_shared<LodResourceLoadWork<LodResource<Engine::Material>>>();
    return WithTypeOf(kind, []<class T>(std::type_identity<T>) -> Work {
        return std::make_shared<LodResourceLoadWork<LodResource<T>>>();
    });
}

Work Completed(ResourceKind kind, Result result) {
    const Work work = CreateLoadWork(kind);
    work->SetLoadedResource(std::move(result));
    work->MarkCompleted();
    return work;
}

// The first result counts; a second one, or one after cancelling, is ignored. The work is marked
// before `done` is called, which therefore finds it completed.
void Finish(const Work& work, const Result& result, const Done& done) {
    if (work->IsCanceled() || work->IsCompleted())
        return;
    work->SetLoadedResource(result);
    work->MarkCompleted();
    if (done)
        done(result);
}

Work LoadSimpleResource(ResourceKind kind, const SimpleParams& parameters, const Done& done) {
    return LookIntoCache(kind, parameters, done,
                         [&](const Done& found) { return TryLods(kind, parameters, found); });
}

Work Enqueue(AsyncWorkQueue& queue, ResourceKind kind, std::function<Work(const Done&)> load,
             const Done& done) {
    const Work work = CreateLoadWork(kind);
    // An idle queue runs the action inside `EnqueueWork`, before the caller has the work; a result
    // from that time is left in the work without calling `done`.
    const auto hasReturned = std::make_shared<bool>(false);
    const auto item = queue.EnqueueWork([=](const AsyncWork::Done& next) {
        const Done deliver = [=](const Result& result) {
            if (work->IsCanceled())
                return;
            try {
                Finish(work, result, *hasReturned ? done : nullptr);
            } catch (...) {
                Engine::Log::Error("LodResourceLoader.EnqueueLoadResource: callback crash: " +
                                   CurrentExceptionText("\n"));
            }
            // Reached after a crash of the callback too. `next` itself posts to the Dispatcher, so
            // the following work starts two frames after this delivery.
            Dispatcher::Add(next);
        };
        const Work inner = load(deliver);
        if (inner->IsCompleted()) {
            // A work that is completed on return hasn't called `deliver`, so that happens here and
            // lets the queue go on.
            deliver(inner->AnyResult());
            return;
        }
        work->AddDependency(inner);
        // Without it the queue would wait for ever for what was cancelled.
        work->AddDependency(std::make_shared<CallActionCancelable>(next));
    });
    // Not the item itself: it holds this work until its turn comes.
    if (!work->IsCompleted())
        work->AddDependency(std::make_shared<CallActionCancelable>([waiting = std::weak_ptr(item)] {
            if (const auto held = waiting.lock())
                held->Cancel();
        }));
    *hasReturned = true;
    return work;
}

Work EnqueueSimpleResource(AsyncWorkQueue& queue, ResourceKind kind, const SimpleParams& parameters,
                           const Done& done) {
    // Looked up now, so that a known resource needs no turn, and again by `LoadSimpleResource`
    // when the turn comes, since an earlier work may have loaded it meanwhile.
    return LookIntoCache(kind, parameters, done, [&](const Done& found) {
        return Enqueue(
            queue, kind,
            [=](const Done& loaded) { return LoadSimpleResource(kind, parameters, loaded); },
            found);
    });
}

}  // namespace Corvane::LoadSteps
