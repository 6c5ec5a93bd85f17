/*
 * Enqueued works gather in one list while a batch from the other runs on a thread of the pool.
 * When that batch is used up, the thread clears `threadIsActive` and posts `StartBatch` to the
 * main thread, which swaps the roles and starts what has gathered. A batch holds the state by a
 * shared pointer, so it can finish after the queue object is gone.
 */
#include "foundation/threads/BackgroundWorkQueue.h"

#include <atomic>
#include <deque>

#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Application.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane {

/// Two lists without a lock: while `threadIsActive`, the pool's thread owns the one that is being
/// processed and the main thread the one that is being prepared. Their roles change only while it
/// is false.
struct BackgroundWorkQueue::State : std::enable_shared_from_this<State> {
    using Works = std::deque<std::shared_ptr<BackgroundWork>>;

    Works works1;
    Works works2;
    std::atomic<bool> threadIsActive = false;
    std::atomic<bool> works1Processing = false;
    std::atomic<bool> clearProcessingWorks = false;

    Works& Processing() { return works1Processing ? works1 : works2; }
    Works& Preparing() { return works1Processing ? works2 : works1; }

    // At first works2 is the processing list: a work enqueued into works1 finds works2 empty, the
    // roles flip, and works1 runs.
    void StartBatch() {
        if (threadIsActive)
            return;
        if (Processing().empty())
            works1Processing = !works1Processing;
        if (Processing().empty())
            return;
        // Set before the thread starts, as the batch may end and clear it before `Run` returns.
        threadIsActive = true;
        // An earlier `Clear` must not drop this batch.
        clearProcessingWorks = false;
        Engine::ThreadPool::Run([self = shared_from_this()] { self->RunBatch(); });
    }

    void RunBatch() {
        Works& works = Processing();
        while (!works.empty()) {
            const std::shared_ptr<BackgroundWork> work = std::move(works.front());
            works.pop_front();
            // The end of the program waits for this thread, but nobody for its works.
            if (clearProcessingWorks || Dispatcher::IsDestroyed())
                works.clear();
            else if (!work->IsCanceled())
                Run(*work);
        }
        // The list isn't touched after this. The flag goes before the post: were it still set,
        // `StartBatch` would return and the gathered works would stay.
        threadIsActive = false;
        Dispatcher::Add([self = shared_from_this()] { self->StartBatch(); });
    }

    // An exception must not leave the loop of the batch, or `threadIsActive` would stay set.
    static void Run(const BackgroundWork& work) {
        try {
            work.Action();
        } catch (...) {
            Engine::Log::Error("BackgroundWorkQueue: Exception in work: " +
                               CurrentExceptionText(" IN "));
        }
    }
};

BackgroundWorkQueue::BackgroundWorkQueue() : state_(std::make_shared<State>()) {}

BackgroundWorkQueue& BackgroundWorkQueue::MainQueue() {
    static auto& queue = Engine::Application::PerRun<BackgroundWorkQueue>();
    return queue;
}

std::shared_ptr<BackgroundWork> BackgroundWorkQueue::EnqueueWork(std::function<void()> action) {
    std::shared_ptr<BackgroundWork> work;
    if (action) {
        work = std::make_shared<BackgroundWork>(std::move(action));
        state_->Preparing().push_back(work);
    }
    state_->StartBatch();
    return work;
}

void BackgroundWorkQueue::Clear() {
    state_->Preparing().clear();
    // That list belongs to the pool's thread, which looks at this flag before each work and
    // empties the list itself.
    state_->clearProcessingWorks = true;
}

bool BackgroundWorkQueue::IsProcessing() const {
    return state_->threadIsActive || !state_->Preparing().empty();
}

}  // namespace Corvane
