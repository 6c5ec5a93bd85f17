#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/runtime/Routine.h"

namespace Engine {

/// Work that ends later. It is done from step 1 of a later frame on, never inside the call that
/// began it. Copies stand for the same work. Main thread.
///
///     const Ref<Texture> texture = co_await Resources::LoadAsync<Texture>("Sky/Moon");
template <class T>
class AsyncOperation {
public:
    /// None at all: done, with a default result.
    AsyncOperation() = default;

    bool IsDone() const { return !state_ || state_->done; }
    /// 0…1
    float Progress() const { return IsDone() ? 1 : state_->progress.load(); }
    /// A default value until it is done, or when it failed.
    const T& Result() const {
        static const T none{};
        return state_ && state_->done ? state_->result : none;
    }
    /// What went wrong; empty when nothing did.
    const std::string& Error() const {
        static const std::string none;
        return state_ && state_->done ? state_->error : none;
    }
    /// Runs when it is done; inside this call when it is done already.
    void Then(std::function<void(const T&)> callback) const;

    class Awaiter;
    Awaiter operator co_await() const { return Awaiter(*this); }

private:
    template <class U>
    friend class AsyncSource;

    struct State {
        std::atomic<float> progress = 0;
        bool done = false;  // Main thread only, like what follows.
        T result{};
        std::string error;
        std::vector<std::function<void(const T&)>> callbacks;
    };

    explicit AsyncOperation(std::shared_ptr<State> state) : state_(std::move(state)) {}

    std::shared_ptr<State> state_;
};

/// Whether a scripted run with a fixed frame time waits for the work before its next frame.
enum class AsyncKind {
    Local,   // files and calculations of this machine: yes
    Remote,  // servers and people: no
};

/// What finished operations pass through on their way to the main thread. `AsyncSource` does all of
/// this; tickets grow in the order in which operations began.
namespace Completions {

std::uint64_t Begin(AsyncKind kind);
/// A part of the work that needs the main thread. Any thread.
void Stage(AsyncKind kind, std::uint64_t ticket, std::function<void()> action);
/// The work is done, and `report` says so. Any thread.
void End(AsyncKind kind, std::uint64_t ticket, std::function<void()> report);
/// Step 1: runs the stages and reports that are waiting. `waitForLocal` first waits for the end of
/// all local work. What a report begins waits for the next frame.
void Run(bool waitForLocal);

}  // namespace Completions

/// The end of the operation where the work is done. Finish or fail it once, from any thread; one
/// that dies without either fails. Copies stand for the same work.
template <class T>
class AsyncSource {
public:
    explicit AsyncSource(AsyncKind kind = AsyncKind::Local)
        : shared_(std::make_shared<Shared>(kind)) {}

    AsyncOperation<T> Operation() const { return AsyncOperation<T>(shared_->state); }
    void SetProgress(float progress) const { shared_->state->progress = progress; }
    void Finish(T result) const { shared_->End(std::move(result), {}); }
    void Fail(std::string error) const { shared_->End({}, std::move(error)); }
    /// Goes on with the work on the main thread, in step 1 of a frame.
    void OnMainThread(std::function<void()> action) const {
        Completions::Stage(shared_->kind, shared_->ticket, std::move(action));
    }

private:
    struct Shared {
        explicit Shared(AsyncKind k) : kind(k), ticket(Completions::Begin(k)) {}
        ~Shared() { End({}, "given up"); }
        void End(T result, std::string error);

        const AsyncKind kind;
        const std::uint64_t ticket;
        const std::shared_ptr<typename AsyncOperation<T>::State> state =
            std::make_shared<typename AsyncOperation<T>::State>();
        std::atomic<bool> ended = false;
    };

    std::shared_ptr<Shared> shared_;
};

template <class T>
class AsyncOperation<T>::Awaiter {
public:
    explicit Awaiter(const AsyncOperation& operation)
        : operation_(operation),
          done_(std::function<bool()>([operation] { return operation.IsDone(); })) {}
    bool await_ready() const { return operation_.IsDone(); }
    void await_suspend(Routine::Handle handle) { done_.await_suspend(handle); }
    T await_resume() const { return operation_.Result(); }

private:
    AsyncOperation operation_;
    Until done_;
};

template <class T>
void AsyncOperation<T>::Then(std::function<void(const T&)> callback) const {
    if (IsDone())
        callback(Result());
    else
        state_->callbacks.push_back(std::move(callback));
}

template <class T>
void AsyncSource<T>::Shared::End(T result, std::string error) {
    if (ended.exchange(true))
        return;
    // The result waits in a shared pointer: a std::function must be copyable, a result need not.
    auto value = std::make_shared<T>(std::move(result));
    Completions::End(kind, ticket, [state = state, value, error = std::move(error)] {
        state->result = std::move(*value);
        state->error = error;
        state->done = true;
        for (const auto& callback : std::exchange(state->callbacks, {})) {
            try {
                callback(state->result);
            } catch (...) {
                Log::CurrentException("AsyncOperation");
            }
        }
    });
}

}  // namespace Engine
