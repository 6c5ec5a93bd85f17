#pragma once

#include <filesystem>

#include "tools/maps/Picture.h"

namespace Corvane::Maps {

/// Where land lies, out of a file of the package "world-atlas" (TopoJSON): 1 on land, 0 at sea, and
/// between them the share of land in a pixel. Lakes are land.
HeightMap LandOf(const std::filesystem::path& file, int width);

}  // namespace Corvane::Maps
