#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Corvane::Infographics {

using Names = std::vector<std::string>;

/// Writes pictures and item files of the objects with these tags. Without any, all are made anew.
void Build(const Names& tags);
/// Those that were built, side by side: of these objects or keys, or all.
void MakeSheet(const std::filesystem::path& file, const Names& names);
/// A folder to be served under "/": the packaged pictures as archives for all languages and scales,
/// under the next version, so that the program asks for them.
void MakeArchives(const std::filesystem::path& folder);

}  // namespace Corvane::Infographics
