/*
 * Works wait in a deque on the main thread; the first that isn't cancelled is started with a done
 * callback that carries the number of its start. That callback may come from any thread, so it
 * only posts to the Dispatcher, and from there the next work is started. It holds the state
 * weakly, so a late one does nothing once the queue is gone.
 */
#include "foundation/threads/AsyncWorkQueue.h"

#include <cstdint>
#include <deque>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane {

struct AsyncWorkQueue::State : std::enable_shared_from_this<State> {
    std::deque<std::shared_ptr<AsyncWork>> works;
    bool isProcessing = false;
    // Number of the latest start. It moves on at each try, so a done callback with an older number
    // is ignored.
    int32_t workId = 0;

    // The flag is set only after the action has returned, so an enqueue from within the action
    // starts its work at once. If work 5 does that, the inner one becomes 6 and the done of 5 no
    // longer matches.
    void ProcessNextWork() {
        if (isProcessing)
            return;
        while (true) {
            constexpr int32_t Wrap = 1'000'000'000;
            workId = (workId + 1) % Wrap;
            const std::shared_ptr<AsyncWork> work = TakeWork();
            if (!work)
                return;
            // When the action throws, the flag is still false and the loop goes on with the next
            // work.
            try {
                work->Action(MakeDone(workId));
                isProcessing = true;
                return;
            } catch (...) {
                Engine::Log::Info("AsyncWorkQueue.ProcessNextWork: action crash: " +
                                  CurrentExceptionText("\n"));
            }
        }
    }

    std::shared_ptr<AsyncWork> TakeWork() {
        while (!works.empty()) {
            const std::shared_ptr<AsyncWork> work = works.front();
            works.pop_front();
            if (!work->IsCanceled())
                return work;
        }
        return nullptr;
    }

    AsyncWork::Done MakeDone(int32_t localWorkId) {
        return [queue = weak_from_this(), localWorkId] {
            Dispatcher::Add([queue, localWorkId] {
                const std::shared_ptr<State> state = queue.lock();
                // A second call, or one of a work that another has overtaken, counts for nothing.
                if (!state || localWorkId != state->workId)
                    return;
                state->isProcessing = false;
                state->ProcessNextWork();
            });
        };
    }
};

AsyncWorkQueue::AsyncWorkQueue() : state_(std::make_shared<State>()) {}

AsyncWorkQueue& AsyncWorkQueue::MainQueue() {
    static auto& queue = Engine::Application::PerRun<AsyncWorkQueue>();
    return queue;
}

std::shared_ptr<AsyncWork> AsyncWorkQueue::EnqueueWork(
    std::function<void(AsyncWork::Done)> action) {
    std::shared_ptr<AsyncWork> work;
    if (action) {
        work = std::make_shared<AsyncWork>(std::move(action));
        state_->works.push_back(work);
    }
    state_->ProcessNextWork();
    return work;
}

void AsyncWorkQueue::Clear() {
    state_->works.clear();
}

bool AsyncWorkQueue::IsProcessing() const {
    return state_->isProcessing;
}

}  // namespace Corvane
