#pragma once

#include <functional>
#include <utility>

#include "foundation/threads/ICancelable.h"

namespace Corvane {

/// A piece of an AsyncWorkQueue. Cancelling it has an effect until its turn comes.
class AsyncWork : public ICancelable {
public:
    /// Called by the work when it is done, from any thread, inside the action or later.
    using Done = std::function<void()>;

    std::function<void(Done)> Action;

    explicit AsyncWork(std::function<void(Done)> action) : Action(std::move(action)) {}
    bool IsCanceled() const override { return isCanceled_; }
    void Cancel() override { isCanceled_ = true; }

private:
    bool isCanceled_ = false;
};

}  // namespace Corvane
