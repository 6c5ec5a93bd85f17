#pragma once

#include <atomic>
#include <functional>
#include <utility>

#include "foundation/threads/ICancelable.h"

namespace Corvane {

/// A piece of a BackgroundWorkQueue. Cancelling it has an effect until its turn comes.
class BackgroundWork : public ICancelable {
public:
    std::function<void()> Action;

    explicit BackgroundWork(std::function<void()> action) : Action(std::move(action)) {}
    bool IsCanceled() const override { return isCanceled_; }
    void Cancel() override { isCanceled_ = true; }

private:
    std::atomic<bool> isCanceled_ = false;
};

}  // namespace Corvane
