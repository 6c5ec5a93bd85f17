#pragma once

#include <filesystem>

namespace Corvane::Catalog {

/// Makes the packaged category of satellites: those of satellites.tsv with the orbits that the
/// package gpredict in `sources` holds. Its element sets are of 2018; node, perigee and anomaly are
/// moved on with their steady rates, and drag is left out. So height and tilt are the real ones,
/// the place along the orbit isn't.
void WriteSatellites(const std::filesystem::path& sources, const std::filesystem::path& tables,
                     const std::filesystem::path& content);

}  // namespace Corvane::Catalog
