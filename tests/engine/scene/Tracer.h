/*
 * Records component hooks as text and builds small trees to record them on. Each hook goes through
 * Note, which appends to the shared Trace and then runs the reaction stored under the same words.
 * Tests fill Reactions before an event, and call Take after it to compare and empty the text.
 * GrowTree turns a short notation into nodes with a Tracer each.
 */
#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

/// Writes "Node.hook" for each hook into `Trace`, and then does what `Reactions` has for it.
struct Tracer : Engine::Component {
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    void OnChildrenChanged() override { Note("children"); }
    void OnPause(bool paused) override { Note(paused ? "pause" : "resume"); }
    void OnQuit() override { Note("quit"); }

    static inline std::string Trace;
    static inline std::map<std::string, std::function<void()>> Reactions;

    static void Reset() {
        Trace.clear();
        Reactions.clear();
    }
    static std::string Take() { return std::exchange(Trace, {}); }

private:
    void Note(const char* hook) {
        const std::string line = Name() + "." + hook;
        Trace += (Trace.empty() ? "" : " ") + line;
        // Runs a copy, so that a reaction may clear or replace Reactions while it runs. It comes
        // last because a reaction may also destroy this component. Hooks that it sets off are
        // noted after this one.
        if (const auto reaction = Reactions.find(line); reaction != Reactions.end())
            std::function<void()>(reaction->second)();
    }
};

/// A detached tree from "A(B(-C) D)": each node has a Tracer, "-" marks an inactive node.
inline Engine::Node* GrowTree(std::string_view& text) {
    const bool active = !text.starts_with('-');
    text.remove_prefix(!active);
    Engine::Node* node = Engine::Node::CreateDetached(std::string(1, text.front()));
    text.remove_prefix(1);
    // Added before the children are grown, so Tracers are made in the order of the text.
    node->Add<Tracer>();
    node->SetActive(active);
    if (text.starts_with('(')) {
        while (!text.starts_with(')')) {
            text.remove_prefix(1);  // "(" or a blank.
            GrowTree(text)->SetParent(node, false);
        }
        text.remove_prefix(1);
    }
    return node;
}
