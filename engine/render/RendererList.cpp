/*
 * Keeps the registered renderers in a set and hands them out in tree order. Adding and removing
 * change just the set and raise a flag; the sorting waits until the list is next asked for.
 */
#include "engine/render/RendererList.h"

#include <algorithm>
#include <unordered_set>

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"

namespace Engine::RendererList {

namespace {

struct State {
    std::unordered_set<MeshRenderer*> renderers;
    std::vector<MeshRenderer*> sorted;
    bool changed = false;
    int treeVersion = 0;  // Of the last sorting
};

State& TheState() {
    // Never freed, so renderers that go while the process exits can still be removed.
    static State& state = *new State;
    return state;
}

}  // namespace

void Add(MeshRenderer& renderer) {
    TheState().renderers.insert(&renderer);
    TheState().changed = true;
}

void Remove(MeshRenderer& renderer) {
    TheState().renderers.erase(&renderer);
    TheState().changed = true;
}

const std::vector<MeshRenderer*>& InTreeOrder() {
    State& state = TheState();
    // Nodes that move change the order without touching the set, hence the second test.
    if (state.changed || state.treeVersion != Node::TreeVersion()) {
        state.sorted.assign(state.renderers.begin(), state.renderers.end());
        // Several renderers on one node stay as they were made.
        std::ranges::sort(state.sorted, {}, [](const MeshRenderer* renderer) {
            return std::pair(renderer->GetNode()->TreeOrder(), renderer->InstanceId());
        });
        state.changed = false;
        state.treeVersion = Node::TreeVersion();
    }
    // This is the shared vector itself: a removed renderer stays in it until the next call, which
    // may refill it.
    return state.sorted;
}

}  // namespace Engine::RendererList
