#include "tests/support/StepUntil.h"

#include <chrono>
#include <thread>

#include "engine/runtime/Runtime.h"

bool StepUntil(const std::function<bool()>& condition) {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point end = Clock::now() + std::chrono::minutes(1);
    while (!condition()) {
        if (Clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (Engine::Runtime* runtime = Engine::Runtime::Current())
            runtime->Step();
    }
    return true;
}
