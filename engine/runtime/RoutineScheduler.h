#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/runtime/Routine.h"

namespace Engine {

class Component;

/// One started routine with all that it waits for.
struct RoutineTask {
    enum class Wait { NextFrame, EndOfFrame, Time, Condition };

    Component* owner = nullptr;
    bool call = false;  // Made by CallLater.
    Routine::Handle root;
    Routine::Handle current;  // The innermost one: root, or what it waits for.
    bool goOn = false;        // `current` has changed and runs at once.

    Wait wait = Wait::NextFrame;
    double end = 0;              // Scaled time.
    Until* condition = nullptr;  // Lives in the waiting routine.

    int lastFrame = 0;  // Of its last step.
    bool stepping = false;
    bool ended = false;
};

/// Runs the routines of all components, in the order in which they were started.
class RoutineScheduler {
public:
    static RoutineScheduler& Current();

    RoutineHandle Start(Component& owner, Routine routine, bool call = false);
    void CallLater(Component& owner, float seconds, std::function<void()> action);
    /// Those of StartRoutine.
    void Stop(Component& owner);
    /// Those of CallLater too.
    void StopAll(Component& owner);
    void Stop(RoutineTask& task);

    /// Step 5.
    void RunFrame();
    /// Step 10.
    void RunEndOfFrame();

private:
    template <class Ready>
    void RunReady(Ready&& ready);
    void Advance(RoutineTask& task);
    void Finish(RoutineTask& task);
    static bool IsReady(RoutineTask& task);

    std::vector<std::shared_ptr<RoutineTask>> tasks_;
};

}  // namespace Engine
