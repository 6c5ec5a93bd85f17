#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Log.h"

namespace Engine {

/// Keeps a handler in its event; removes it when it dies. May outlive the event.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> remove) : remove_(std::move(remove)) {}
    Subscription(Subscription&& other) noexcept : remove_(std::exchange(other.remove_, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            Reset();
            remove_ = std::exchange(other.remove_, nullptr);
        }
        return *this;
    }
    ~Subscription() { Reset(); }

    void Reset() {
        if (const auto remove = std::exchange(remove_, nullptr))
            remove();
    }

private:
    std::function<void()> remove_;
};

template <class F>
class MultiFunction;

/// Handlers that are called one after another, in order of subscription.
/// A raise works on the handlers of its beginning: one added meanwhile waits for the next raise,
/// but one removed before its turn is not called any more, since its owner may be gone.
/// A handler that throws is logged, and the others run. All of it may be called from any thread.
template <class R, class... A>
class MultiFunction<R(A...)> {
public:
    using Handler = std::function<R(A...)>;

    MultiFunction() = default;
    MultiFunction(const MultiFunction&) = delete;
    MultiFunction& operator=(const MultiFunction&) = delete;
    /// With all handlers. The old place is empty and only good for a new value.
    MultiFunction(MultiFunction&&) noexcept = default;
    MultiFunction& operator=(MultiFunction&&) noexcept = default;

    Subscription Add(Handler handler) {
        auto slot = std::make_shared<Slot>(std::move(handler));
        state_->Change([&](Slots& slots) { slots.push_back(slot); });
        return Subscription([state = std::weak_ptr(state_), slot] {
            slot->removed = true;
            if (const auto alive = state.lock())
                alive->Change([&](Slots& slots) { std::erase(slots, slot); });
        });
    }

    /// Replaces all handlers.
    void Set(Handler handler) {
        state_->Change([&](Slots& slots) {
            RemoveAll(slots);
            if (handler)
                slots.push_back(std::make_shared<Slot>(std::move(handler)));
        });
    }

    void Clear() { state_->Change(RemoveAll); }

    bool HasHandlers() const { return !state_->Read()->empty(); }

    /// The result of the last handler; a default value when there is none.
    R Raise(A... arguments) const {
        if constexpr (std::is_void_v<R>) {
            Each([&](const Handler& handler) { handler(arguments...); });
        } else {
            R result{};
            Each([&](const Handler& handler) { result = handler(arguments...); });
            return result;
        }
    }

private:
    struct Slot {
        explicit Slot(Handler&& h) : handler(std::move(h)) {}
        Handler handler;
        std::atomic<bool> removed = false;
    };
    using Slots = std::vector<std::shared_ptr<Slot>>;

    // The list is replaced, never changed in place: a raise keeps the one that it began with.
    class State {
    public:
        std::shared_ptr<const Slots> Read() const {
            const std::scoped_lock lock(mutex_);
            return slots_;
        }
        template <class Action>
        void Change(Action&& action) {
            std::shared_ptr<const Slots> old;  // Freed after the lock: handlers may own anything.
            const std::scoped_lock lock(mutex_);
            auto slots = std::make_shared<Slots>(*slots_);
            action(*slots);
            old = std::exchange(slots_, std::move(slots));
        }

    private:
        mutable std::mutex mutex_;
        std::shared_ptr<const Slots> slots_ = std::make_shared<Slots>();
    };

    static void RemoveAll(Slots& slots) {
        for (const auto& slot : slots)
            slot->removed = true;
        slots.clear();
    }

    template <class Call>
    void Each(Call&& call) const {
        const auto slots = state_->Read();
        for (const auto& slot : *slots) {
            if (slot->removed)
                continue;
            try {
                call(slot->handler);
            } catch (...) {
                Log::CurrentException("Event handler");
            }
        }
    }

    std::shared_ptr<State> state_ = std::make_shared<State>();
};

template <class... A>
using Event = MultiFunction<void(A...)>;

}  // namespace Engine
