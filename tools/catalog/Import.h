#pragma once

#include <filesystem>

namespace Corvane::Catalog {

/// Takes the figures of stars, constellations and deep-sky objects out of the packages that
/// `tools/catalog/sources` brings, and writes them as text tables.
void Import(const std::filesystem::path& sources, const std::filesystem::path& tables);

}  // namespace Corvane::Catalog
