/*
 * Lets registered checks veto the end of the program. They live in state kept for the run, and
 * Quit asks them before it sends the task to the background.
 */
#include "foundation/device/ApplicationExtensions.h"

#include <map>

#include "engine/runtime/Application.h"
#include "foundation/device/JavaHelper.h"

namespace ApplicationExtensions {

namespace {

struct State {
    std::map<int, std::function<bool()>> checks;
    int lastNumber = 0;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

}  // namespace

int AddCanQuitCheck(std::function<bool()> check) {
    State& state = Shared();
    // Numbers start at 1 and go on rising even after Quit clears the checks, so an old number
    // can't remove a newer check.
    state.checks[++state.lastNumber] = std::move(check);
    return state.lastNumber;
}

void RemoveCanQuitCheck(int number) {
    Shared().checks.erase(number);
}

void Quit() {
    const auto checks = Shared().checks;  // A check may remove itself.
    for (const auto& [number, check] : checks) {
        // Checks are asked in the order they were added. The first refusal stops the round and
        // leaves all of them registered.
        if (!check())
            return;
    }
    Shared().checks.clear();
    ApplicationQuit::DoQuit();
}

}  // namespace ApplicationExtensions

namespace ApplicationQuit {

void DoQuit() {
    // The task moves to the back instead of the process ending. True allows this even if the
    // activity isn't the root of its task.
    Corvane::JavaHelper::CurrentActivity().MoveTaskToBack(true);
}

}  // namespace ApplicationQuit
