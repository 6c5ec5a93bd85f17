#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "sky/model/database/Rows.h"

namespace Corvane::Catalog {

/// O, B, A, F, G, K or M: what most stars of this colour and brightness are. The distance is in
/// parsecs.
std::string SpectralLetter(float bv, float magnitude, float distance);

/// The meshes that draw all stars, in chunks, and the index that says where each star is in them.
void WriteStarFiles(const std::vector<Sky::StarRow>& stars, const std::filesystem::path& content);

}  // namespace Corvane::Catalog
