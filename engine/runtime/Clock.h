#pragma once

#include "engine/culture/DateTime.h"

/// The date and time of day. Runs and scripts may start it at another date, and with a fixed frame
/// time it moves with the frames. Any thread.
namespace Engine::Clock {

DateTime UtcNow();
DateTime LocalNow();

}  // namespace Engine::Clock
