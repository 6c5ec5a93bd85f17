#pragma once

#include <filesystem>

namespace Corvane::Maps {

/// Writes the table of the Moon's named places, out of marble's "moonterrain.kml" in the folder
/// that tools/mappacker/sources has filled. Answers how many it holds.
int ImportMoon(const std::filesystem::path& sources, const std::filesystem::path& table);

}  // namespace Corvane::Maps
