#pragma once

#include <filesystem>
#include <string>

namespace Corvane::Calendar {

/// Computes all events and writes the three files below `content`.
int Build(const std::filesystem::path& content);

/// Tells whether the files are what `Build` would write. 1 when they aren't.
int Check(const std::filesystem::path& content);

}  // namespace Corvane::Calendar
