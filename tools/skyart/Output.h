#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "engine/render/Mesh.h"
#include "tools/maps/Picture.h"

namespace Corvane::Art {

/// A bundle with one picture; `name` has neither ending nor format.
void SaveMap(const Maps::Picture& map, const std::filesystem::path& name, int quality);

/// A bundle with these files, by name and content.
void SaveBundle(const std::filesystem::path& name,
                const std::vector<std::pair<std::string, std::string>>& files);

}  // namespace Corvane::Art
