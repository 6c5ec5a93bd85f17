#pragma once

#include <string>

namespace Corvane::Astronomy {

// The dates that the program shows: years -998 to 6000
constexpr double FirstDate = 1356538.5, LastDate = 3912514.5;

/// What people write on a command line: a Julian date (2451545.0) or a date in UTC
/// (2024-04-08T18:20); year 0 is 1 BC, before 15 October 1582 the calendar is the Julian one.
/// Throws a FormatError that says what is wrong.
double ParseDate(const std::string& text);
/// The same for people to read, to the minute: "2024-04-08T18:20".
std::string DateText(double jd);

}  // namespace Corvane::Astronomy
