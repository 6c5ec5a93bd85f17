/*
 * Writes each line to the log at once, then queues it through the Dispatcher until the crash
 * report service can take it. The first line in an empty round asks to be told when the services
 * are there; later ones only join the queue. Deliver empties the queue and opens the next round.
 */
#include "services/engagement/CrashReportHelper.h"

#include <deque>
#include <mutex>
#include <utility>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/threads/Dispatcher.h"
#include "services/engagement/CloudServicesInitializer.h"

namespace Corvane::CrashReportHelper {

namespace {

constexpr size_t MostWaiting = 200;  // A device without the service never takes them.

struct Line {
    std::string text;
    bool isException;
};

struct Queue {
    std::deque<Line> lines;
    bool isWaiting = false;  // for the service
};

std::mutex& Mutex() {
    // Made with new and not deleted, so it stays usable for threads that still run while the
    // program shuts down.
    static std::mutex& mutex = *new std::mutex;
    return mutex;
}

Queue& Waiting() {
    static auto& queue = Engine::Application::PerRun<Queue>();
    return queue;
}

/// On the thread that finds the services.
void Deliver() {
    std::deque<Line> lines;
    {
        const std::scoped_lock lock(Mutex());
        lines.swap(Waiting().lines);
        Waiting().isWaiting = false;
    }
    auto& reports = Engine::Bridge::Current().CrashReports();
    // Two passes: plain lines first, so they are with the service before the exceptions they help
    // to explain. Log A, exception B, log C arrive as A, C, B.
    for (const bool isException : {false, true})
        for (const Line& line : lines)
            if (line.isException == isException)
                isException ? reports.Exception(line.text) : reports.Log(line.text);
}

void Add(Line line) {
    {
        const std::scoped_lock lock(Mutex());
        Queue& queue = Waiting();
        queue.lines.push_back(std::move(line));
        // The 201st line pushes out the oldest, so the latest 200 are kept.
        if (queue.lines.size() > MostWaiting)
            queue.lines.pop_front();
        if (std::exchange(queue.isWaiting, true))
            return;
    }
    // The lock must be released by now: when the services are already there, Deliver runs inside
    // this call and takes the same mutex.
    if (auto* services = Initializer::CloudServicesInitializer::Instance())
        services->WhenDependenciesResolved(Deliver);
}

void Post(Line line) {
    Dispatcher::Add([line = std::move(line)] { Add(line); });
}

}  // namespace

void Log(const std::string& message) {
    Engine::Log::Info(message);
    Post({message, false});
}

void LogException(const std::string& message) {
    Engine::Log::Info(message);
    Post({message, true});
}

}  // namespace Corvane::CrashReportHelper
