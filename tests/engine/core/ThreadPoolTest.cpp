#include "engine/core/ThreadPool.h"

#include <gtest/gtest.h>

#include <atomic>
#include <latch>
#include <thread>

#include "engine/core/Log.h"

namespace Engine {

TEST(ThreadPool, RunsActionsSideBySideAndFromEachOther) {
    constexpr int Count = 1000;
    std::atomic<int> sum = 0;
    std::latch done(2 * Count);
    std::latch together(4);  // Passed only when four threads are at work at once.
    for (int i = 0; i < Count; ++i) {
        ThreadPool::Run([&, i] {
            if (i < 4)
                together.arrive_and_wait();
            sum += i;
            ThreadPool::Run([&] { done.count_down(); });
            done.count_down();
        });
    }
    done.wait();
    EXPECT_EQ(sum, Count * (Count - 1) / 2);
}

TEST(ThreadPool, FinishesWhatRunsWhenItEndsAndStartsAgain) {
    Log::Capture capture;
    std::latch begun(1);
    bool finished = false;
    ThreadPool::Run([&] {
        begun.count_down();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        finished = true;
        throw std::runtime_error("late");
    });
    begun.wait();
    ThreadPool::Join();
    EXPECT_TRUE(finished);
    EXPECT_TRUE(capture.Has(LogLevel::Error, "ThreadPool: late"));
    std::latch again(1);
    ThreadPool::Run([&] { again.count_down(); });
    again.wait();
    ThreadPool::Join();
}

TEST(ThreadPool, IsAsGoodAsNewAfterActionsThatPostWhileItEnds) {
    std::latch begun(1);
    ThreadPool::Run([&] {
        const auto rest = [] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); };
        begun.count_down();
        rest();
        for (int i = 0; i < 100; ++i)
            ThreadPool::Run([] {});
        rest();
    });
    begun.wait();
    ThreadPool::Join();
    const auto ran = std::make_shared<std::atomic<bool>>(false);
    ThreadPool::Run([ran] { *ran = true; });
    for (int wait = 0; wait < 1000 && !*ran; ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(*ran);
    ThreadPool::Join();
}

}  // namespace Engine
