#pragma once

#include <filesystem>
#include <string>

namespace Corvane::Calendar {

/// Computes all events and writes the three files below `content`.
int Build(const std::filesystem::path& content);

/// Tells whether the files are what `Build` would write. 1 when they aren't.
int Check(const std::filesystem::path& content);

/// Prints the packaged events between two dates, of one kind or, without a name, of all.
int List(const std::filesystem::path& content, const std::string& from, const std::string& to,
         const std::string& kind);

}  // namespace Corvane::Calendar
