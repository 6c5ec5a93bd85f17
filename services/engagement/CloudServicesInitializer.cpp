/*
 * Asks the bridge once, on creation, whether the online services can be used, and holds back
 * actions until the answer is yes. The flag and the waiting actions live in a shared State behind
 * one mutex, because callers and the answer may be on different threads. OnCreate makes that
 * State, so it has to run before the other methods.
 */
#include "services/engagement/CloudServicesInitializer.h"

#include <mutex>
#include <vector>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"

namespace Corvane::Initializer {

using Engine::Android::CloudBackend;

ENGINE_REGISTER(Corvane::Initializer::CloudServicesInitializer,
                "Corvane.Initializer.CloudServicesInitializer")

void CloudServicesInitializer::Describe(Engine::ClassBuilder<CloudServicesInitializer>& c) {
    c.Instance(&CloudServicesInitializer::Instance);
}

/// Outlives the component: the answer may come when that has gone.
struct CloudServicesInitializer::State {
    std::mutex mutex;
    bool isResolved = false;
    std::vector<std::function<void()>> waiting;

    void Resolve() {
        std::vector<std::function<void()>> actions;
        {
            // The flag and the list change under one lock, so an action is either in this batch or
            // sees the flag and runs at once; none falls in between. Swapping also empties the
            // list, so a second Resolve repeats nothing.
            const std::scoped_lock lock(mutex);
            isResolved = true;
            actions.swap(waiting);
        }
        // Runs without the lock, so an action may call back into this class. One that throws
        // doesn't stop those after it.
        for (const auto& action : actions) {
            try {
                action();
            } catch (...) {
                Engine::Log::CurrentException("CloudServicesInitializer");
            }
        }
    }
};

bool CloudServicesInitializer::IsDependenciesResolved() const {
    const std::scoped_lock lock(state_->mutex);
    return state_->isResolved;
}

void CloudServicesInitializer::WhenDependenciesResolved(std::function<void()> action) {
    {
        const std::scoped_lock lock(state_->mutex);
        if (!state_->isResolved) {
            state_->waiting.push_back(std::move(action));
            return;
        }
    }
    // Outside the lock for the same reason. Here an exception reaches the caller, unlike one from
    // an action that waited.
    action();
}

void CloudServicesInitializer::OnCreate() {
    state_ = std::make_shared<State>();
    Engine::Bridge::Current().CloudBackend().CheckDependencies(
        [state = state_](const std::string& status) {
            if (status == CloudBackend::Available)
                state->Resolve();
            else if (status == CloudBackend::NotOffered)
                Engine::Log::Info("CloudServicesInitializer: this device has no online services");
            else
                Engine::Log::Error("CloudServicesInitializer: the online services are " + status);
        });
}

}  // namespace Corvane::Initializer
