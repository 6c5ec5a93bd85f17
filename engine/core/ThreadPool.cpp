/*
 * Runs queued actions on threads that are started as demand grows and then kept waiting for more.
 * One mutex guards the queue, the thread list, the idle count and the ending flag. Run queues an
 * action and either starts a thread or wakes one; each thread loops in Work, taking actions from
 * the front. Join raises the flag, waits for the threads, then lowers it, so the same pool can
 * fill again.
 */
#include "engine/core/ThreadPool.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/Log.h"

namespace Engine::ThreadPool {

namespace {

class Pool {
public:
    ~Pool() { Join(); }

    void Run(std::function<void()> action) {
        const std::scoped_lock lock(mutex_);
        if (ending_)
            return;
        actions_.push_back(std::move(action));
        // A woken thread counts as idle until it holds the lock, so the queue's length is
        // compared: with two idle and three actions queued, a third thread starts.
        if (static_cast<size_t>(idle_) < actions_.size() && threads_.size() < MostThreads())
            threads_.emplace_back([this] { Work(); });
        else
            wake_.notify_one();
    }

    void Join() {
        std::vector<std::thread> threads;
        std::deque<std::function<void()>>
            dropped;  // Freed without the lock: they may own anything.
        {
            const std::scoped_lock lock(mutex_);
            ending_ = true;
            threads.swap(threads_);
            dropped.swap(actions_);
        }
        wake_.notify_all();
        // Joined without the lock, since a worker needs it to see the flag and return.
        for (std::thread& thread : threads)
            thread.join();
        dropped.clear();
        const std::scoped_lock lock(mutex_);
        ending_ = false;
    }

private:
    /// A few more than cores may be needed: some actions wait for a disk or a server.
    static size_t MostThreads() { return std::max(8u, std::thread::hardware_concurrency()); }

    void Work() {
        std::unique_lock lock(mutex_);
        while (true) {
            ++idle_;
            wake_.wait(lock, [this] { return ending_ || !actions_.empty(); });
            --idle_;
            if (ending_)
                return;
            std::function<void()> action = std::move(actions_.front());
            actions_.pop_front();
            lock.unlock();
            Perform(action);
            // Frees what the action captured while unlocked, so a destructor may call Run.
            action = nullptr;
            lock.lock();
        }
    }

    static void Perform(const std::function<void()>& action) {
        try {
            action();
        } catch (...) {
            Log::CurrentException("ThreadPool");
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> actions_;
    std::vector<std::thread> threads_;
    int idle_ = 0;
    bool ending_ = false;
};

Pool& Shared() {
    static Pool pool;
    return pool;
}

}  // namespace

void Run(std::function<void()> action) {
    Shared().Run(std::move(action));
}

void Join() {
    Shared().Join();
}

}  // namespace Engine::ThreadPool
