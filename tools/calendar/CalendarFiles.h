#pragma once

#include <string>

#include "tools/calendar/Event.h"

/// The calendar as the program reads it: three files, one row a line. Names and texts in them are
/// references into the string table "events".
namespace Corvane::Calendar {

/// In order of time, each id once.
std::string EventsFile(Events events);
std::string EventTypesFile();
std::string CategoriesFile();

}  // namespace Corvane::Calendar
