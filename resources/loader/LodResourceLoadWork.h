#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "foundation/threads/ICancelable.h"
#include "resources/loader/LodResource.h"

namespace Corvane {

/// A load that runs or has ended. The loader's own steps see it without the type of its result.
/// Main thread.
class LoadWork : public ICancelable {
public:
    bool IsCompleted() const { return isCompleted_; }
    bool IsCanceled() const override { return isCanceled_; }
    /// Ends the load with all that it waits for. No callback comes any more, and no result.
    void Cancel() override;

    const std::shared_ptr<LoadResult>& AnyResult() const { return result_; }
    void SetLoadedResource(std::shared_ptr<LoadResult> resource);
    void MarkCompleted();
    /// Cancelled with this work.
    void AddDependency(std::shared_ptr<ICancelable> dependency);

protected:
    virtual bool Fits(const LoadResult& result) const = 0;

private:
    std::shared_ptr<LoadResult> result_;
    std::vector<std::shared_ptr<ICancelable>> cancelables_;
    bool isCompleted_ = false;
    bool isCanceled_ = false;
};

/// `R` is an `LodResource` of one kind or an `LodMeshAndMaterial`.
template <class R>
class LodResourceLoadWork : public LoadWork {
public:
    /// Null until the work is completed, and when nothing was found.
    std::shared_ptr<R> LoadedResource() const { return std::dynamic_pointer_cast<R>(AnyResult()); }

protected:
    bool Fits(const LoadResult& result) const override {
        return dynamic_cast<const R*>(&result) != nullptr;
    }
};

using MeshWork = std::shared_ptr<LodResourceLoadWork<LodResource<Engine::Mesh>>>;
using TextureWork = std::shared_ptr<LodResourceLoadWork<LodResource<Engine::Texture>>>;
using MaterialWork = std::shared_ptr<LodResourceLoadWork<LodResource<Engine::Material>>>;
using SceneObjectWork = std::shared_ptr<LodResourceLoadWork<LodResource<Engine::Template>>>;
using MeshAndMaterialWork = std::shared_ptr<LodResourceLoadWork<LodMeshAndMaterial>>;

}  // namespace Corvane
