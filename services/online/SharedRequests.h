#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Log.h"

namespace Corvane::Service::Gallery {

/// Callers who want the same thing share one request for it. Main thread.
template <class T>
class SharedRequests {
public:
    using Callback = std::function<void(const T&)>;

    /// True when nobody asks for it yet: this caller has to, and then answers or gives up.
    bool Join(const std::string& id, Callback callback) {
        Request& request = requests_[id];
        if (callback)
            request.waiting.push_back(std::move(callback));
        return !std::exchange(request.isRunning, true);
    }
    /// For everybody who waits.
    void Answer(const std::string& id, const T& answer) {
        const std::vector<Callback> waiting = std::move(requests_[id].waiting);
        requests_.erase(id);
        for (const Callback& callback : waiting) {
            try {
                callback(answer);
            } catch (...) {
                Engine::Log::CurrentException("Gallery");
            }
        }
    }
    /// They go on waiting, until the next caller brings an answer.
    void GiveUp(const std::string& id) { requests_[id].isRunning = false; }

private:
    struct Request {
        std::vector<Callback> waiting;
        bool isRunning = false;
    };
    std::map<std::string, Request> requests_;
};

}  // namespace Corvane::Service::Gallery
