#pragma once

#include <functional>
#include <memory>

#include "foundation/threads/AsyncWork.h"

namespace Corvane {

/// Runs asynchronous works one after the other: the next one starts a frame after the previous has
/// called its done callback. Main thread only, but for that callback; needs the Dispatcher.
class AsyncWorkQueue {
public:
    AsyncWorkQueue();

    /// One for everybody.
    static AsyncWorkQueue& MainQueue();

    /// Starts the work inside the call when the queue is idle. Null for an empty action.
    std::shared_ptr<AsyncWork> EnqueueWork(std::function<void(AsyncWork::Done)> action);
    /// Drops what waits; a running work goes on.
    void Clear();
    /// False while the action of a work is still running: what that enqueues starts at once.
    bool IsProcessing() const;

private:
    // Done callbacks may outlive the queue.
    struct State;
    std::shared_ptr<State> state_;
};

}  // namespace Corvane
