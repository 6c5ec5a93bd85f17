#pragma once

#include <filesystem>

namespace Corvane::Art {

/// What the corona's picture is made of: a ring, noise that repeats in both directions, a soft end.
void MakeCorona(const std::filesystem::path& resources);

/// Pictures of stars in five sizes: an atlas of eight colours, and one white star.
void MakeStarSprites(const std::filesystem::path& resources);

}  // namespace Corvane::Art
