#pragma once

#include <filesystem>

#include "tools/calendar/Event.h"

namespace Corvane::Calendar {

/// Discoveries, birthdays, days of astronomy and anniversaries: calendar-events.tsv, each with the
/// years in which it comes. Throws with file and line when a row can't be right.
Events TypedEvents(const std::filesystem::path& content);

}  // namespace Corvane::Calendar
