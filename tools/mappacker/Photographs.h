#pragma once

#include <filesystem>

#include "tools/maps/Picture.h"

namespace Corvane::Maps {

/// Makes the maps of the Earth and the Moon from the packages that `sources` brings and saves them
/// below `out`, named as planetmaps names its own.
void MakePhotographicMaps(const std::filesystem::path& sources, const std::filesystem::path& out);

// What they are made of, at full size, out of the same packages. Heights look so many times as
// steep as they are.

constexpr float MoonRelief = 4, EarthRelief = 18;

Picture MoonColours(const std::filesystem::path& sources);
HeightMap MoonHeights(const std::filesystem::path& sources);
Picture EarthColours(const std::filesystem::path& sources);
HeightMap EarthHeights(const std::filesystem::path& sources);
Picture EarthClouds(const std::filesystem::path& sources);
/// White is water.
Picture EarthWater(const std::filesystem::path& sources);

}  // namespace Corvane::Maps
