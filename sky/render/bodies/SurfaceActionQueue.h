#pragma once

#include <optional>
#include <string>
#include <vector>

#include "sky/render/bodies/SurfaceAction.h"

namespace Corvane::Sky {

class BaseBody;

/// Opens and closes the layers of one body, one at a time: those of older changes of mode first,
/// within one change the closings before the openings, with the main surfaces in the middle.
class SurfaceActionQueue {
public:
    explicit SurfaceActionQueue(BaseBody* body) : ownerBody(body) {}

    int currentPriority = 0;
    std::vector<SurfaceAction> q;  // waiting, sorted
    BaseBody* ownerBody;
    std::optional<SurfaceAction> currentAction;

    int Count() const { return int(q.size()); }
    /// Nothing waits, and nothing opens or closes.
    bool IsIdle() const { return q.empty() && !currentAction; }
    std::string Description() const;

    /// A new generation: what follows comes after all that waits.
    void UpdatePriority() { ++currentPriority; }
    void Enqueue(SurfaceAction action);
    /// Cancels opposite actions. Callers pass 0.
    void Optimize(int recursiveLayer);
    /// Begins, unless an action is under way or the body isn't ready.
    void Launch();
    const SurfaceAction& Peek() const;
    SurfaceAction Dequeue();

private:
    int HasMorePriority(const SurfaceAction& x, const SurfaceAction& y) const;
    bool CancelOnePair();
    void ReverseCurrentAction();
    void ProcessActionQueue();
    void StartCurrentAction();
    void OnActionFinish(std::string surfaceName);
};

}  // namespace Corvane::Sky
