#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vector2.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class DeepSpaceObject;
class SkyObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// Constellations, galaxies, clusters and nebulae behind the stars. A component implements it.
class IFarSky {
public:
    struct Hit {
        Sky::SkyObject* object = nullptr;
        float distance = 0;  // pixels from the finger to the object
    };

    virtual ~IFarSky() = default;

    /// Gives what was selected its own place in the scene, before the camera plans its way. Null
    /// and what isn't far away are fine.
    virtual void UpdateSelected(Sky::SkyObject* selected) = 0;
    /// The scene's floating origin has moved.
    virtual void UpdatePositions(const MathLib::Vector3D& zeroPoint) = 0;

    /// Constellations whose figures are to be seen; deep-sky objects in view, the brightest first.
    virtual const std::vector<Sky::SkyObject*>& ShownConstellations() = 0;
    virtual const std::vector<Sky::SkyObject*>& ShownDeepSky() = 0;
    /// The constellation that has lit up in the middle of the view; null when there is none.
    virtual Sky::SkyObject* LitConstellation() = 0;
    /// The deep-sky object nearest to a finger, which counts from the middle of the screen.
    virtual std::optional<Hit> NearestTo(const Engine::Vector2& tap, float margin) = 0;
};

}  // namespace Corvane::Kelvara2
