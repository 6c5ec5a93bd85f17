#pragma once

#include <filesystem>
#include <vector>

#include "foundation/numbers/Vector2I.h"
#include "tools/gallery/GalleryTable.h"

namespace Corvane::GalleryTool {

/// Every picture has these.
constexpr MathLib::Vector2I Sizes[] = {{1280, 720}, {320, 180}};

/// Below the folder with the packaged gallery.
std::filesystem::path FileOf(const std::filesystem::path& gallery, const PictureRow& picture,
                             const MathLib::Vector2I& size);
bool IsTaken(const std::filesystem::path& gallery, const PictureRow& picture);

/// Starts the program that shows it, and writes it in all sizes. Throws when that fails. Any
/// thread.
void Take(const std::filesystem::path& gallery, const PictureRow& picture);

/// Plain dark tiles, which are shown until a picture comes, in the sizes that the program asks for.
void MakePlaceholders(const std::filesystem::path& content);

/// Contact sheets of all that are taken, small ones as tiles beside one another. Answers how many
/// sheets it wrote to `folder`.
int MakeSheets(const std::filesystem::path& gallery, const std::vector<PictureRow>& pictures,
               const std::filesystem::path& folder);

}  // namespace Corvane::GalleryTool
