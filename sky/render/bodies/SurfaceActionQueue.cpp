/*
 * Works through the opening and closing of a body's layers one after another. Enqueue keeps the
 * waiting actions sorted, Optimize strikes out opposite ones, and Launch starts the first. From
 * there the queue drives itself: StartCurrentAction gives the surface a callback that leads to
 * OnActionFinish, which tells the body and takes the next action. A body that isn't ready stops
 * this chain until Launch is called again.
 */
#include "sky/render/bodies/SurfaceActionQueue.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

std::string SurfaceAction::Description() const {
    return "/ " + SurfaceName + " " + (Open ? "True" : "False") + " /";
}

std::string SurfaceActionQueue::Description() const {
    std::string text;
    for (const SurfaceAction& action : q)
        text += action.Description();
    return text;
}

void SurfaceActionQueue::Enqueue(SurfaceAction action) {
    action.priority = currentPriority;
    q.push_back(std::move(action));
    // The stable sort keeps actions of equal rank in the order they were queued.
    std::stable_sort(q.begin(), q.end(), [this](const SurfaceAction& x, const SurfaceAction& y) {
        return HasMorePriority(x, y) < 0;
    });
}

/// Below 0: x comes first.
int SurfaceActionQueue::HasMorePriority(const SurfaceAction& x, const SurfaceAction& y) const {
    // The older generation wins whatever the actions are: priorities 1 and 2 give -1, so x comes
    // first.
    if (x.priority != y.priority)
        return x.priority - y.priority;
    // Closings of other surfaces, closings of main ones, their openings, other openings
    const auto step = [this](const SurfaceAction& action) {
        const bool isMain = ownerBody->IsMainSurface(action.SurfaceName);
        return action.Open ? (isMain ? 2 : 3) : (isMain ? 1 : 0);
    };
    return step(x) - step(y);
}

// The queue must not be empty, here or in Dequeue: front() of an empty vector is undefined.
const SurfaceAction& SurfaceActionQueue::Peek() const {
    return q.front();
}

SurfaceAction SurfaceActionQueue::Dequeue() {
    SurfaceAction first = std::move(q.front());
    q.erase(q.begin());
    return first;
}

void SurfaceActionQueue::Optimize(int recursiveLayer) {
    // Each successful round removes at least one action, so the loop ends.
    while (CancelOnePair()) {
    }
    if (recursiveLayer != 0 || q.empty())
        return;
    Engine::Log::Info("Frame: " + std::to_string(Engine::Time::FrameCount()) +
                      ", Queue after optimize: " + Description());
    ReverseCurrentAction();
}

/// Of two opposite actions only what changes the present state stays.
bool SurfaceActionQueue::CancelOnePair() {
    for (auto earlier = q.begin(); earlier != q.end(); ++earlier) {
        const auto later = std::find_if(earlier + 1, q.end(), [&](const SurfaceAction& other) {
            return other.SurfaceName == earlier->SurfaceName && other.Open != earlier->Open;
        });
        if (later == q.end())
            continue;
        // Say the queue holds open, then close. If the layer is closed now, the close would change
        // nothing and both go; if it is open, the earlier one goes and the close stays. A missing
        // surface counts as closed.
        const BaseSurface* surface = ownerBody->GetSurface(later->SurfaceName);
        const bool isOpen = surface && surface->GetNode()->ActiveSelf();
        if (later->Open == isOpen)
            q.erase(later);
        // The later action has to be erased first, as erasing the earlier one would invalidate the
        // iterator to the later.
        q.erase(earlier);
        return true;
    }
    return false;
}

/// What is under way may have been countermanded: then nobody waits for its end.
void SurfaceActionQueue::ReverseCurrentAction() {
    if (!currentAction)
        return;
    const bool isCountermanded = std::any_of(q.begin(), q.end(), [&](const SurfaceAction& action) {
        return action.SurfaceName == currentAction->SurfaceName &&
               action.Open != currentAction->Open;
    });
    if (!isCountermanded)
        return;
    currentAction = Dequeue();
    StartCurrentAction();
}

void SurfaceActionQueue::Launch() {
    if (!currentAction)
        ProcessActionQueue();
}

void SurfaceActionQueue::ProcessActionQueue() {
    if (!ownerBody->IsReady())
        return;
    if ((!currentAction || !currentAction->Playing) && !q.empty())
        currentAction = Dequeue();
    StartCurrentAction();
}

void SurfaceActionQueue::StartCurrentAction() {
    if (!currentAction || currentAction->Playing)
        return;
    const std::string name = currentAction->SurfaceName;
    const bool open = currentAction->Open;
    currentAction->Playing = true;
    BaseSurface* surface = ownerBody->GetSurface(name);
    if (!surface) {  // removed since it was queued
        OnActionFinish(name);
        return;
    }
    // The callback is set before Launch, so that a change that ends at once is reported too.
    surface->VisibilityChangeFinished = [this, name] { OnActionFinish(name); };
    surface->Launch(open);
}

// The name is taken by value because clearing the callback below can destroy the lambda that holds
// the original.
void SurfaceActionQueue::OnActionFinish(std::string surfaceName) {
    // A surface whose action was replaced on its way may still report.
    if (!currentAction || currentAction->SurfaceName != surfaceName)
        return;
    const SurfaceAction finished = *currentAction;
    // Later changes that don't come from here concern nobody.
    if (BaseSurface* surface = ownerBody->GetSurface(surfaceName))
        surface->VisibilityChangeFinished = nullptr;
    // The current action is still set during this call, so a Launch made from it does nothing; the
    // queue goes on below. The pointer leads to a local copy and must not be kept.
    ownerBody->SurfaceActionFinished(&finished);
    currentAction.reset();
    ProcessActionQueue();
}

}  // namespace Corvane::Sky
