#pragma once

#include <filesystem>
#include <string>

/// The pictures that all models share: paints, foils, cells of panels.
namespace Corvane::Craft {

/// Its place on the map, row by row from below. Throws a FormatError that lists all names.
int PictureOf(const std::string& material);

/// Draws the map of colours, whose alpha says how much a surface mirrors, and that of the relief.
void DrawAtlas(const std::filesystem::path& colours, const std::filesystem::path& relief);

}  // namespace Corvane::Craft
