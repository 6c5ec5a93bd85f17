#pragma once

#include <filesystem>
#include <string>

namespace Corvane::Missions {

/// Makes catalogue and trajectory tables below `content`, or only the tables of one craft. Answers
/// the exit code.
int Build(const std::filesystem::path& content, const std::string& only = "");
/// Makes them elsewhere and compares.
int Check(const std::filesystem::path& content);

}  // namespace Corvane::Missions
