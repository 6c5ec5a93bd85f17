#pragma once

#include <optional>
#include <vector>

#include "engine/math/Vector2.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class SkyViewerScript;

/// What hides names in the sky: bodies before them, and the ground on which the camera stands.
class NameCovers {
public:
    /// Once a frame, when the camera has its place.
    void Find(SkyViewerScript& viewer);
    /// Behind a body or below the horizon.
    bool Hide(const Sky::SkyObject& object) const;
    /// A name with this middle and size, in pixels, lies across a body, its rings, what is followed,
    /// the ground or bright air.
    bool Touch(Engine::Vector2 middle, Engine::Vector2 size) const;
    /// The camera stands in air that shines, where no stars are seen.
    bool IsDay() const { return isDay_; }

private:
    using Vector3D = MathLib::Vector3D;

    /// A ball, or the ellipsoid around a body that isn't round.
    struct Cover {
        Sky::SkyObject* object;
        Vector3D middle, halfAxes;
        MathLib::QuaternionD toBody;  // from the scene's frame to that of the half axes

        /// Whether a line of sight meets it, and not around the eye.
        bool Meets(const Vector3D& eye, const Vector3D& way) const;
    };

    Cover CoverOf(Sky::SkyObject& object) const;
    /// A body's rings; none without.
    std::optional<Cover> RingsOf(const Cover& body) const;
    /// In the scene, from the camera to a place on the screen.
    Vector3D WayTo(double x, double y) const;
    void FindBodies();
    void FindThinThings();
    void FindHorizon();
    void FindDay();
    bool IsTouched(const Cover& cover, Engine::Vector2 low, Engine::Vector2 high) const;

    SkyViewerScript* viewer_ = nullptr;
    std::vector<Cover> bodies_;
    std::vector<Cover> thin_;  // through which one sees what lies behind
    bool hasHorizon_ = false, isDay_ = false;
    Vector3D zenith_;
};

}  // namespace Corvane::Kelvara2
