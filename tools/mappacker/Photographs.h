#pragma once

#include <filesystem>

namespace Corvane::Maps {

/// Makes the maps of the Earth and the Moon from the packages that `sources` brings and saves them
/// below `out`, named as planetmaps names its own.
void MakePhotographicMaps(const std::filesystem::path& sources, const std::filesystem::path& out);

}  // namespace Corvane::Maps
