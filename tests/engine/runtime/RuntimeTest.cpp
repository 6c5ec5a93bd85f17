#include "engine/runtime/Runtime.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

using namespace Engine;

namespace {

std::string trace;

void Note(const std::string& line) {
    trace += line + " ";
}

Routine Tick() {
    while (true) {
        Note("tick");
        co_await NextFrame();
    }
}

struct Inhabitant : Component {
    void OnCreate() override {
        StartRoutine(Tick());
        CallLater(100, [] { Note("never"); });
        pause_ = Application::Paused().Add([](bool) { Note("event"); });
    }
    void OnFrame() override { Note("frame" + std::to_string(Time::FrameCount())); }
    void OnQuit() override {
        Note("quit");
        Node::Create("Made at quit")->Add<Inhabitant>();
    }
    void OnDestroy() override {
        Note("destroy");
        Node::Create("Made too late")->Add<Inhabitant>();
        GetNode()->Add<Inhabitant>();
    }
    Subscription pause_;
};

Options Fixed() {
    Options options;
    options.frameTime = 0.25;
    options.now = DateTime(2026, 3, 1, 12, 0, 0, 0, DateTimeKind::Utc);
    return options;
}

}  // namespace

TEST(Runtime, StartsAndEndsManyTimesAndLeavesNothingBehind) {
    const auto live = [] {
        trace.clear();
        {
            Runtime runtime(Fixed());
            Node* root = Node::CreateDetached("Root");
            root->Add<Inhabitant>();
            Scene::Open("Test", {root});
            Node::Create("Kept")->KeepAcrossLoads();
            runtime.Step();
            runtime.SetPaused(true);
            runtime.Step();
            runtime.SetPaused(false);
            runtime.Step();
            Destroy(Node::Create("Destroyed late"));
        }
        return trace;
    };
    const int alive = Object::AliveCount();
    for (int i = 0; i < 50; ++i)
        ASSERT_EQ(live(), "tick frame1 tick event event frame2 tick quit tick destroy destroy ");
    EXPECT_EQ(Object::AliveCount(), alive);
    EXPECT_FALSE(Application::Paused().HasHandlers());
}

TEST(Runtime, BeginsWithFreshStaticState) {
    auto& state = Application::PerRun<std::vector<int>>(2, 7);
    for (int i = 0; i < 2; ++i) {
        const Runtime runtime(Fixed());
        EXPECT_EQ(state, std::vector<int>({7, 7}));
        state.push_back(i);
    }
}

TEST(Runtime, MovesAllClocksByTheFixedFrameTime) {
    Runtime runtime(Fixed());
    runtime.Step();
    Time::SetScale(2);
    runtime.Step();
    runtime.SetPaused(true);
    runtime.Step();
    runtime.SetPaused(false);
    Scene::Open("Test");
    runtime.Step();
    EXPECT_EQ(Time::FrameCount(), 3);
    EXPECT_EQ(Time::Delta(), 0.5f);
    EXPECT_EQ(Time::UnscaledDelta(), 0.25f);
    EXPECT_EQ(Time::Now(), 1.25);
    EXPECT_EQ(Time::SinceSceneLoad(), 0.5);
    EXPECT_EQ(Time::RealSinceStart(), 0.75);
    EXPECT_EQ(Clock::UtcNow().Iso8601(), "2026-03-01T12:00:00Z");
    EXPECT_EQ(Clock::UtcNow().Millisecond(), 750);
}

TEST(Runtime, WithAFixedFrameTimeLocalWorkIsDoneByTheNextFrameAndReportsInOrder) {
    Runtime runtime(Fixed());
    trace.clear();
    std::vector<AsyncOperation<int>> operations;
    for (int i = 0; i < 4; ++i) {
        const AsyncSource<int> source;
        operations.push_back(source.Operation());
        operations.back().Then([](int result) { Note(std::to_string(result)); });
        ThreadPool::Run([source, i] {
            std::this_thread::sleep_for(std::chrono::milliseconds(8 - 2 * i));
            if (i != 2)
                return source.Finish(i);
            source.OnMainThread([source] {
                ThreadPool::Run([source] { source.OnMainThread([source] { source.Finish(2); }); });
            });
        });
    }
    runtime.Step();
    EXPECT_EQ(trace, "0 1 2 3 ");
}

// The next run would wait for it in its first frame.
TEST(Runtime, ForgetsWorkThatItsEndInterrupted) {
    const auto run = [](int frames) {
        Runtime runtime(Fixed());
        for (int i = 0; i < frames; ++i)
            runtime.Step();
        const AsyncSource<int> source;
        source.OnMainThread([source] { source.Finish(1); });
    };
    run(0);
    run(1);
}
