#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "foundation/threads/AsyncWorkQueue.h"
#include "resources/loader/LodLoadParams.h"
#include "resources/loader/LodResourceLoadWork.h"

/// What the loader is made of. Every step keeps its promise: a result that is known when the step
/// returns comes with the work, and only a later one calls `Done`.
namespace Corvane::LoadSteps {

using Result = std::shared_ptr<LoadResult>;
using Work = std::shared_ptr<LoadWork>;
using Done = std::function<void(const Result&)>;
using SimpleParams = std::shared_ptr<LodSimpleResourceLoadParams>;
using MaterialParams = std::shared_ptr<LodMaterialLoadParams>;

Work CreateLoadWork(ResourceKind kind);
Work Completed(ResourceKind kind, Result result = nullptr);
/// Ends a work whose operation has returned; nothing happens when it was cancelled.
void Finish(const Work& work, const Result& result, const Done& done);

/// Runs an action when it is cancelled.
class CallActionCancelable : public ICancelable {
public:
    explicit CallActionCancelable(std::function<void()> action) : action_(std::move(action)) {}
    bool IsCanceled() const override { return isCanceled_; }
    void Cancel() override {
        isCanceled_ = true;
        if (const auto action = std::exchange(action_, nullptr))
            action();
    }

private:
    std::function<void()> action_;
    bool isCanceled_ = false;
};

/// Asks one source, the one that the record names.
Work LoadFromSource(ResourceKind kind, const SimpleParams& parameters, const Done& done);
/// Cache, then all levels and sources.
Work LoadSimpleResource(ResourceKind kind, const SimpleParams& parameters, const Done& done);
Work LoadMaterial(const MaterialParams& parameters, const Done& done);

/// The load begins when its turn comes.
Work Enqueue(AsyncWorkQueue& queue, ResourceKind kind, std::function<Work(const Done&)> load,
             const Done& done);
Work EnqueueSimpleResource(AsyncWorkQueue& queue, ResourceKind kind, const SimpleParams& parameters,
                           const Done& done);
Work EnqueueMaterial(AsyncWorkQueue& queue, const MaterialParams& parameters, const Done& done);

}  // namespace Corvane::LoadSteps
