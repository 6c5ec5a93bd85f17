#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace Engine {

class Component;
struct RoutineTask;

/// A function that waits in its middle and goes on in a later frame:
///
///     Routine Fade(float to) {
///         co_await Seconds(0.5f);
///         while (Step(to))
///             co_await NextFrame();
///         co_await Other();
///     }
///     StartRoutine(Fade(1));  // in a component
///
/// Pass arguments by value, and never make a routine of a lambda with captures: references and
/// captures die before the routine ends.
///
/// A trap of g++ 12: what a `co_await` expression builds of a lambda that captures objects, or of a
/// struct in braces, is destroyed twice. Put such a thing into a variable in the line before.
/// Lambdas that capture pointers, references and numbers are fine. `Until` checks its own.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Routine() {
        if (handle_)
            handle_.destroy();
    }

    /// Waiting for another routine runs its first step at once, and goes on in the step in which
    /// the other one ends. What it throws comes out here.
    class Awaiter;
    Awaiter operator co_await() &&;

private:
    friend class RoutineScheduler;
    explicit Routine(Handle handle) : handle_(handle) {}

    Handle handle_;
};

struct Routine::promise_type {
    struct FinalAwaiter {
        bool await_ready() const noexcept { return false; }
        void await_suspend(Handle handle) const noexcept;
        void await_resume() const noexcept {}
    };

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    FinalAwaiter final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() { error = std::current_exception(); }

    RoutineTask* task = nullptr;
    Handle waiting;  // The routine that waits for this one.
    std::exception_ptr error;
};

class Routine::Awaiter {
public:
    explicit Awaiter(Handle handle) : handle_(handle) {}
    Awaiter(const Awaiter&) = delete;
    ~Awaiter() {
        if (handle_)
            handle_.destroy();
    }
    bool await_ready() const { return !handle_; }
    void await_suspend(Handle waiting) const;
    void await_resume() const {
        if (handle_ && handle_.promise().error)
            std::rethrow_exception(handle_.promise().error);
    }

private:
    Handle handle_;
};

inline Routine::Awaiter Routine::operator co_await() && {
    return Awaiter(std::exchange(handle_, nullptr));
}

/// Goes on in the next frame.
class NextFrame {
public:
    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle) const;
    void await_resume() const {}
};

/// Goes on after this frame's cameras have drawn.
class EndOfFrame {
public:
    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle) const;
    void await_resume() const {}
};

/// Goes on in the first later frame by which this scaled time is over.
class Seconds {
public:
    explicit Seconds(float seconds) : seconds_(seconds) {}
    bool await_ready() const { return false; }
    void await_suspend(Routine::Handle handle) const;
    void await_resume() const {}

private:
    float seconds_;
};

/// Goes on at once when the predicate holds already, else in the first frame in which it does.
class Until {
public:
    template <class Predicate>
    explicit Until(Predicate&& predicate) : predicate_(std::forward<Predicate>(predicate)) {
        using Plain = std::remove_cvref_t<Predicate>;
        static_assert(std::is_lvalue_reference_v<Predicate> ||
                          std::is_trivially_destructible_v<Plain> ||
                          std::is_same_v<Plain, std::function<bool()>>,
                      "the lambda captures objects: put it into a variable before the co_await, or "
                      "capture a reference (see Routine)");
    }
    Until(const Until&) = delete;
    bool await_ready() const { return predicate_(); }
    void await_suspend(Routine::Handle handle);
    void await_resume() const {
        if (error_)
            std::rethrow_exception(error_);
    }

    /// For the scheduler: whether the routine may go on, be it with an error of the predicate.
    bool IsOver();

private:
    std::function<bool()> predicate_;
    std::exception_ptr error_;
};

/// What `Component::StartRoutine` returns. The routine runs on without it.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineTask> task) : task_(std::move(task)) {}
    bool IsRunning() const;
    /// No further step runs.
    void Stop();

private:
    std::shared_ptr<RoutineTask> task_;
};

}  // namespace Engine
