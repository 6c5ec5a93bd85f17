#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Corvane::DeepSky {

/// Open clusters, star clouds and groups in the packaged catalogue.
std::vector<std::string> ClusterNames();

/// Pictures of all of them out of the real stars there. `tycho` is the folder that
/// `ForEachTychoStar` reads. Answers the bytes written.
size_t DrawClusters(const std::filesystem::path& tycho);

}  // namespace Corvane::DeepSky
