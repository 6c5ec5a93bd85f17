/*
 * Ends loads: cancelling is passed on to what the work waits for, while completing only lets go of
 * it.
 */
#include "resources/loader/LodResourceLoadWork.h"

#include <utility>

namespace Corvane {

void LoadWork::Cancel() {
    if (std::exchange(isCanceled_, true))
        return;
    // Emptied first, so that a dependency calling back can't change the list under the loop.
    for (const auto& dependency : std::exchange(cancelables_, {}))
        dependency->Cancel();
}

void LoadWork::SetLoadedResource(std::shared_ptr<LoadResult> resource) {
    // A result of another type counts as nothing found.
    result_ = resource && Fits(*resource) ? std::move(resource) : nullptr;
}

void LoadWork::MarkCompleted() {
    isCompleted_ = true;
    cancelables_.clear();
}

void LoadWork::AddDependency(std::shared_ptr<ICancelable> dependency) {
    cancelables_.push_back(std::move(dependency));
}

}  // namespace Corvane
