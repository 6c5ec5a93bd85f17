#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

using namespace Engine;

namespace {

Options Fixed() {
    Options options;
    options.frameTime = 0.02;
    return options;
}

struct Owner : Component {
    void OnFrame() override {
        if (onFrame)
            onFrame();
    }
    void OnLateFrame() override { late = Time::FrameCount(); }
    std::function<void()> onFrame;
    int late = 0;
};

/// Notes the frame in which each step runs.
class Routines : public testing::Test {
protected:
    void Note(const std::string& what) {
        trace_ += (trace_.empty() ? "" : " ") + what + "@" + std::to_string(Time::FrameCount());
    }
    void Step(int count) {
        for (int i = 0; i < count; ++i)
            runtime_.Step();
    }

    // The routines outlive no test: the runtime ends before `trace_`.
    std::string trace_;
    Runtime runtime_{Fixed()};
    Node* node_ = Node::Create("Node");
    Owner* owner_ = node_->Add<Owner>();
};

/// Says when a routine's locals die.
struct Guard {
    explicit Guard(bool& alive) : alive_(alive) { alive_ = true; }
    ~Guard() { alive_ = false; }
    bool& alive_;
};

}  // namespace

using Notes = std::function<void(const std::string&)>;

static Routine EachWait(Notes note, const bool* ready) {
    note("begin");
    co_await NextFrame();
    note("next");
    co_await Seconds(0.1f);
    note("seconds");
    co_await EndOfFrame();
    note("end");
    co_await EndOfFrame();
    note("end");
    co_await Until([ready] { return *ready; });
    note("until");
    co_await Until([] { return true; });
    note("at once");
    co_await Seconds(0);
    note("zero");
}

TEST_F(Routines, WaitForFramesTimeAndConditions) {
    bool ready = false;
    RoutineHandle handle =
        owner_->StartRoutine(EachWait([this](const std::string& s) { Note(s); }, &ready));
    EXPECT_EQ(trace_, "begin@0");
    Step(9);
    EXPECT_EQ(trace_, "begin@0 next@1 seconds@6 end@6 end@7");
    ready = true;
    EXPECT_TRUE(handle.IsRunning());
    Step(3);
    EXPECT_EQ(trace_, "begin@0 next@1 seconds@6 end@6 end@7 until@10 at once@10 zero@11");
    EXPECT_FALSE(handle.IsRunning());
}

static Routine CountSteps(std::string name, Notes note, int steps) {
    for (int i = 0; i < steps; ++i) {
        note(name);
        co_await NextFrame();
    }
}

static Routine StartInside(Owner* owner, Notes note) {
    co_await NextFrame();
    owner->StartRoutine(CountSteps("inner", note, 2));
}

TEST_F(Routines, TakeOneStepAFrameWhereverTheyAreStarted) {
    const Notes note = [this](const std::string& s) { Note(s); };
    owner_->StartRoutine(CountSteps("outside", note, 2));
    owner_->StartRoutine(StartInside(owner_, note));
    owner_->onFrame = [&] {
        owner_->StartRoutine(CountSteps("frame", note, 2));
        owner_->onFrame = nullptr;
    };
    Step(4);
    EXPECT_EQ(trace_, "outside@0 frame@1 outside@1 inner@1 frame@2 inner@2");
}

static Routine Inner(Notes note, bool fails) {
    note("inner");
    co_await NextFrame();
    note("inner");
    if (fails)
        throw std::runtime_error("broken");
}

static Routine Outer(Notes note) {
    co_await Inner(note, false);
    note("outer");
    try {
        co_await Inner(note, true);
    } catch (const std::runtime_error& error) {
        note(error.what());
    }
    co_await Inner(note, true);
    note("never");
}

TEST_F(Routines, WaitForEachOtherAndPassErrorsOn) {
    Log::Capture capture;
    RoutineHandle handle = owner_->StartRoutine(Outer([this](const std::string& s) { Note(s); }));
    Step(5);
    EXPECT_EQ(trace_, "inner@0 inner@1 outer@1 inner@1 inner@2 broken@2 inner@2 inner@3");
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_TRUE(capture.Contains(LogLevel::Error, "Owner on /Node, routine: broken"));
}

static Routine Guarded(bool* alive, Notes note) {
    const Guard guard(*alive);
    while (true) {
        note("step");
        co_await NextFrame();
    }
}

static Routine Nested(bool* alive, Notes note) {
    co_await Guarded(alive, note);
}

static Routine EndItself(bool* alive, std::function<void()> end, Notes note) {
    const Guard guard(*alive);
    co_await NextFrame();
    end();
    note("last step");
    co_await NextFrame();
    note("never");
}

TEST_F(Routines, EndWithTheirOwnerOrItsPlaceButNotWhenItIsDisabled) {
    struct Case {
        const char* name;
        std::function<void(Node*, Owner*)> action;
        bool ends;
    };
    const Case cases[] = {
        {"disabled", [](Node*, Owner* owner) { owner->SetEnabled(false); }, false},
        {"moved", [](Node* node, Owner*) { node->SetParent(Node::Create("Other"), false); }, false},
        {"inactive", [](Node* node, Owner*) { node->SetActive(false); }, true},
        {"inactive parent", [](Node* node, Owner*) { node->Parent()->SetActive(false); }, true},
        {"inactive while disabled",
         [](Node* node, Owner* owner) {
             owner->SetEnabled(false);
             node->SetActive(false);
         },
         true},
        {"component destroyed", [](Node*, Owner* owner) { DestroyNow(owner); }, true},
        {"node destroyed", [](Node* node, Owner*) { DestroyNow(node); }, true},
        {"stopped", [](Node*, Owner* owner) { owner->StopRoutines(); }, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        for (const bool fromInside : {false, true}) {
            Node* node = Node::Create("Child", Node::Create("Parent"));
            Owner* owner = node->Add<Owner>();
            trace_.clear();
            bool alive = false;
            const Notes note = [this](const std::string& s) { trace_ += s; };
            const auto action = [&] { c.action(node, owner); };
            RoutineHandle handle = owner->StartRoutine(fromInside ? EndItself(&alive, action, note)
                                                                  : Nested(&alive, note));
            EXPECT_TRUE(alive);
            if (!fromInside)
                action();
            Step(3);
            EXPECT_EQ(alive, !c.ends && !fromInside);
            EXPECT_EQ(handle.IsRunning(), !c.ends && !fromInside);
            EXPECT_EQ(trace_, fromInside ? c.ends ? "last step" : "last stepnever"
                              : c.ends   ? "step"
                                         : "stepstepstepstep");
            handle.Stop();
            EXPECT_FALSE(alive);
        }
    }
}

TEST_F(Routines, OnAnInactiveNodeAreRefused) {
    Log::Capture capture;
    node_->SetActive(false);
    bool alive = false;
    EXPECT_FALSE(owner_->StartRoutine(Guarded(&alive, [](const std::string&) {})).IsRunning());
    EXPECT_FALSE(alive);
    EXPECT_EQ(capture.Texts(LogLevel::Error).size(), 1u);
}

TEST_F(Routines, LaterCallsFollowTheScaledTimeAndDieWithTheirComponent) {
    Time::SetScale(0.5f);
    Owner* other = node_->Add<Owner>();
    owner_->CallLater(0.05f, [this] { Note("call"); });
    other->CallLater(0.05f, [this] { Note("never"); });
    node_->SetActive(false);  // Makes no difference to them.
    DestroyNow(other);
    runtime_.SetPaused(true);
    Step(20);
    runtime_.SetPaused(false);
    Step(10);
    EXPECT_EQ(trace_, "call@5");
}

static Routine Load(AsyncOperation<int> operation, Notes note) {
    const int result = co_await operation;
    note(std::to_string(result));
}

TEST_F(Routines, WaitForOperationsWhichReportInALaterFrame) {
    const AsyncSource<int> source(AsyncKind::Remote);
    const AsyncSource<int> failing(AsyncKind::Remote);
    const AsyncOperation<int> operation = source.Operation();
    owner_->StartRoutine(Load(operation, [this](const std::string& s) { Note(s); }));
    operation.Then([this](int result) { Note("then " + std::to_string(result)); });
    Step(1);
    source.Finish(7);
    failing.Fail("no such file");
    EXPECT_FALSE(operation.IsDone());
    Step(1);
    EXPECT_EQ(trace_, "then 7@2 7@2");
    EXPECT_EQ(operation.Result(), 7);
    EXPECT_EQ(operation.Error(), "");
    EXPECT_EQ(failing.Operation().Error(), "no such file");
    EXPECT_EQ(failing.Operation().Result(), 0);
}

static Routine WaitAndEndTheNode(Node* node, int* questions, bool* alive) {
    const Guard guard(*alive);
    co_await Until([node, questions] {
        if (++*questions == 2)
            DestroyNow(node);
        return *questions > 2;
    });
}

TEST_F(Routines, MayBeEndedByTheConditionThatTheyWaitFor) {
    int questions = 0;
    bool alive = false;
    owner_->StartRoutine(WaitAndEndTheNode(node_, &questions, &alive));
    EXPECT_TRUE(alive);
    Step(3);
    EXPECT_FALSE(alive);
    EXPECT_EQ(questions, 2);
}
