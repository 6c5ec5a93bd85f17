/*
 * Runs coroutines in steps that are spread over frames. Starting one runs it to its first wait;
 * the wait notes in the task which coroutine is suspended and for what, and the frame passes
 * resume those whose wait is over. A routine that awaits another, or ends, only changes `current`
 * and `goOn`, and `Advance` loops on these. `stepping` and `ended` together settle who frees the
 * coroutine, as it must not be destroyed while its code runs.
 */
#include "engine/runtime/RoutineScheduler.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Life.h"

namespace Engine {

namespace {

// Sums of frame times are a little off: five frames of 0.02 s are as good as 0.1 s.
constexpr double TimeTolerance = 1e-5;

void Suspend(Routine::Handle handle, RoutineTask::Wait wait) {
    handle.promise().task->current = handle;
    handle.promise().task->wait = wait;
}

Routine WaitAndCall(float seconds, std::function<void()> action) {
    co_await Seconds(seconds);
    action();
}

}  // namespace

// --- What a routine can wait for ---

void Routine::Awaiter::await_suspend(Handle waiting) const {
    RoutineTask* task = waiting.promise().task;
    handle_.promise().task = task;
    handle_.promise().waiting = waiting;
    // The other routine isn't resumed from here: `Advance` does it once this one is suspended, so
    // long chains don't nest on the stack.
    task->current = handle_;
    task->goOn = true;
}

void Routine::promise_type::FinalAwaiter::await_suspend(Handle handle) const noexcept {
    // A root without a waiting routine has ended: nothing goes on.
    RoutineTask* task = handle.promise().task;
    task->current = handle.promise().waiting;
    task->goOn = bool(task->current);
}

void NextFrame::await_suspend(Routine::Handle handle) const {
    Suspend(handle, RoutineTask::Wait::NextFrame);
}

void EndOfFrame::await_suspend(Routine::Handle handle) const {
    Suspend(handle, RoutineTask::Wait::EndOfFrame);
}

void Seconds::await_suspend(Routine::Handle handle) const {
    Suspend(handle, RoutineTask::Wait::Time);
    // Waiting 0.1 s from 1.0 gives an end of 1.09999, so a fifth frame at 1.0999999 is late
    // enough.
    handle.promise().task->end = Time::Now() + seconds_ - TimeTolerance;
}

void Until::await_suspend(Routine::Handle handle) {
    Suspend(handle, RoutineTask::Wait::Condition);
    handle.promise().task->condition = this;
}

bool Until::IsOver() {
    try {
        return predicate_();
    } catch (...) {
        // Counts as over, so that the routine is resumed and `await_resume` throws the error
        // there, where the routine can catch it.
        error_ = std::current_exception();
        return true;
    }
}

// --- Handle ---

bool RoutineHandle::IsRunning() const {
    return task_ && !task_->ended;
}

void RoutineHandle::Stop() {
    if (IsRunning())
        RoutineScheduler::Current().Stop(*task_);
}

// --- Scheduler ---

RoutineScheduler& RoutineScheduler::Current() {
    static RoutineScheduler* scheduler = nullptr;
    if (!scheduler) {
        static const bool reset =
            (Application::OnReset([] { delete std::exchange(scheduler, nullptr); }), true);
        (void)reset;
        scheduler = new RoutineScheduler;
    }
    return *scheduler;
}

RoutineHandle RoutineScheduler::Start(Component& owner, Routine routine, bool call) {
    auto task = std::make_shared<RoutineTask>();
    task->owner = &owner;
    task->call = call;
    // The scheduler owns the coroutine from here on; the emptied `routine` no longer destroys it.
    task->root = task->current = std::exchange(routine.handle_, nullptr);
    task->root.promise().task = task.get();
    ++owner.routines_;
    tasks_.push_back(task);
    Advance(*task);
    return RoutineHandle(std::move(task));
}

void RoutineScheduler::CallLater(Component& owner, float seconds, std::function<void()> action) {
    Start(owner, WaitAndCall(seconds, std::move(action)), true);
}

void RoutineScheduler::Stop(Component& owner) {
    // The count ends the search early. Stopped tasks stay in the list until `RunReady` drops them,
    // so the indices hold.
    for (std::size_t i = 0; owner.routines_ > 0 && i < tasks_.size(); ++i) {
        if (tasks_[i]->owner == &owner && !tasks_[i]->call)
            Stop(*tasks_[i]);
    }
}

void RoutineScheduler::StopAll(Component& owner) {
    for (std::size_t i = 0; owner.routines_ > 0 && i < tasks_.size(); ++i) {
        if (tasks_[i]->owner == &owner)
            Stop(*tasks_[i]);
    }
}

void RoutineScheduler::Stop(RoutineTask& task) {
    if (std::exchange(task.ended, true))
        return;
    --task.owner->routines_;
    // One that stops itself still runs to its next wait.
    if (!task.stepping)
        std::exchange(task.root, nullptr).destroy();
}

// Goes on within the same frame while routines await or finish one another, until one waits for a
// later moment, the root ends or the task is stopped.
void RoutineScheduler::Advance(RoutineTask& task) {
    task.stepping = true;
    task.lastFrame = Time::FrameCount();
    do {
        task.goOn = false;
        task.current.resume();
    } while (task.goOn && !task.ended);
    task.stepping = false;
    if (!task.current)
        Finish(task);
    if (task.ended)
        std::exchange(task.root, nullptr).destroy();
}

void RoutineScheduler::Finish(RoutineTask& task) {
    if (const std::exception_ptr error = task.root.promise().error) {
        Life::Guard(*task.owner, task.call ? "CallLater" : "routine",
                    [&] { std::rethrow_exception(error); });
    }
    // A routine that stopped itself and then ran to its end has already been counted off by
    // `Stop`.
    if (!std::exchange(task.ended, true))
        --task.owner->routines_;
}

/// The predicate lives inside the routine, which it may stop: that one is freed only behind it.
static bool IsConditionMet(RoutineTask& task) {
    task.stepping = true;
    const bool over = task.condition->IsOver();
    task.stepping = false;
    if (task.ended)
        std::exchange(task.root, nullptr).destroy();
    return over;
}

bool RoutineScheduler::IsReady(RoutineTask& task) {
    // A routine that was started earlier in this frame, or that waits for zero seconds, isn't
    // resumed here before the next frame.
    if (task.lastFrame == Time::FrameCount())
        return false;
    switch (task.wait) {
        case RoutineTask::Wait::NextFrame:
            return true;
        case RoutineTask::Wait::Time:
            return Time::Now() >= task.end;
        case RoutineTask::Wait::Condition:
            return IsConditionMet(task);
        default:
            return false;
    }
}

template <class Ready>
void RoutineScheduler::RunReady(Ready&& ready) {
    // Routines that are started meanwhile have had their step.
    const std::size_t count = tasks_.size();
    for (std::size_t i = 0; i < count; ++i) {
        // The reference stays good when a step starts a routine and the vector grows, as the tasks
        // live on the heap. `ended` is asked again after `ready`, because a predicate may stop its
        // own task.
        RoutineTask& task = *tasks_[i];
        if (!task.ended && ready(task) && !task.ended)
            Advance(task);
    }
    std::erase_if(tasks_, [](const auto& task) { return task->ended; });
}

void RoutineScheduler::RunFrame() {
    RunReady(IsReady);
}

void RoutineScheduler::RunEndOfFrame() {
    // The frame number isn't compared here: a routine that began to wait in this frame goes on at
    // the end of the same one.
    RunReady([](const RoutineTask& task) { return task.wait == RoutineTask::Wait::EndOfFrame; });
}

}  // namespace Engine
