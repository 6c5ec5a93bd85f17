#include "engine/core/MainThread.h"

#include <atomic>
#include <thread>

namespace Engine::MainThread {

namespace {

std::atomic<std::thread::id>& Id() {
    static std::atomic<std::thread::id> id{std::this_thread::get_id()};
    return id;
}

// Read before main() begins, so that a worker can't be the first to ask.
const bool initialised = (Id(), true);

}  // namespace

void Claim() {
    Id() = std::this_thread::get_id();
}

bool IsCurrent() {
    return Id().load(std::memory_order_relaxed) == std::this_thread::get_id();
}

}  // namespace Engine::MainThread
