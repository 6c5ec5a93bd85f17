#pragma once

#include <filesystem>

namespace Corvane::Art {

/// The maps that all boiling stars share: they hold intensities and winds, no colours.
void MakeStarMaps(const std::filesystem::path& data);

/// The two detail maps of plain stars and the gradient that colours them.
void MakePlainStarMaps(const std::filesystem::path& data, const std::filesystem::path& resources);

}  // namespace Corvane::Art
