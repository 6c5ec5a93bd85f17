#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "sky/model/database/Rows.h"

namespace Corvane::Catalog {

/// O, B, A, F, G, K or M.
std::string SpectralLetter(float bv);

/// The meshes that draw all stars, in chunks, and the index that says where each star is in them.
void WriteStarFiles(const std::vector<Sky::StarRow>& stars, const std::filesystem::path& content);

}  // namespace Corvane::Catalog
