/*
 * Checks that a Ref reads as null once its object is destroyed, and that an asset outlives its
 * last Ref until the next frame if that Ref dies on another thread. The first test runs the same
 * body over a table of ways to destroy a node with a lamp on it. The second moves the last Ref
 * into a thread and watches a flag that the asset keeps up to date.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

using namespace Engine;

namespace {

// Not a Component itself, so the test also covers a Ref to an interface that a component
// implements on the side.
struct Visible {
    virtual ~Visible() = default;
    virtual int Opacity() const = 0;
};

struct Lamp : Component, Visible {
    int Opacity() const override { return 7; }
};

// Reports its life through the caller's flag, which therefore has to outlive it.
struct Picture : Asset {
    explicit Picture(bool& alive) : alive_(alive) { alive_ = true; }
    ~Picture() override { alive_ = false; }
    bool& alive_;
};

}  // namespace

TEST(Handle, ReadsNullOnceItsObjectIsDestroyed) {
    Runtime runtime;
    const std::pair<const char*, std::function<void(Node*, Lamp*)>> cases[] = {
        {"the node now", [](Node* node, Lamp*) { DestroyNow(node); }},
        {"its parent now", [](Node* node, Lamp*) { DestroyNow(node->Parent()); }},
        {"the node at the end of the frame",
         [&](Node* node, Lamp*) {
             Destroy(node);
             // Destroy merely queues the node, so it can still be found until the step has run.
             ASSERT_NE(Node::FindGlobal("Lamp"), nullptr);
             runtime.Step();
         }},
        {"the component, then the node",
         [](Node* node, Lamp* lamp) {
             DestroyNow(lamp);
             ASSERT_EQ(node->Get<Lamp>(), nullptr);
             DestroyNow(node);
         }},
    };
    for (const auto& [name, destroy] : cases) {
        SCOPED_TRACE(name);
        const Ref<Node> node = Node::Create("Lamp", Node::Create("Room"));
        const Ref<Lamp> lamp = node->Add<Lamp>();
        const Ref<Visible> visible = node->Get<Visible>();
        ASSERT_EQ(visible->Opacity(), 7);
        destroy(node.Get(), lamp.Get());
        EXPECT_EQ(node, nullptr);
        EXPECT_EQ(lamp, nullptr);
        EXPECT_EQ(visible, nullptr);
    }
}

TEST(Handle, AnAssetWhoseLastRefDiesOnAnotherThreadIsFreedByTheNextFrame) {
    Runtime runtime;
    bool alive = false;
    Ref<Picture> picture = Make<Picture>(alive);
    std::thread([last = std::move(picture)] {}).join();
    // The thread has been joined and its Ref is gone, but the asset waits for Step.
    EXPECT_TRUE(alive);
    runtime.Step();
    EXPECT_FALSE(alive);
}
