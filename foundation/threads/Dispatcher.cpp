/*
 * Posts from any thread are gathered in one list behind a mutex; once a frame `OnFrame` takes the
 * whole list and runs it on the main thread. A post is accepted only while the instance exists,
 * and a reset of the application drops those that haven't run.
 */
#include "foundation/threads/Dispatcher.h"

#include <memory>
#include <mutex>
#include <utility>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane {

ENGINE_REGISTER(Dispatcher, "Corvane.Dispatcher")

namespace {

struct Posted {
    std::mutex lock;
    std::vector<std::function<void()>> actions;
};

Posted& Queue() {
    static Posted posted;
    return posted;
}

// Exists for its initializer, which registers the reset handler at program start.
[[maybe_unused]] const bool cleared = [] {
    Engine::Application::OnReset([] {
        // Declared before the lock, so it is destroyed after the lock is released: what the
        // actions hold may run code that posts.
        std::vector<std::function<void()>> dropped;
        const std::lock_guard lock(Queue().lock);
        std::swap(dropped, Queue().actions);
    });
    return true;
}();

}  // namespace

void Dispatcher::Describe(Engine::ClassBuilder<Dispatcher>& c) {
    c.FrameOrder(-1000).Instance(&Dispatcher::Instance);
}

void Dispatcher::Add(std::function<void()> action) {
    if (!IsInstanceExist())
        return;
    const std::lock_guard lock(Queue().lock);
    Queue().actions.push_back(std::move(action));
}

void Dispatcher::Add(Engine::Routine routine) {
    // Shared, since an action must be copyable and a routine isn't.
    const auto held = std::make_shared<Engine::Routine>(std::move(routine));
    Add([held] { Instance()->StartRoutine(std::move(*held)); });
}

bool Dispatcher::IsInstanceExist() {
    if (IsDestroyed())
        return false;
    if (HasInstance())
        return true;
    Engine::Log::Error(
        "Instance of Dispatcher hasn't been created. Call Dispatcher.Instance.Ensure() in main "
        "thread to use Add method");
    return false;
}

void Dispatcher::OnFrame() {
    {
        // The lock is held for the swap alone, so actions can post; theirs land in the other list
        // and wait for the next frame.
        const std::lock_guard lock(Queue().lock);
        std::swap(running_, Queue().actions);
    }
    for (auto& posted : running_) {
        // Taken out, so that what an action holds goes as soon as it has run.
        const auto action = std::exchange(posted, nullptr);
        try {
            action();
        } catch (...) {
            Engine::Log::CurrentException("Dispatcher");
        }
    }
    running_.clear();
}

}  // namespace Corvane
