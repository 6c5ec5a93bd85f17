/*
 * Keeps a process-wide list of actions that put state back when a run ends, and passes quit
 * requests and addresses on to the runtime and the bridge. The two events come from PerRun, which
 * registers through OnReset here, so a reset gives them new contents while references to them stay
 * valid.
 */
#include "engine/runtime/Application.h"

#include <mutex>
#include <vector>

#include "engine/bridge/Bridge.h"
#include "engine/runtime/Runtime.h"

namespace Engine::Application {

namespace {

struct ResetActions {
    std::mutex mutex;
    std::vector<std::function<void()>> actions;
};

ResetActions& Resets() {
    static ResetActions& resets = *new ResetActions;  // Static objects of other files use it.
    return resets;
}

}  // namespace

void Quit() {
    if (Runtime* runtime = Runtime::Current())
        runtime->Quit();
}

void OpenUrl(const std::string& address) {
    Bridge::Current().Addresses().Open(address);
}

Event<bool>& Paused() {
    static auto& event = PerRun<Event<bool>>();
    return event;
}

Event<std::string>& LowMemory() {
    static auto& event = PerRun<Event<std::string>>();
    return event;
}

void OnReset(std::function<void()> action) {
    const std::scoped_lock lock(Resets().mutex);
    Resets().actions.push_back(std::move(action));
}

void RunResetActions() {
    std::vector<std::function<void()>> actions;
    {
        const std::scoped_lock lock(Resets().mutex);
        // Copied so that the lock is free while the actions run: one that calls OnReset, say by a
        // first PerRun, would otherwise wait for itself. What it adds runs from the next reset on.
        actions = Resets().actions;
    }
    for (const auto& action : actions)
        action();
}

}  // namespace Engine::Application
