#pragma once

#include <filesystem>

namespace Corvane::Maps {

/// Winds of planets with moving clouds: red east, green north, 0.5 still.
void MakeFlowMaps(const std::filesystem::path& out);

/// Strips over the rings' radius with their opacity in alpha, and the shadow that a planet throws
/// on its rings.
void MakeRings(const std::filesystem::path& out);

}  // namespace Corvane::Maps
