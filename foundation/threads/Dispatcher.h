#pragma once

#include <functional>
#include <vector>

#include "engine/runtime/Routine.h"
#include "foundation/threads/Singleton.h"

namespace Corvane {

/// The one way back to the main thread: any thread posts an action, and each frame begins with
/// those posted so far, in their order.
///
/// Some start-up code calls `Dispatcher::Instance()->Ensure()` on the main thread; before that a
/// post is an error, and after the end of the program it is dropped silently.
class Dispatcher : public Singleton<Dispatcher> {
    ENGINE_CLASS(Dispatcher)

public:
    /// Makes it plain that the call to `Instance` is all that is wanted.
    void Ensure() {}

    /// Runs the action in the next frame, even when posted by an action of this one. Any thread.
    static void Add(std::function<void()> action);
    /// Starts the routine then; it runs for as long as the program does. Any thread.
    static void Add(Engine::Routine routine);
    /// Whether posting is possible now; an error line when nobody made the dispatcher yet.
    static bool IsInstanceExist();

    void OnFrame() override;

private:
    std::vector<std::function<void()>> running_;
};

}  // namespace Corvane
