#pragma once

#include "app/core/camera/CameraManager.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

/// The way from the object that the camera followed to a newly selected one: up to the nearest body
/// round which both run, and down again. Legs are planned one after another, and `at` is where the
/// last one has brought the camera.
class CameraManager::FocusRoute {
public:
    FocusRoute(CameraManager& camera, SkyObject& from, SkyObject& to)
        : camera_(camera),
          viewer_(camera.Viewer()),
          from_(from),
          to_(to),
          at_(&from),
          jd_(Sky::ShownJD()),
          targetJD_(TargetJD()),
          onScreen_(IsOnScreen()) {}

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
    void FlyThrough(SkyObject& middle, SkyObject& end, double distance);
    void FlyOver(SkyObject& middle, const SkyObject& end, const Vector3D& down);
    void Arrive();
    void FlyAmongStars();
    void ArriveFromStars(SkyObject& via, float time);

    void Leg(SkyObject& from, SkyObject& to, double distance, const Rotation& rotation,
             float time = LegTime) {
        camera_.flight_.SetAnimation(&from, &to, distance, rotation, time);
    }
    double Fill(SkyObject& object, double share) const {
        return camera_.Fill(viewer_.SurfaceRadius(object), share);
    }
    void Trace(const char* line) const;

    CameraManager& camera_;
    SkyViewerScript& viewer_;
    SkyObject &from_, &to_;
    SkyObject* at_;
    double jd_, targetJD_;
    bool onScreen_;
    Rotation lookDown_;  // on the target, when it has to be approached from above
};

}  // namespace Corvane::Kelvara2
