#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/tiles/Cutter.h"

namespace Corvane::Maps {

/// The maps of a world in their full size. The Moon and the Earth come from what
/// `tools/mappacker/sources` has brought, others are drawn by planetmaps. Throws an ArgumentError
/// for a world that nobody can draw.
std::vector<TileKind> MapsOf(const std::string& world, const std::filesystem::path& sources);

std::vector<TileKind> MoonMaps(const std::filesystem::path& sources);
std::vector<TileKind> EarthMaps(const std::filesystem::path& sources);
/// Each level of tiles is twice as wide: 1,024 for the first.
std::vector<TileKind> DrawnMaps(const std::string& world, int finestLevel = 3);

constexpr int ColourQuality = 60, ReliefQuality = 70;

/// Relief for tiles, out of heights whose slopes look so many times as steep. Red is east, green
/// north; what blue would tell follows from them, and it is free for other things.
Picture ReliefOf(const HeightMap& heights, float strength);

/// Heights that were kept as bytes, without the terraces that this makes of gentle slopes.
HeightMap WithoutSteps(const HeightMap& heights);

/// The same heights between more places, without edges where the old ones lay.
HeightMap Smoother(const HeightMap& heights, int width);

}  // namespace Corvane::Maps
