/*
 * Checks which hooks components get, and in which order, while nodes are created, switched, moved
 * and destroyed, also from inside other hooks. The main test is a table: a tree is written as
 * text, grown detached and opened as a scene, then an action runs and one frame follows. Tracer's
 * text is compared after each of these phases. Further tests cover hooks that throw, components
 * that fail in their creation, and a scene closed again by its own hooks. Tracer's static state
 * has to be reset between cases, or reactions would leak from one into the next.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Scene.h"
#include "tests/engine/scene/Tracer.h"

using namespace Engine;

namespace {

class Life : public testing::Test {
protected:
    Life() { Tracer::Reset(); }
    ~Life() override { Tracer::Reset(); }

    // Unlike Node::FindGlobal, this also finds inactive nodes, which many cases need. The root is
    // compared separately because FindDescendant leaves out the node it is called on. Returns null
    // if no open scene has the name.
    static Node* Get(std::string_view name) {
        for (const Scene* scene : Scene::All()) {
            for (Node* root : scene->Roots()) {
                if (root->Name() == name)
                    return root;
                if (Node* found = root->FindDescendant(name))
                    return found;
            }
        }
        return nullptr;
    }

    static Options Fixed() {
        Options options;
        options.frameTime = 0.02;
        return options;
    }

    Runtime runtime_{Fixed()};
};

// One row of the table. The reactions are in place before the scene opens, so they can already act
// while the tree comes to life. The three expected texts belong to consecutive phases, and an
// empty one means that no hook may run in that phase.
struct Case {
    const char* name;
    const char* tree;
    std::map<std::string, std::function<void()>> reactions;  // What hooks do.
    std::function<void()> action;                            // After the tree has come to life.
    const char* building;                                    // Hooks while it does.
    const char* acting;                                      // Hooks inside the action.
    const char* frame;                                       // Hooks of the frame after it.
};

constexpr auto Nothing = [] {};

}  // namespace

// Hooks reach a parent before its children, and OnStart waits for the next frame. A component gets
// OnCreate once, when its node is first active; switching off and on later repeats just OnDisable
// and OnEnable. When a subtree goes, all its OnDisable calls come before the first OnDestroy, and
// the parent's OnChildrenChanged comes last.
TEST_F(Life, RunsTheHooksThatEachChangeCauses) {
    // Names are looked up when an action or a reaction runs, since no node exists yet while the
    // table is built.
    const auto get = Get;
    // Some rows worth tracing: if A.create switches B off, B and C are passed over and D still
    // gets its turn; woken later, B and C run before D in the frame, because GrowTree made them
    // earlier. If B.create destroys A, B gets OnDestroy without OnDisable, as it was never
    // enabled, and C gets nothing, as it was never created. If B.destroy destroys A, B's own hooks
    // are not repeated. A node queued by Destroy still lives through the whole frame and goes
    // after the late pass.
    const Case cases[] = {
        {"a tree with inactive parts",
         "A(B(-C) D)",
         {},
         Nothing,
         "A.create A.enable B.create B.enable D.create D.enable",
         "",
         "A.start B.start D.start A.frame B.frame D.frame A.late B.late D.late"},
        {"first activation",
         "A(-B(C))",
         {},
         [=] { get("B")->SetActive(true); },
         "A.create A.enable",
         "B.create B.enable C.create C.enable",
         "A.start B.start C.start A.frame B.frame C.frame A.late B.late C.late"},
        {"off and on again",
         "A(B)",
         {},
         [=] {
             get("A")->SetActive(false);
             get("A")->SetActive(true);
         },
         "A.create A.enable B.create B.enable",
         "A.disable B.disable A.enable B.enable",
         "A.start B.start A.frame B.frame A.late B.late"},
        {"only the component",
         "A(B)",
         {},
         [=] { get("A")->Get<Tracer>()->SetEnabled(false); },
         "A.create A.enable B.create B.enable",
         "A.disable",
         "B.start B.frame B.late"},
        {"a hook switches off a node whose turn comes later",
         "A(B(C) D)",
         {{"A.create", [=] { get("B")->SetActive(false); }}},
         [=] { get("B")->SetActive(true); },
         "A.create A.enable D.create D.enable",
         "B.create B.enable C.create C.enable",
         "A.start B.start C.start D.start A.frame B.frame C.frame D.frame "
         "A.late B.late C.late D.late"},
        {"a node switches itself off in its creation",
         "A(B)",
         {{"A.create", [=] { get("A")->SetActive(false); }}},
         Nothing,
         "A.create",
         "",
         ""},
        {"a component disables itself in its creation",
         "A",
         {{"A.create", [=] { get("A")->Get<Tracer>()->SetEnabled(false); }}},
         [=] { get("A")->Get<Tracer>()->SetEnabled(true); },
         "A.create",
         "A.enable",
         "A.start A.frame A.late"},
        {"off and on inside the creation",
         "A",
         {{"A.create",
           [=] {
               get("A")->SetActive(false);
               get("A")->SetActive(true);
           }}},
         Nothing,
         "A.create A.enable",
         "",
         "A.start A.frame A.late"},
        {"moved below an inactive node",
         "A(-B C(D))",
         {},
         [=] { get("C")->SetParent(get("B"), true); },
         "A.create A.enable C.create C.enable D.create D.enable",
         "C.disable D.disable A.children",
         "A.start A.frame A.late"},
        {"destroyed",
         "A(B(C))",
         {},
         [=] { Destroy(get("B")); },
         "A.create A.enable B.create B.enable C.create C.enable",
         "",
         "A.start B.start C.start A.frame B.frame C.frame A.late B.late C.late "
         "B.disable C.disable B.destroy C.destroy A.children"},
        {"destroyed at once",
         "A(B(C -D))",
         {},
         [=] { DestroyNow(get("B")); },
         "A.create A.enable B.create B.enable C.create C.enable",
         "B.disable C.disable B.destroy C.destroy A.children",
         "A.start A.frame A.late"},
        {"destroyed twice, and once more",
         "A(B)",
         {},
         [=] {
             // Queued twice and then destroyed twice at once, B still gets one OnDisable and one
             // OnDestroy, and the end of the frame finds nothing more to do. The pointer is
             // fetched once, before the first call.
             Node* b = get("B");
             Destroy(b);
             Destroy(b);
             DestroyNow(b);
             DestroyNow(b);
         },
         "A.create A.enable B.create B.enable",
         "B.disable B.destroy A.children",
         "A.start A.frame A.late"},
        {"destroys itself in its own hook",
         "A(B C)",
         {{"B.frame", [=] { DestroyNow(get("B")); }}},
         Nothing,
         "A.create A.enable B.create B.enable C.create C.enable",
         "",
         "A.start B.start C.start A.frame B.frame B.disable B.destroy A.children C.frame "
         "A.late C.late"},
        {"destroys the next one in the list",
         "A(B C)",
         {{"A.frame", [=] { DestroyNow(get("B")); }}},
         Nothing,
         "A.create A.enable B.create B.enable C.create C.enable",
         "",
         "A.start B.start C.start A.frame B.disable B.destroy A.children C.frame A.late C.late"},
        {"destroys its parent while it is being created",
         "A(B C)",
         {{"B.create", [=] { DestroyNow(get("A")); }}},
         Nothing,
         "A.create A.enable B.create A.disable A.destroy B.destroy",
         "",
         ""},
        {"destroys its parent while it is being destroyed",
         "A(B C)",
         {{"B.destroy", [=] { DestroyNow(get("A")); }}},
         [=] { DestroyNow(get("B")); },
         "A.create A.enable B.create B.enable C.create C.enable",
         "B.disable B.destroy A.disable C.disable A.destroy C.destroy",
         ""},
        {"a new child",
         "A",
         {},
         [=] { Node::Create("B", get("A"))->Add<Tracer>(); },
         "A.create A.enable",
         "A.children B.create B.enable",
         "A.start B.start A.frame B.frame A.late B.late"},
        {"a detached tree hung below a node",
         "A",
         {},
         [=] {
             // No hook runs while the tree is detached. Hanging it below the active A wakes it,
             // and A hears of its new child after that. In the case before, A hears first, because
             // the node is attached before its Tracer is added.
             std::string_view tree = "B(C)";
             GrowTree(tree)->SetParent(get("A"), false);
         },
         "A.create A.enable",
         "B.create B.enable C.create C.enable A.children",
         "A.start B.start C.start A.frame B.frame C.frame A.late B.late C.late"},
        {"a component on an inactive node",
         "A(-B)",
         {},
         [=] {
             get("B")->Add<Tracer>();
             get("B")->SetActive(true);
         },
         "A.create A.enable",
         "B.create B.enable B.create B.enable",
         "A.start B.start B.start A.frame B.frame B.frame A.late B.late B.late"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Tracer::Reset();
        // Has to come before Scene::Open, which already runs the first hooks.
        Tracer::Reactions = c.reactions;
        // GrowTree eats the view it is given, so it gets a copy and the table stays whole.
        std::string_view tree = c.tree;
        Scene& scene = Scene::Open("Test", {GrowTree(tree)});
        EXPECT_EQ(Tracer::Take(), c.building);
        c.action();
        EXPECT_EQ(Tracer::Take(), c.acting);
        runtime_.Step();
        EXPECT_EQ(Tracer::Take(), c.frame);
        // Drops the reactions before closing. Otherwise a row such as the one for B.destroy could
        // act once more while the scene comes down.
        Tracer::Reset();
        Scene::Close(scene);
    }
}

// Tracer writes its note before the reaction throws, so the trace shows each hook of A that was
// reached. B's hooks and A's later ones must follow as if nothing had happened; even after a
// failed OnCreate, A is enabled and started.
TEST_F(Life, AFailureInAHookIsLoggedAndTheRestGoesOn) {
    const char* hooks[] = {"create", "enable", "start",   "frame",   "late",
                           "pause",  "quit",   "disable", "destroy", "children"};
    for (const char* hook : hooks)
        Tracer::Reactions[std::string("A.") + hook] = [] { throw std::runtime_error("broken"); };
    Log::Capture capture;
    {
        std::string_view tree = "A(B)";
        Scene::Open("Test", {GrowTree(tree)});
        runtime_.Step();
        runtime_.SetPaused(true);
        // B goes while the runtime is paused, so it has a pause in the trace but no resume.
        DestroyNow(Get("B"));
        runtime_.SetPaused(false);
        Scene::Close(*Scene::Find("Test"));
    }
    EXPECT_EQ(Tracer::Take(),
              "A.create A.enable B.create B.enable A.start B.start A.frame B.frame A.late B.late "
              "A.pause B.pause B.disable B.destroy A.children A.resume A.disable A.destroy");
    EXPECT_TRUE(capture.Has(LogLevel::Error, "Tracer on /A, OnFrame: broken"));
    // Ten hooks are set to throw, but this run never reaches OnQuit, which leaves nine errors.
    EXPECT_EQ(capture.Texts(LogLevel::Error).size(), 9u);
}

namespace {

// Searches by type from inside its own OnCreate, so a component must already be known to its node
// by then.
struct Service : Component {
    void OnCreate() override { found = Node::FindFirst<Service>(); }
    Service* found = nullptr;
};

// Its OnDestroy fails the test, because a component taken away after a failed creation must not
// get that hook.
struct Unusable : Component {
    void OnCreate() override { throw std::runtime_error("no licence"); }
    void OnDestroy() override { ADD_FAILURE() << "it was never created"; }
    ENGINE_CLASS(Unusable)
};

ENGINE_REGISTER(Unusable, "Unusable")
void Unusable::Describe(ClassBuilder<Unusable>&) {}

}  // namespace

TEST_F(Life, AComponentFindsItselfByTypeInItsCreation) {
    Service* service = Node::Create("Service")->Add<Service>();
    EXPECT_EQ(service->found, service);
}

TEST_F(Life, AddOrThrowPassesAnErrorOnAndTakesTheComponentAway) {
    Node* node = Node::Create("Node");
    // Here the error reaches the caller and the component is removed, whereas a throwing hook in
    // the test above is logged and its component stays.
    EXPECT_THROW(node->AddOrThrow(*Classes::Find("Unusable")), std::runtime_error);
    EXPECT_TRUE(node->Components().empty());
}

TEST_F(Life, ASceneMayBeClosedByTheHooksThatItsEndRuns) {
    std::string_view tree = "A";
    // The reaction dereferences what Find returns, so the scene must still be listed while its
    // nodes are being destroyed. The inner Close comes in the middle of the outer one, and each
    // hook must still run just once.
    Tracer::Reactions["A.destroy"] = [] { Scene::Close(*Scene::Find("Test")); };
    Scene::Close(Scene::Open("Test", {GrowTree(tree)}));
    EXPECT_EQ(Tracer::Take(), "A.create A.enable A.disable A.destroy");
    EXPECT_EQ(Scene::Find("Test"), nullptr);
}
