#pragma once

#include <array>
#include <chrono>

/// Where the time of frames goes on the processor. Main thread.
namespace Engine::FrameTimes {

enum Part {
    Steps,     // Frame hooks, starts, finished loads
    Routines,  //
    Culling,   // Cameras look for what they see, with their hooks
    Drawing,   //
    Showing,   // The picture goes to the window
    Waiting,   // For the target frame rate
    PartCount
};
using Seconds = std::array<double, PartCount>;

/// While it lives, time counts for its part and no longer for the one around it.
class Scope {
public:
    explicit Scope(Part part);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

private:
    Part outer_;
};

/// What has come together since the last call.
Seconds Take();

}  // namespace Engine::FrameTimes
