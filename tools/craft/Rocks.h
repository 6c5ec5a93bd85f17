#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Corvane::Craft {

/// Comets, asteroids and dwarf planets of content/models/rocks/: shapes and maps from one
/// description each. Answers the bytes written.
size_t BuildRock(const std::filesystem::path& description);

}  // namespace Corvane::Craft
