#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Corvane::Astronomy {
class OrbitCache;
}

namespace Corvane::Sky {

class ITrajectoryObject;
class IViewer;
class MissionSolarObject;
class SkyObject;
class SolarObject;

/// What the sky's objects need of areas that stand on them. Their owners install the functions each
/// time the layer starts, and its end empties them. Without one, objects do without the service.
struct SkyHooks {
    // The line drawing installs these three. Whoever installs the first calls it for the objects
    // that are in the registry already, too.
    std::function<std::unique_ptr<ITrajectoryObject>(SolarObject& object)> MakeTrajectoryObject;
    std::function<std::unique_ptr<ITrajectoryObject>(Astronomy::OrbitCache& orbit, double radius)>
        MakeOrbitTrajectoryObject;
    /// Scales the line that is drawn in this viewer, if there is one.
    std::function<void(ITrajectoryObject& source, IViewer& viewer, float scale)> SetTrajectoryScale;

    // The scene core installs these two, for the layers of spacecraft.
    std::function<std::string(MissionSolarObject* mission)> ModelTag;
    std::function<float(SkyObject& object)> FlyShift;

    // How far surfaces and stars have faded for the information view; 1 is fully there. Their
    // renderers write them.
    float surfaceInfoFade = 1;
    float starInfoFade = 1;

    static SkyHooks& Current();
};

}  // namespace Corvane::Sky
