#pragma once

#include <filesystem>

#include "tools/calendar/Event.h"

namespace Corvane::Calendar {

/// Discoveries, birthdays, days of astronomy and anniversaries: calendar-events.tsv, each with the
/// years in which it comes; and published moments of flights. Throws with file and line when a row
/// can't be right.
Events TypedEvents(const std::filesystem::path& content);

/// Adds them to what was computed. Of the same kind and objects about the same day only the typed
/// event remains; one without a name just puts the date right.
void AddTyped(Events typed, Events& computed);

}  // namespace Corvane::Calendar
