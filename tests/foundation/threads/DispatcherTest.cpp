/*
 * Checks how work moves between threads and frames. The dispatcher takes actions and routines from
 * other threads and runs them on the main thread when the runtime steps. AsyncWorkQueue starts one
 * work at a time and waits for its done callback; BackgroundWorkQueue runs its works in order on
 * another thread. Nothing of this advances by itself in a test: someone has to call Step, directly
 * or through StepUntil, after the fixture has made the dispatcher.
 */
#include "foundation/threads/Dispatcher.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/runtime/Runtime.h"
#include "foundation/threads/AsyncWorkQueue.h"
#include "foundation/threads/BackgroundWorkQueue.h"

using namespace Corvane;
using Engine::Runtime;

namespace {

/// A running layer with a dispatcher.
struct DispatcherTest : testing::Test {
    Runtime runtime;

    // The dispatcher has to be made on the main thread before another thread posts to it.
    DispatcherTest() { Dispatcher::Instance()->Ensure(); }

    template <class Condition>
    bool StepUntil(Condition condition) {
        // The condition is tested before each step, so one that already holds costs no frame. The
        // sleep gives other threads time, and the limit ends a test that would hang.
        for (int i = 0; i < 5000; ++i) {
            if (condition())
                return true;
            runtime.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
};

struct AsyncWorkQueueTest : DispatcherTest {
    AsyncWorkQueue queue;
    std::string trace;
    // Holds the callbacks in the order in which works started, not in which they were enqueued. A
    // cancelled or cleared work has no place here.
    std::vector<AsyncWork::Done> pending;

    /// A work that writes its letter and waits for somebody to call its done callback.
    std::shared_ptr<AsyncWork> Enqueue(char letter) {
        return queue.EnqueueWork([this, letter](AsyncWork::Done done) {
            trace += letter;
            pending.push_back(std::move(done));
        });
    }
};

struct BackgroundWorkQueueTest : DispatcherTest {
    BackgroundWorkQueue queue;
};

// Never ends by itself. It keeps a reference to the counter, which must outlive every step that
// resumes the routine.
Engine::Routine CountFrames(int& frames) {
    while (true) {
        ++frames;
        co_await Engine::NextFrame();
    }
}

}  // namespace

TEST_F(DispatcherTest, RunsWhatIsPostedInTheNextFrame) {
    std::string trace;
    Dispatcher::Add([&] {
        trace += "a";
        // Posted while the frame's actions are running, so it waits for the following frame. This
        // keeps an action that posts itself again from blocking a frame.
        Dispatcher::Add([&] { trace += "c"; });
    });
    Dispatcher::Add([&] { trace += "b"; });
    EXPECT_EQ(trace, "");
    runtime.Step();
    EXPECT_EQ(trace, "ab");
    runtime.Step();
    EXPECT_EQ(trace, "abc");
}

TEST_F(DispatcherTest, GoesOnAfterAnActionThatFails) {
    const Engine::Log::Capture log;
    bool ran = false;
    // An exception is logged and must not take the actions after it down.
    Dispatcher::Add([] { throw std::runtime_error("broken"); });
    Dispatcher::Add([&] { ran = true; });
    runtime.Step();
    EXPECT_TRUE(ran);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "broken"));
}

TEST_F(DispatcherTest, TakesPostsFromManyThreadsInTheirOrder) {
    constexpr int Threads = 8, Posts = 500;
    std::array<std::vector<int>, Threads> received;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < Threads; ++thread)
        threads.emplace_back([&, thread] {
            // Each action posts a second one from the main thread, so posts from many threads and
            // from running actions mix. Only the order within one thread is promised. The lists
            // need no lock, since they are filled on the main thread alone.
            for (int i = 0; i < Posts; ++i)
                Dispatcher::Add([&, thread, i] {
                    Dispatcher::Add([&, thread, i] { received[size_t(thread)].push_back(i); });
                });
        });
    EXPECT_TRUE(StepUntil([&] {
        return std::all_of(received.begin(), received.end(),
                           [](const auto& posts) { return posts.size() == Posts; });
    }));
    for (std::thread& thread : threads)
        thread.join();
    for (const std::vector<int>& posts : received)
        EXPECT_TRUE(std::is_sorted(posts.begin(), posts.end()));
}

TEST_F(DispatcherTest, StartsRoutines) {
    int frames = 0;
    // Calling the coroutine on the other thread runs none of its body, so the counter is still 0
    // after the join.
    std::thread([&] { Dispatcher::Add(CountFrames(frames)); }).join();
    EXPECT_EQ(frames, 0);
    runtime.Step();
    // How far the routine gets in the first step is left open; after that each step must add
    // exactly one.
    const int first = frames;
    runtime.Step();
    runtime.Step();
    EXPECT_EQ(frames, first + 2);
}

TEST(Dispatcher, TellsWhoPostsTooEarlyAndDropsWhatComesTooLate) {
    const Engine::Log::Capture log;
    std::optional<Runtime> runtime(std::in_place);
    // Nobody has called Ensure yet, so the post is reported in the log and does not throw.
    Dispatcher::Add([] {});
    EXPECT_TRUE(log.Has(Engine::LogLevel::Error,
                        "Instance of Dispatcher hasn't been created. Call "
                        "Dispatcher.Instance.Ensure() in main thread to use Add method"));

    Engine::Node* node = Dispatcher::Instance()->GetNode();
    Engine::DestroyNow(node);
    // Counted after the dispatcher is destroyed, to show that the late post is dropped silently
    // and its action never runs.
    const size_t lines = log.Lines().size();
    Dispatcher::Add([] { FAIL(); });
    runtime->Step();
    EXPECT_EQ(log.Lines().size(), lines);
}

TEST_F(AsyncWorkQueueTest, StartsTheNextWorkAFrameAfterTheLastIsDone) {
    Enqueue('a');
    Enqueue('b');
    EXPECT_EQ(trace, "a");
    // The callback may come from another thread. It only marks the work as done; the next one
    // starts in the following step.
    std::thread(pending[0]).join();
    EXPECT_EQ(trace, "a");
    runtime.Step();
    EXPECT_EQ(trace, "ab");
    // Late and double calls count for nothing.
    pending[0]();
    // The first work has long ended. If its callback still counted, it would end "b", and "c"
    // would start too early.
    pending[0]();
    Enqueue('c');
    runtime.Step();
    EXPECT_EQ(trace, "ab");
    pending[1]();
    // Two calls in the same frame must move the queue on by one work. Otherwise "c" would pass for
    // done, and IsProcessing would be false below.
    pending[1]();
    runtime.Step();
    EXPECT_EQ(trace, "abc");
    EXPECT_TRUE(queue.IsProcessing());
    pending[2]();
    runtime.Step();
    EXPECT_FALSE(queue.IsProcessing());
}

TEST_F(AsyncWorkQueueTest, SkipsCancelledClearedAndBrokenWorks) {
    const Engine::Log::Capture log;
    Enqueue('a');
    // This work never calls done. Throwing ends it, and the queue goes on in the same step past
    // the cancelled "b" to "c".
    queue.EnqueueWork([](AsyncWork::Done) { throw std::runtime_error("broken"); });
    Enqueue('b')->Cancel();
    Enqueue('c');
    Enqueue('d');
    pending[0]();
    runtime.Step();
    EXPECT_EQ(trace, "ac");
    EXPECT_TRUE(log.Has(Engine::LogLevel::Info,
                        "AsyncWorkQueue.ProcessNextWork: action crash: broken\n"
                        "std::runtime_error"));
    queue.Clear();
    EXPECT_EQ(queue.EnqueueWork(nullptr), nullptr);
    // The second work that started was "c". Its callback finds the queue cleared, so "d" never
    // runs.
    pending[1]();
    runtime.Step();
    EXPECT_EQ(trace, "ac");
}

TEST_F(AsyncWorkQueueTest, StartsAtOnceWhatAWorkEnqueues) {
    queue.EnqueueWork([&](AsyncWork::Done done) {
        // The inner work starts before the outer one has called done, hence "ba". The outer done
        // does not release the queue after that: "c" waits for the callback of "b".
        Enqueue('b');
        trace += 'a';
        done();
    });
    EXPECT_EQ(trace, "ba");
    Enqueue('c');
    runtime.Step();
    EXPECT_EQ(trace, "ba");
    pending[0]();
    runtime.Step();
    EXPECT_EQ(trace, "bac");
}

TEST_F(BackgroundWorkQueueTest, RunsBatchesOnAnotherThreadInOrder) {
    // Filled without a lock, which works only because works never overlap and the list is read
    // after IsProcessing has turned false.
    std::vector<int> order;
    std::atomic<bool> otherThread = true;
    const auto main = std::this_thread::get_id();
    for (int i = 0; i < 300; ++i)
        queue.EnqueueWork([&, i] {
            order.push_back(i);
            if (std::this_thread::get_id() == main)
                otherThread = false;
        });
    EXPECT_TRUE(StepUntil([&] { return !queue.IsProcessing(); }));
    EXPECT_EQ(order.size(), 300u);
    EXPECT_TRUE(std::is_sorted(order.begin(), order.end()));
    EXPECT_TRUE(otherThread);
}

TEST_F(BackgroundWorkQueueTest, DropsWhatIsClearedWhileAWorkRuns) {
    std::atomic<bool> gathered = false, started = false, release = false;
    std::atomic<int> ran = 0;
    // While this one runs, the next two gather to one batch.
    queue.EnqueueWork([&] { gathered.wait(false); });
    queue.EnqueueWork([&] {
        started = true;
        while (!release)
            std::this_thread::yield();
        ++ran;
    });
    // Belongs to the batch that is already running when Clear is called, so clearing has to reach
    // into that batch and not just the waiting list.
    const auto never = queue.EnqueueWork([&] { ran += 100; });
    gathered = true;
    gathered.notify_all();
    ASSERT_TRUE(StepUntil([&] { return started.load(); }));
    queue.Clear();
    queue.EnqueueWork([&] { ran += 10; });
    queue.EnqueueWork([&] { ran += 100; })->Cancel();
    release = true;
    EXPECT_TRUE(StepUntil([&] { return !queue.IsProcessing(); }));
    // 1 from the work that was running and 10 from the one enqueued after Clear. A cleared or
    // cancelled work would have added 100.
    EXPECT_EQ(ran, 11);
}

TEST_F(BackgroundWorkQueueTest, GoesOnAfterAWorkThatFailsAndWithoutItsQueue) {
    const Engine::Log::Capture log;
    // Declared outside the block, because the work that sets it can outlive its queue.
    std::atomic<bool> ran = false;
    {
        // Destroyed while its works may still be waiting. They must run all the same, the second
        // one even after the first has thrown.
        BackgroundWorkQueue shortLived;
        shortLived.EnqueueWork([] { throw std::runtime_error("broken"); });
        shortLived.EnqueueWork([&] { ran = true; });
    }
    EXPECT_TRUE(StepUntil([&] { return ran.load(); }));
    EXPECT_TRUE(log.Has(Engine::LogLevel::Error,
                        "BackgroundWorkQueue: Exception in work: broken IN std::runtime_error"));
}
