#pragma once

#include <filesystem>

namespace Corvane::Catalog {

/// Draws the small pictures of the search: constellations by their figures, deep-sky objects by
/// type, planets as shaded discs. Each in 64 and, as NAME@2x, in 128 pixels a side.
void DrawIcons(const std::filesystem::path& tables, const std::filesystem::path& content);

}  // namespace Corvane::Catalog
