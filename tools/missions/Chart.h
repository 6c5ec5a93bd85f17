#pragma once

#include <filesystem>
#include <string>

namespace Corvane::Missions {

/// Draws a flight from above: around the Sun with the planets' orbits and, beside it, around the
/// body where the craft stays. Answers the exit code.
int Chart(const std::string& name, const std::filesystem::path& file);

}  // namespace Corvane::Missions
