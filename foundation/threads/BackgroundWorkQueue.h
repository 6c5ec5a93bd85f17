#pragma once

#include <functional>
#include <memory>

#include "foundation/threads/BackgroundWork.h"

namespace Corvane {

/// Runs actions one after the other on a thread of the pool. What comes in while a batch runs makes
/// up the next one. Main thread only, but for the actions; needs the Dispatcher.
class BackgroundWorkQueue {
public:
    BackgroundWorkQueue();

    /// One for everybody.
    static BackgroundWorkQueue& MainQueue();

    /// Null for an empty action, which still starts what waits.
    std::shared_ptr<BackgroundWork> EnqueueWork(std::function<void()> action);
    /// Drops everything but the work that runs.
    void Clear();
    bool IsProcessing() const;

private:
    // A batch may outlive the queue.
    struct State;
    std::shared_ptr<State> state_;
};

}  // namespace Corvane
