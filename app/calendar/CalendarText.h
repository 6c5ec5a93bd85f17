#pragma once

#include <string>

namespace Corvane::Kelvara2 {

/// Texts of the calendar's files. Packaged ones are references into string tables, such as
/// "%%NewMoon_NAME*events%%"; those of a server stand as they are shown.
namespace CalendarText {

bool IsReference(const std::string& text);
/// In the person's language.
std::string Read(const std::string& text);

}  // namespace CalendarText

}  // namespace Corvane::Kelvara2
