/*
 * Checks in which order components get their hooks within a frame, and how components that arrive
 * during a frame fit in. The small Tracer types differ in the FrameOrder or SetupOrder number that
 * their Describe hands over. A test opens a scene from detached nodes, which brings them to life,
 * steps the runtime and compares the text that Tracer has collected. That text is static and
 * shared, so Take has to empty it between the phases.
 */
#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Scene.h"
#include "tests/engine/scene/Tracer.h"

using namespace Engine;

namespace {

struct First : Tracer {
    ENGINE_CLASS(First)
};
struct Last : Tracer {
    ENGINE_CLASS(Last)
};
struct AlsoLast : Last {};  // Not registered: inherits the numbers.
struct SetUpFirst : Tracer {
    ENGINE_CLASS(SetUpFirst)
};

ENGINE_REGISTER(First, "Test.First")
ENGINE_REGISTER(Last, "Test.Last")
ENGINE_REGISTER(SetUpFirst, "Test.SetUpFirst")
void First::Describe(ClassBuilder<First>& c) {
    c.FrameOrder(-5);
}
void Last::Describe(ClassBuilder<Last>& c) {
    c.FrameOrder(5);
}
void SetUpFirst::Describe(ClassBuilder<SetUpFirst>& c) {
    c.SetupOrder(-5);
}

template <class T>
Node* Detached(const char* name, Node* parent = nullptr) {
    Node* node = Node::CreateDetached(name);
    node->Add<T>();
    if (parent)
        node->SetParent(parent, false);
    return node;
}

// Trace and Reactions outlive a test, so they are emptied at both ends. The destructor's body runs
// before runtime_ goes away, so hooks called during that teardown find no reactions.
class FrameOrder : public testing::Test {
protected:
    FrameOrder() { Tracer::Reset(); }
    ~FrameOrder() override { Tracer::Reset(); }

    Runtime runtime_;
};

}  // namespace

TEST_F(FrameOrder, FollowsTheNumbersAndThenTheOrderOfCreation) {
    Node* a = Detached<Last>("A");
    Detached<Tracer>("B", a);
    Detached<AlsoLast>("C", a);
    Detached<SetUpFirst>("D", a);
    Detached<First>("E", a);
    Scene::Open("Test", {a});
    // D comes before its own parent because of its setup number -5.
    EXPECT_EQ(Tracer::Take(),
              "D.create D.enable A.create A.enable B.create B.enable C.create C.enable "
              "E.create E.enable");
    runtime_.Step();
    // Starts keep the order of setup, while frames go by number: E (-5), B and D (0), A and C (5).
    // B precedes D although D's OnCreate ran first.
    EXPECT_EQ(Tracer::Take(),
              "D.start A.start B.start C.start E.start "
              "E.frame B.frame D.frame A.frame C.frame E.late B.late D.late A.late C.late");

    // Switching a component off and on keeps its place.
    Node::FindGlobal("B")->SetActive(false);
    // FindGlobal passes over inactive nodes, so B is reached through its parent.
    Node::FindGlobal("A")->Find("B")->SetActive(true);
    Tracer::Take();
    runtime_.Step();
    EXPECT_EQ(Tracer::Take(),
              "E.frame B.frame D.frame A.frame C.frame "
              "E.late B.late D.late A.late C.late");
}

TEST_F(FrameOrder, WhatIsAddedDuringAStepStartsInThisFrameAndRunsWhenItsPlaceIsAhead) {
    struct Case {
        const char* when;
        const char* expected;
    };
    // X has the frame number -5, and Y has 0 like B but is made later. Born in B.frame, X has
    // missed its place in that pass and Y has not, yet both get the whole late pass.
    const Case cases[] = {
        {"B.start",
         "B.start X.create X.enable Y.create Y.enable X.start Y.start "
         "X.frame B.frame Y.frame X.late B.late Y.late"},
        {"B.frame",
         "B.start B.frame X.create X.enable Y.create Y.enable X.start Y.start Y.frame "
         "X.late B.late Y.late"},
        {"B.late",
         "B.start B.frame B.late X.create X.enable Y.create Y.enable X.start Y.start Y.late"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.when);
        Tracer::Reset();
        Tracer::Reactions[c.when] = [] {
            Node::Create("X")->Add<First>();
            Node::Create("Y")->Add<Tracer>();
            // This empties the map that holds the running lambda, which works because Tracer calls
            // a copy. Without it, the second step would create X and Y again in the cases B.frame
            // and B.late.
            Tracer::Reactions.clear();
        };
        Scene& scene = Scene::Open("Test", {Detached<Tracer>("B")});
        Tracer::Take();
        runtime_.Step();
        EXPECT_EQ(Tracer::Take(), c.expected);
        runtime_.Step();
        EXPECT_EQ(Tracer::Take(), "X.frame B.frame Y.frame X.late B.late Y.late");
        Scene::Close(scene);
    }
}
