#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

namespace Engine {

/// Runs the hooks of all components: those that changes of the tree cause, and those of each frame.
/// Only the engine itself uses it; others see its work through `Node`, `Component` and `Scene`.
class Life {
public:
    static Life& Current();

    // --- Steps of a frame ---

    void RunStarts();
    void RunFrames();
    void RunLateFrames();
    void RunGui();
    /// Ends what was destroyed in this frame, and frees the memory of all that has ended.
    void RemoveDestroyed();

    void Pause(bool paused);
    /// The quit hooks, then the end of all scenes. What is created from then on never lives.
    void End();
    /// Frees all that is left. The next use begins anew.
    static void Reset();

    /// Calls one hook; an exception is logged with class, node and the hook's name.
    template <class Call>
    static void Guard(const Component& component, const char* hook, Call&& call) {
        try {
            call();
        } catch (...) {
            LogFailure(component, hook);
        }
    }
    /// "Corvane.Sky.Belt on /Sun/Belt"
    static std::string Describe(const Component& component);

private:
    friend class Component;
    friend class Node;
    friend class Scene;

    // Components that override one of the hooks of each frame, by frame number and then in creation
    // order. A disabled one keeps its place; places are given once and only grow.
    class HookList {
    public:
        void Add(Component& component);
        void SetLive(const Component& component, bool live);
        void Remove(const Component& component);
        /// `call` may change the list in any way.
        template <class Call>
        void Each(Call&& call);
        void DropRemoved();

    private:
        struct Entry {
            std::int64_t place;
            Component* component;
            bool live;
        };
        using Row = std::vector<Entry>;
        static Entry& Find(Row& row, const Component& component);

        std::map<int, Row> rows_;
        int removed_ = 0;
    };

    static void LogFailure(const Component& component, const char* hook);

    /// The lists that a component with these hooks belongs into.
    template <class Action>
    void ForLists(const Component& component, Action&& action);
    void Enlist(Component& component);
    /// Runs the hooks of everything below these nodes that has become active.
    void Wake(const std::vector<Node*>& tops);
    void Wake(Component& component, bool passErrors);
    void UpdateLive(Component& component, bool passErrors = false);
    /// After a change of the tree or of a flag.
    void UpdateActive(Node& top);
    void ChildrenChanged(Node* parent);
    void AttachTrees(const std::vector<Node*>& roots);

    void DestroyLater(Object& object) { destroyed_.push_back(&object); }
    void EndNodes(const std::vector<Node*>& tops);
    void EndComponent(Component& component);
    void Disable(Component& component);
    void Bury(Component& component);
    void Free();

    HookList frames_;
    HookList lateFrames_;
    HookList guis_;
    std::set<std::tuple<int, std::int64_t, Component*>> starts_;  // Setup number, place.
    std::int64_t lastPlace_ = 0;

    std::vector<std::unique_ptr<Scene>> scenes_;
    Scene surviving_{""};
    std::vector<Object*> destroyed_;  // Leave at the end of the frame.
    std::vector<Object*> ended_;      // Have left; only their memory is still there.
    bool closed_ = false;
};

}  // namespace Engine
