/*
 * Gathers what asynchronous operations report from other threads and performs it on the thread
 * that calls Run. An operation takes a ticket from Begin, may go through Stage on its way and
 * finishes with End. Run performs waiting stages before reports, each batch in ticket order. One
 * mutex guards both lists and the count of local work, by which a waiting Run knows when to go on.
 */
#include "engine/runtime/AsyncOperation.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>

#include "engine/runtime/Application.h"

namespace Engine::Completions {

namespace {

struct Report {
    AsyncKind kind;
    std::uint64_t ticket;
    std::function<void()> action;
};

class Queue {
public:
    std::uint64_t Begin(AsyncKind kind) {
        const std::scoped_lock lock(mutex_);
        // Adds 1 for local work and 0 for any other kind, which Run therefore never waits for.
        working_ += kind == AsyncKind::Local;
        return ++lastTicket_;
    }

    void Add(std::vector<Report> Queue::*list, Report report) {
        {
            const std::scoped_lock lock(mutex_);
            // Under the same lock as the list, so whoever sees the count reach 0 also finds the
            // report there.
            working_ -= report.kind == AsyncKind::Local;
            (this->*list).push_back(std::move(report));
        }
        changed_.notify_all();
    }

    void Stage(AsyncKind kind, std::uint64_t ticket, std::function<void()> action) {
        // While the stage runs, the work is under way again.
        Add(&Queue::stages_, {kind, ticket, [this, kind, action = std::move(action)] {
                                  // Must come before the action, which may itself call End. The
                                  // count of one local operation goes 1 at Begin, 0 at Stage, 1
                                  // here and 0 at End.
                                  Resume(kind);
                                  action();
                              }});
    }

    void End(AsyncKind kind, std::uint64_t ticket, std::function<void()> report) {
        Add(&Queue::reports_, {kind, ticket, std::move(report)});
    }

    void Run(bool waitForLocal) {
        bool more = true;
        while (more) {
            Perform(Take(&Queue::stages_, waitForLocal));
            const std::scoped_lock lock(mutex_);
            // A stage may have begun more local work or left another stage, so a waiting Run goes
            // round until neither is left. Otherwise one round is enough, and later stages keep
            // for the next call.
            more = waitForLocal && (working_ > 0 || !stages_.empty());
        }
        Perform(Take(&Queue::reports_, false));
    }

    void Clear() {
        // What is dropped may own the last end of other operations, which then report here.
        while (DropStages() || !Take(&Queue::reports_, false).empty()) {
        }
    }

private:
    bool DropStages() {
        // Lives until the return, so the counts are raised before its closures are destroyed and
        // perhaps report their ends.
        const std::vector<Report> stages = Take(&Queue::stages_, false);
        // The work that waited for them is given up, which counts as its end.
        for (const Report& stage : stages)
            Resume(stage.kind);
        return !stages.empty();
    }

    void Resume(AsyncKind kind) {
        const std::scoped_lock lock(mutex_);
        working_ += kind == AsyncKind::Local;
    }

    /// In the order in which the operations began, whichever thread was faster.
    std::vector<Report> Take(std::vector<Report> Queue::*list, bool waitForLocal) {
        std::vector<Report> taken;
        std::unique_lock lock(mutex_);
        if (waitForLocal)
            changed_.wait(lock, [this] { return working_ == 0; });
        taken.swap(this->*list);
        // Callers perform or destroy what was taken without the lock, since either may call back
        // into the queue.
        lock.unlock();
        // Stable, so that entries with one ticket keep the order of their coming.
        std::stable_sort(taken.begin(), taken.end(),
                         [](const Report& a, const Report& b) { return a.ticket < b.ticket; });
        return taken;
    }

    static void Perform(const std::vector<Report>& reports) {
        for (const Report& report : reports) {
            // Caught one by one: an action that throws is logged, and those after it still run.
            try {
                report.action();
            } catch (...) {
                Log::CurrentException("AsyncOperation");
            }
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<Report> stages_;
    std::vector<Report> reports_;
    std::uint64_t lastTicket_ = 0;
    int working_ = 0;  // Local operations that other threads work on.
};

Queue& Shared() {
    static Queue& queue = *new Queue;  // Operations may end while the process does.
    static const bool reset = (Application::OnReset([] { queue.Clear(); }), true);
    (void)reset;
    return queue;
}

}  // namespace

std::uint64_t Begin(AsyncKind kind) {
    return Shared().Begin(kind);
}

void Stage(AsyncKind kind, std::uint64_t ticket, std::function<void()> action) {
    Shared().Stage(kind, ticket, std::move(action));
}

void End(AsyncKind kind, std::uint64_t ticket, std::function<void()> report) {
    Shared().End(kind, ticket, std::move(report));
}

void Run(bool waitForLocal) {
    Shared().Run(waitForLocal);
}

}  // namespace Engine::Completions
