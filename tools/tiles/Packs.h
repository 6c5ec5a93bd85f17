#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Corvane::Maps {

/// Draws the worlds that can be installed, and writes them below `out` as a server has them:
/// "packs/Io/Android/1/Io.zip". Their sizes go into the catalogue in `store`, without which no
/// program takes them. Without names all of them.
void MakePacks(const std::filesystem::path& out, std::vector<std::string> names,
               const std::filesystem::path& store = "content/data/Store");

}  // namespace Corvane::Maps
