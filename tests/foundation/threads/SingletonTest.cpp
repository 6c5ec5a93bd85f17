/*
 * Checks the life of singletons that are components on nodes: Instance makes one on demand, takes
 * one that is already in the scene, and reports a second. Once destroyed, it is not made again
 * until a new Runtime starts. Each test has its own Runtime, so nothing is carried over.
 */
#include "foundation/threads/Singleton.h"

#include <gtest/gtest.h>

#include <optional>

#include "engine/runtime/Runtime.h"

using Engine::LogLevel;
using Engine::Node;
using Engine::Runtime;
using Engine::Log::Capture;

namespace {

struct Watcher : Singleton<Watcher> {
    ENGINE_CLASS(Watcher)
public:
    Watcher* foundInOnCreate = nullptr;
    // Asks for the instance while it is still being made; the answer has to be this object, not a
    // second one.
    void OnCreate() override { foundInOnCreate = Instance(); }
};
ENGINE_REGISTER(Watcher, "Tests.Watcher")
void Watcher::Describe(Engine::ClassBuilder<Watcher>& c) {
    // Lets code that knows just the class name reach the singleton, as the last line of the first
    // test does.
    c.Instance(&Watcher::Instance);
}

struct Other : Singleton<Other> {};

}  // namespace

TEST(Singleton, IsMadeOnceAndFindsItselfWhileItIsMade) {
    Runtime runtime;
    EXPECT_FALSE(Watcher::HasInstance());
    Watcher* made = Watcher::Instance();
    ASSERT_NE(made, nullptr);
    EXPECT_EQ(made->foundInOnCreate, made);
    EXPECT_EQ(made->GetNode()->Name(), "(singleton) Tests.Watcher");
    // Begins after the creation, so it shows that further lookups log nothing.
    const Capture log;
    EXPECT_EQ(Watcher::Instance(), made);
    EXPECT_TRUE(Watcher::HasInstance());
    EXPECT_TRUE(log.Lines().empty());
    EXPECT_EQ(Engine::Classes::Find("Tests.Watcher")->Instance(), made);
}

TEST(Singleton, UsesTheOneOfTheScene) {
    Runtime runtime;
    Node* node = Node::Create("Child", Node::Create("Root"));
    const Capture log;
    const Other* placed = node->Add<Other>();
    EXPECT_EQ(Other::Instance(), placed);
    EXPECT_TRUE(log.Has(LogLevel::Info, "[Singleton] Using instance already created: Root/Child/"));
}

TEST(Singleton, TellsOfASecondOne) {
    Runtime runtime;
    const Capture log;
    const Other* first = Node::Create("A")->Add<Other>();
    Node::Create("B")->Add<Other>();
    EXPECT_EQ(Other::Instance(), first);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "there should never be more than 1 singleton!"));
}

TEST(Singleton, StaysGoneUntilTheLayerStartsAgain) {
    std::optional<Runtime> runtime(std::in_place);
    Engine::DestroyNow(Other::Instance()->GetNode());
    const Capture log;
    EXPECT_EQ(Other::Instance(), nullptr);
    // Asking after the destruction gives nullptr and one line in the log.
    EXPECT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(Other::IsDestroyed());
    EXPECT_FALSE(Other::HasInstance());
    // Each singleton type keeps its own mark.
    EXPECT_FALSE(Watcher::IsDestroyed());

    // The mark goes with the restart, so the next call makes a new instance.
    runtime.reset();
    runtime.emplace();
    EXPECT_FALSE(Other::IsDestroyed());
    EXPECT_NE(Other::Instance(), nullptr);
}
