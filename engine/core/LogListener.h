#pragma once

#include <vector>

#include "engine/core/Log.h"

namespace Engine::Log {

/// Reads along. Unlike a `Capture` it claims nothing: the lines still reach the terminal and the
/// log file, and an error line still makes a test fail.
class Listener {
public:
    Listener();
    ~Listener();
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

    /// The lines since the last call.
    std::vector<Line> Take();

private:
    std::vector<Line> lines_;
};

}  // namespace Engine::Log
