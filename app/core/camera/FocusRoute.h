#pragma once

#include <optional>

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class CameraManager;
class SkyViewerScript;

/// The way from the object that the camera followed to a newly selected one: up to the nearest body
/// round which both run, and down again. Legs are planned one after another, and `at` is where the
/// last one has brought the camera.
class FocusRoute {
public:
    using QuaternionD = MathLib::QuaternionD;
    using SkyObject = Sky::SkyObject;
    using Vector3D = MathLib::Vector3D;

    /// `distance` is that from which the camera will see the target.
    FocusRoute(CameraManager& camera, SkyObject& from, SkyObject& to, double distance);

    /// Hands the legs to the camera's flight.
    void Plan();

private:
    using Rotation = std::optional<QuaternionD>;
    static constexpr float LegTime = 3;  // seconds

    double TargetJD() const;
    bool IsOnScreen() const;

    void LeavePrevious();
    /// Answers where the main way ends: at the target, or at the body round which it runs.
    SkyObject& PrepareTarget(double& distance);
    void StayAtObject(double distance);
    Rotation BackOverDay() const;
    void FlyThrough(SkyObject& middle, SkyObject& end, double distance);
    void FlyOver(SkyObject& middle, const SkyObject& end, const Vector3D& down);
    void Arrive();
    /// Galaxies and constellations are first seen as from the Earth, with north above.
    void FlyOutwards();
    void FlyAmongStars();
    void ArriveFromStars(SkyObject& via, float time);

    void Leg(SkyObject& from, SkyObject& to, double distance, const Rotation& rotation,
             float time = LegTime);
    /// The distance at which the object fills `share` of the screen's shorter side.
    double Fill(SkyObject& object, double share) const;
    void Trace(const char* line) const;

    CameraManager& camera_;
    SkyViewerScript& viewer_;
    SkyObject &from_, &to_;
    SkyObject* at_;
    double distance_;
    double jd_, targetJD_;
    bool onScreen_;
    Rotation lookDown_;  // on the target, when it has to be approached from above
};

}  // namespace Corvane::Kelvara2
