/*
 * Gives the path manager a function for each kind of surface or model, which answers with a
 * folder. The folder is worked out when it is asked for and not in Init, so a later switch between
 * packaged and downloaded files takes effect without another Init.
 */
#include "app/core/content/PathManagerTune.h"

#include "resources/StorageDirName.h"
#include "sky/model/PathManager.h"
#include "sky/model/satellites/SatelliteSolarObject.h"

namespace Corvane::Kelvara2::PathManagerTune {

using Sky::PathManager;

namespace {

/// The folder of packaged files, or that of a downloaded content pack.
std::string Folder(const char* packaged, const char* pack) {
    // For a pack named DSO this gives StorageDirName, a slash and DSO.
    return PathManager::UseStreamingAssets() ? packaged : std::string(StorageDirName) + "/" + pack;
}

std::string Planets() {
    return Folder("", "PlanetsUpgrade");
}

std::string DeepSpaceObjects() {
    return Folder("", "DSO");
}

std::string SmallBodies() {
    return Folder("", "ExtSS");
}

std::string Satellites() {
    return Folder("Satellites", "Satellites");
}

// Whatever isn't a satellite falls back to the planets' folder.
std::string Missions(const Sky::SolarObject& object) {
    return dynamic_cast<const Sky::SatelliteSolarObject*>(&object) ? Satellites() : Planets();
}

}  // namespace

void Init() {
    PathManager& paths = PathManager::Current();
    paths.FakelandSurfacePathPrefix = [](const Sky::SolarObject&) { return Planets(); };
    paths.MissionSurfacePathPrefix = Missions;
    paths.InteriorSurfacePathPrefix = Planets;
    paths.SatelliteModelPathPrefix = Satellites;
    paths.DSOPathPrefix = DeepSpaceObjects;
    paths.AsteroidSurfacePathPrefix = paths.DwarfSurfacePathPrefix = paths.CometSurfacePathPrefix =
        paths.SmallSurfacePathPrefix = SmallBodies;
    // From here on Folder answers with the packaged name.
    PathManager::SetUseStreamingAssets(true);
}

}  // namespace Corvane::Kelvara2::PathManagerTune
