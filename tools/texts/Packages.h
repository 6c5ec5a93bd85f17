#pragma once

#include <filesystem>

namespace Corvane::Texts {

/// Takes the names of constellations, stars and Messier's objects out of the packages that
/// `tools/catalog/sources` brings, corrects them with texts/package-corrections.tsv and writes
/// texts/from-packages.tsv.
void ImportPackages(const std::filesystem::path& sources, const std::filesystem::path& content);

}  // namespace Corvane::Texts
