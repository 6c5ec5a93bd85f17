#pragma once

#include <filesystem>

namespace Corvane::Missions {

/// Makes catalogue and trajectory tables below `content`. Answers the exit code.
int Build(const std::filesystem::path& content);
/// Makes them elsewhere and compares.
int Check(const std::filesystem::path& content);

}  // namespace Corvane::Missions
