#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/core/Classes.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"
#include "engine/runtime/Routine.h"
#include "engine/scene/Hooks.h"

namespace Engine {

class Node;

/// Behaviour of a node. Derive from it, override the hooks that are needed and add it with
/// `Node::Add` or in a scene file. The node owns it.
///
/// A constructor only sets defaults: it sees no node. Hooks may add, remove, move and destroy
/// anything. An exception out of a hook is logged, and the program goes on.
class Component : public Object {
    ENGINE_CLASS(Component)
public:
    Node* GetNode() const { return node_; }
    /// The node's name.
    const std::string& Name() const override;
    void SetName(std::string name) override;

    bool Enabled() const { return enabled_; }
    /// Runs the hooks that it causes.
    void SetEnabled(bool enabled);
    /// Enabled, and the node is active in the hierarchy.
    bool IsActiveAndEnabled() const;

    /// Runs the first step inside the call. The routine stops when this component is destroyed or
    /// its node becomes inactive, but not when only the component is disabled. On an inactive node
    /// it is refused with an error line.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();
    /// Runs `action` after scaled seconds, also on an inactive node; dropped when this dies.
    void CallLater(float seconds, std::function<void()> action);

    // --- Hooks ---

    /// Once, when it first comes to be on an active node.
    virtual void OnCreate() {}
    /// Each time `IsActiveAndEnabled` changes; the first one right after `OnCreate`, the last one
    /// before `OnDestroy`.
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    /// Once, before the first `OnFrame`.
    virtual void OnStart() {}
    /// Each frame while active and enabled; all `OnLateFrame`s come after all `OnFrame`s.
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    /// Once, if `OnCreate` has run.
    virtual void OnDestroy() {}
    /// Inside the call that gives the node a child or takes one away.
    virtual void OnChildrenChanged() {}
    /// True: the program went to the background; false: it is back.
    virtual void OnPause(bool /*paused*/) {}
    /// Before the program destroys everything.
    virtual void OnQuit() {}

    /// On the camera's node, before the camera looks for what it sees.
    virtual void OnPreCull(Camera&) {}
    /// On the node of each renderer that the camera sees.
    virtual void OnWillRender(Camera&) {}
    /// On the camera's node, before and after it draws.
    virtual void OnPreRender(Camera&) {}
    virtual void OnPostRender(Camera&) {}
    /// On the camera's node: brings its picture to the destination; null is the screen.
    virtual void OnRenderImage(RenderTarget* /*source*/, RenderTarget* /*destination*/) {}
    /// Each frame after the cameras, for simple boxes and buttons.
    virtual void OnGui() {}

    /// Whether the class overrides this hook.
    bool Overrides(Hook hook) const { return (hooks_ & HookSet(hook)) != 0; }

private:
    template <class T>
    friend T* PrepareComponent(T* component);
    friend class Node;
    friend class Life;
    friend class RoutineScheduler;

    void Kill(bool now) override;

    Node* node_ = nullptr;
    std::int64_t place_ = 0;  // Grows in creation order.
    int setupOrder_ = 0;
    int frameOrder_ = 0;
    int routines_ = 0;  // How many the scheduler holds for it.
    HookSet hooks_ = 0;
    bool enabled_ = true;
    bool created_ = false;  // OnCreate has begun.
    bool creating_ = false;
    bool live_ = false;  // Between OnEnable and OnDisable.
    bool started_ = false;
    bool dying_ = false;  // Destroyed at the end of the frame.
    bool dead_ = false;
};

/// Finds out which hooks T overrides. `Node::Add` and the class registry do this for every
/// component that they make.
template <class T>
T* PrepareComponent(T* component) {
    static_cast<Component*>(component)->hooks_ = HooksOf<T>();
    return component;
}

}  // namespace Engine
