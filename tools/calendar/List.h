#pragma once

#include <string>
#include <vector>

#include "engine/runtime/Options.h"

/// What people find in the packaged calendar, printed. All of it comes through the program's own
/// calendar: what that drops is missing here, too.
namespace Corvane::Calendar {

/// The events between two dates, of one kind or, without a name, of all: start, end, kind, id,
/// objects, name and text with tabs between them. Times are UTC.
void List(const std::string& from, const std::string& to, const std::string& kind);

/// What will be announced in the next 30 days, in local time. The options are the program's own.
void Notices(Engine::Options options);

}  // namespace Corvane::Calendar
