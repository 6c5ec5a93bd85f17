#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Corvane::Catalog {

/// Makes the sky's database, the index of stars and their meshes of the text tables. The same
/// tables give the same bytes. `content` is the folder below which the files go.
void Build(const std::filesystem::path& tables, const std::filesystem::path& content);

/// Builds in a folder of its own and compares. Answers the files below `content` that differ.
std::vector<std::string> Check(const std::filesystem::path& tables,
                               const std::filesystem::path& content);

}  // namespace Corvane::Catalog
