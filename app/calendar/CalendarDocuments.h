#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/JsonForward.h"

/// The form that all files of the calendar have, also those of a server:
///
///     {"rows":[{"doc":{"_id":"…","data":{…}}}, …]}
namespace Corvane::Kelvara2::CalendarDocuments {

/// Calls `read` with each document, in order. Rows that hold none are left out, and so are those
/// that `read` throws for; a log line names file and row. Throws a FormatError when the text isn't
/// JSON or has no rows, such as a login page. Any thread.
void Read(const std::string& text, std::string_view fileName,
          const std::function<void(const Json& document)>& read);

}  // namespace Corvane::Kelvara2::CalendarDocuments
