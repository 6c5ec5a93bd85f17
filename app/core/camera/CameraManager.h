#pragma once

#include <optional>
#include <string>

#include "app/core/camera/CameraFlight.h"
#include "app/core/viewer/TaggedSkyObject.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Quaternion.h"
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {
class IInfoObject;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

class CameraControl;
class SkyViewerScript;

/// Moves the camera: around the followed object as the finger wants it, between the limits that the
/// object sets, and on flights to other objects. Lengths are Earth radii, angles radians.
class CameraManager : public Engine::Component, public IFlyingCamera {
    ENGINE_CLASS(CameraManager)

public:
    using QuaternionD = MathLib::QuaternionD;
    using SkyObject = Sky::SkyObject;
    using SolarObject = Sky::SolarObject;
    using Vector3D = MathLib::Vector3D;

    // Between which the Sun is seen as a star
    static constexpr double DISTANCE_SUN_STAR_MIN = 2e9;
    static constexpr double DISTANCE_SUN_STAR_MAX = 1e11;

    CameraManager();

    /// Flights are planned as jumps.
    bool NoAnimation = true;
    /// The full-screen control may take fingers while no flight runs.
    bool mouseEnabled = true;
    Engine::Ref<Engine::Camera> MainCamera;
    /// Shows the galaxy behind everything, turned like the main one; may be missing.
    Engine::Ref<Engine::Camera> GalaCamera;
    Engine::Ref<CameraControl> cameraControl;

    // Between these the finger moves the camera.
    double MinDistance = 0, MaxDistance = 0;

    double CameraDistance() const override { return cameraDistance_; }
    void SetCameraDistance(double distance) { cameraDistance_ = distance; }
    /// Tangent of half the vertical field of view.
    float Tangent = 0, InverseTangent = 0;

    bool Flying() { return flight_.IsFlying(); }
    float FlyProgress() const { return flight_.Progress(); }
    SkyObject* FlyToObject() { return flight_.ToObject(); }
    SkyObject* FlyFromObject() { return flight_.FromObject(); }
    /// From where the camera will see the object when its flight ends there; else none.
    std::optional<double> ArrivalDistance(const SkyObject& object) const;
    void StopFlight();
    CameraFlight& Flight() { return flight_; }
    bool LogsFlights() const { return logFlight_; }

    /// The viewer follows something else, either since it was selected or since the finger pulled
    /// beyond the limits.
    void ChangeCameraOnUpdateFollowObject(const FollowEntry& previous, const FollowEntry& entry,
                                          bool onSelection);
    /// Ends a flight where it is, or jumps to the given distance and view.
    void FixCamera(std::optional<double> fixDistance, std::optional<QuaternionD> fixRotation,
                   bool stopAnimation);
    /// Keeps the view steady while bodies and orbits change their sizes. To be called in each
    /// frame of that change, with the radius of the frame before.
    void ChangeCameraOnOrreryProgress(const FollowEntry& entry, double previousSurfaceRadius);

    double CalculateMinDistance(const FollowEntry& entry);
    double CalculateMaxDistance(const FollowEntry& entry);
    /// Null only renews the limits that follow a selected spacecraft.
    void UpdateCameraDistances(const FollowEntry& entry, bool withRecalc);
    /// The distance at which a radius fills `share` of the screen's shorter side.
    double Fill(double radius, double share) const;
    /// The same for an orbit that has to be seen whole.
    double FillWithOrbit(double radius) const { return Fill(radius, maxOrbitSizeCoef_); }

    // Projection. The far plane lies at infinity.

    void UpdateFOV();
    void SetZNear() { SetZNear(zNear_); }
    void SetZNear(float zNear);
    void SetFieldOfView(float degrees);
    void SetCamerasRotation(const Engine::Quaternion& rotation);
    /// `width` and `height` are those of the near plane.
    static Engine::Matrix4x4 GetInfiniteMatrix(float width, float height, float near);
    static void UpdateCameraView(Engine::Camera& camera, const Engine::Matrix4x4& matrix,
                                 float zNear, float zFar);

    // What a flight asks
    Vector3D CameraPosition() override;
    QuaternionD CameraRotation() override;
    QuaternionD CameraExtRotation() override;
    bool IsJumping() const override { return NoAnimation; }

    void OnCreate() override;
    void OnFrame() override;

private:
    SkyViewerScript& Viewer() const;
    /// Radius of the largest orbit round the body; 0 without moons.
    double OutermostMoon(const SolarObject* body) const;
    /// How far the camera can go from a planet without getting into the Sun.
    double RoomBeforeSun(SkyObject& object) const;
    /// From the object to the camera.
    Vector3D DirectionFrom(const SkyObject& object) const;

    // The frame
    void FitToScreen();
    void UpdateMouseControl();
    void FollowFlight();
    void ZoomByFinger();
    void RequestStage();
    /// At a limit the second notch of the wheel leads to the next stage.
    void LeaveByWheel();
    void MoveAround(SkyObject& object);
    /// Turns the view where it is.
    void LookAround(const SkyObject& place);
    /// How the object itself has turned or run round since the last frame.
    QuaternionD OwnMotion(SkyObject& object) const;
    void PlaceCamera();

    /// Turns the camera a little around the object while the Sun stands before it. False: it
    /// doesn't.
    bool LookPastSun(const SkyObject& object);

    // Planning flights
    void OnZoomChanged(const FollowEntry& previous, const FollowEntry& entry);
    void OnInfoModeChanged(const std::string& mode, Sky::IInfoObject* object);
    void TuneFlightFinalizer(bool onSelection);
    void TrajectorySwitch(SkyObject* previous, SkyObject* object);

    const SkyObject* openedBody_ = nullptr;  // the information panel shows its inside

    CameraFlight flight_;
    Engine::Subscription flightHandler_, infoModeHandler_;

    double cameraDistance_ = 0;
    double targetCameraDistance_ = 0;  // to which it glides
    double realCameraDistance_ = 0;    // with the rubber band of this frame
    Vector3D relativePosition_;        // from the followed object, of length 1
    float zNear_ = 0.1f;
    double shorterShare_ = 0;  // of the screen's height, for which the distance was chosen
    double prevJD_ = 0, curJD_ = 0, deltaJD_ = 0;
    bool screenTouched_ = false;  // since the followed entry changed
    bool stageUpAvailable_ = true, stageDownAvailable_ = true;
    double timeAtLimit_ = 0;     // seconds
    double notchesAtLimit_ = 0;  // inwards positive
    bool sunMayCover_ = false;   // since the orrery has changed all sizes
    bool logFlight_ = false;

    // How much of the screen's shorter side a body or orbit fills at the limits
    float maxObjectSizeCoefForPlanetStage0_ = 1.9f, maxObjectSizeCoefForStage0_ = 1.5f;
    float maxObjectSizeCoefForMoonStage0_ = 2.4f;  // its map carries nearer
    float minObjectSizeCoefForStage0_ = 0.1f, minObjectSizeCoefForStage0Stationar_ = 0.3f;
    float maxObjectSizeCoef_ = 1.2f, minObjectSizeCoef_ = 0.15f;
    float maxOrbitSizeCoef_ = 0.8f, minOrbitSizeCoef_ = 0.5f;
};

}  // namespace Corvane::Kelvara2
