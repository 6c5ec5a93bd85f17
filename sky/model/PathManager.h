#pragma once

#include <functional>
#include <optional>
#include <string>

namespace Corvane::Sky {

class SolarObject;

/// The folders in front of resource paths, by kind of surface or model; an empty text stands for
/// the built-in resources. Installed like `VisualState`.
struct PathManager {
    std::function<std::string(SolarObject&)> FakelandSurfacePathPrefix, MissionSurfacePathPrefix;
    std::function<std::string()> InteriorSurfacePathPrefix, SatelliteModelPathPrefix, DSOPathPrefix,
        AsteroidSurfacePathPrefix, DwarfSurfacePathPrefix, CometSurfacePathPrefix,
        SmallSurfacePathPrefix;

    static PathManager& Current();

    /// Whether resources are read from the packaged data folder; false until it is set.
    static bool UseStreamingAssets() { return Current().useStreamingAssets_.value_or(false); }
    static void SetUseStreamingAssets(bool use) { Current().useStreamingAssets_ = use; }

private:
    std::optional<bool> useStreamingAssets_;
};

}  // namespace Corvane::Sky
