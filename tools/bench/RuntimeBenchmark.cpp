/*
 * Measures the engine alone, without any scene of the application: frames of trees with up to
 * 100,000 nodes, searches by name, copies of a template, a missing resource and an event. Trees
 * are built by Grow and GrowTemplate, and the Busy component gives each node something to do in a
 * frame. Every runtime lives only for its own block or function, so one tree does not weigh on the
 * figures of the next.
 */
#include <fmt/format.h>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/assets/TextAsset.h"
#include "engine/core/Event.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tools/bench/Benchmark.h"

using namespace Engine;

namespace {

// Does as little as a component can, so that the time measured is mostly that of calling OnFrame.
struct Busy : Component {
    ENGINE_CLASS(Busy)
    void OnFrame() override { ++count; }
    int count = 0;
};

ENGINE_REGISTER(Busy, "Benchmark.Busy")
void Busy::Describe(ClassBuilder<Busy>& c) {
    c.Field("count", &Busy::count);
}

/// Ten children for each node, so that a tree is a few levels deep.
std::vector<Node*> Grow(int count, bool busy) {
    std::vector<Node*> nodes;
    for (int i = 0; i < count; ++i) {
        // Node 0 is the root, nodes 1 to 10 are its children and 11 to 20 those of node 1. A
        // parent always has a smaller index than its child, so it exists already.
        nodes.push_back(Node::Create(fmt::format("Node {}", i), i ? nodes[(i - 1) / 10] : nullptr));
        if (busy)
            nodes.back()->Add<Busy>();
    }
    return nodes;
}

Options Fixed() {
    Options options;
    options.frameTime = 0.02;
    return options;
}

double FrameTime(Runtime& runtime) {
    return Benchmark::MicrosecondsPerCall([&](int) { runtime.Step(); });
}

// Moves every node, reads every world matrix and then steps, so the figure contains a whole frame
// besides the moves.
double FrameTimeWithMoves(Runtime& runtime, const std::vector<Node*>& nodes) {
    return Benchmark::MicrosecondsPerCall([&](int call) {
        // The position depends on the number of the call, so each call brings real changes and not
        // the values of the last one.
        for (std::size_t i = 0; i < nodes.size(); ++i)
            nodes[i]->SetLocalPosition({float(call), float(i), 0});
        float sum = 0;
        for (const Node* node : nodes)
            sum += node->LocalToWorld().m03;
        // Uses the sum, so that the compiler cannot drop the reading of the matrices.
        Benchmark::Keep(sum);
        runtime.Step();
    });
}

void MeasureFrames() {
    fmt::print("{:>9} {:>12} {:>12} {:>12} {:>12} {:>13}\n", "nodes", "idle µs", "OnFrame µs",
               "moved µs", "FindGlobal", "allocations");
    for (const int count : {1'000, 10'000, 100'000}) {
        double idle, moved, find;
        {
            // The inner block destroys this runtime before the one with the busy nodes is made.
            Runtime runtime(Fixed());
            const std::vector<Node*> nodes = Grow(count, false);
            idle = FrameTime(runtime);
            moved = FrameTimeWithMoves(runtime, nodes);
            // Searches for the node created last, "Node 999" among 1,000.
            const std::string last = nodes.back()->Name();
            find = Benchmark::MicrosecondsPerCall(
                [&](int) { Benchmark::Keep(Node::FindGlobal(last)->InstanceId()); });
        }
        Runtime runtime(Fixed());
        Grow(count, true);
        const double busy = FrameTime(runtime);
        // Counted in a single step after the timed ones, so that what only the first frames
        // allocate is left out.
        const std::size_t before = Benchmark::Allocations();
        runtime.Step();
        const std::size_t allocations = Benchmark::Allocations() - before;
        fmt::print("{:>9} {:>12.2f} {:>12.2f} {:>12.2f} {:>12.2f} {:>13}\n", count, idle, busy,
                   moved, find, allocations);
    }
}

// The nodes are created detached, so they do not belong to the running scene. With four children
// each, 20 nodes make three levels: node 0, nodes 1 to 4, and 5 to 19. The count must be at least
// 1, since the first node becomes the template's root.
Ref<Template> GrowTemplate(int count) {
    std::vector<Node*> nodes;
    for (int i = 0; i < count; ++i) {
        nodes.push_back(Node::CreateDetached(fmt::format("Node {}", i)));
        nodes.back()->Add<Busy>();
        if (i > 0)
            nodes.back()->SetParent(nodes[(i - 1) / 4], false);
    }
    return Make<Template>(nodes.front(), std::unordered_set<const Node*>());
}

double CopiesPerSecond(Runtime& runtime) {
    const Ref<Template> original = GrowTemplate(20);
    // Turns microseconds for one copy into copies a second: 50 µs would be 20,000. Each call both
    // makes and destroys a copy.
    return 1e6 / Benchmark::MicrosecondsPerCall([&](int i) {
               DestroyNow(Instantiate(original));
               if (i % 100 == 99)
                   runtime.Step();  // Frees the memory.
           });
}

void MeasureCalls() {
    Runtime runtime(Fixed());
    fmt::print("\n{:<36}{:>9.0f} a second\n", "copies of a template of 20 nodes",
               CopiesPerSecond(runtime));
    // Asks for the same missing path again and again, so it shows what a repeated miss costs.
    const double miss = Benchmark::MicrosecondsPerCall([](int) {
        Benchmark::Keep(bool(Resources::Load<TextAsset>("Interface/Missing/Picture")));
    });
    Event<int> event;
    // Holds the subscriptions for as long as the event is raised.
    std::vector<Subscription> handlers;
    int sum = 0;
    for (int i = 0; i < 10; ++i)
        handlers.push_back(event.Add([&](int value) { sum += value; }));
    // One call runs all ten handlers: raising 3 adds 30 to the sum.
    const double raise = Benchmark::MicrosecondsPerCall([&](int i) { event.Raise(i); });
    Benchmark::Keep(sum);
    fmt::print("{:<36}{:>9.3f} µs\n{:<36}{:>9.3f} µs\n", "a resource that is missing", miss,
               "an event with ten handlers", raise);
}

const Benchmark::Group Group("runtime", "nodes, frames, searches, events", [] {
    MeasureFrames();
    MeasureCalls();
});

}  // namespace
