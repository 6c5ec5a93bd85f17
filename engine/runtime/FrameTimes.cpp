#include "engine/runtime/FrameTimes.h"

#include <utility>

namespace Engine::FrameTimes {

namespace {

using Clock = std::chrono::steady_clock;

Part current = Steps;
Clock::time_point since = Clock::now();
Seconds seconds{};

void Count() {
    const Clock::time_point now = Clock::now();
    seconds[current] += std::chrono::duration<double>(now - std::exchange(since, now)).count();
}

}  // namespace

Scope::Scope(Part part) {
    Count();
    outer_ = std::exchange(current, part);
}

Scope::~Scope() {
    Count();
    current = outer_;
}

Seconds Take() {
    Count();
    return std::exchange(seconds, {});
}

}  // namespace Engine::FrameTimes
