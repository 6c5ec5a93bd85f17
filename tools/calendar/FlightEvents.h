#pragma once

#include <filesystem>

#include "tools/calendar/Event.h"

namespace Corvane::Calendar {

/// What spacecraft and comets do, at the dates of the paths that the program draws. It fills the
/// scene's catalogue from the folder `content`, so only one such call can run.
Events FlightEvents(const std::filesystem::path& content);

}  // namespace Corvane::Calendar
