#pragma once

#include <optional>
#include <string>

#include "app/core/camera/CameraFlight.h"
#include "app/core/camera/CameraLens.h"
#include "app/core/camera/CameraLimits.h"
#include "app/core/camera/ZoomByHand.h"
#include "app/core/viewer/TaggedSkyObject.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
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

    CameraManager();

    /// Flights are planned as jumps.
    bool NoAnimation = true;
    /// The full-screen control may take fingers while no flight runs.
    bool mouseEnabled = true;
    CameraLens lens;
    CameraLimits limits;
    Engine::Ref<CameraControl> cameraControl;

    double CameraDistance() const override { return zoom_.Distance; }
    void SetCameraDistance(double distance) { zoom_.Distance = distance; }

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

    // What a flight asks
    Vector3D CameraPosition() override;
    QuaternionD CameraRotation() override;
    QuaternionD CameraExtRotation() override;
    bool IsJumping() const override { return NoAnimation; }

    void OnCreate() override;
    void OnFrame() override;

private:
    SkyViewerScript& Viewer() const;
    /// From the object to the camera.
    Vector3D DirectionFrom(const SkyObject& object) const;

    /// Null only renews the limits that follow a selected spacecraft.
    void UpdateCameraDistances(const FollowEntry& entry, bool withRecalc);

    // The frame
    void FitToScreen();
    void UpdateMouseControl();
    void FollowFlight();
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
    ZoomByHand zoom_;
    Engine::Subscription flightHandler_, infoModeHandler_;

    Vector3D relativePosition_;  // from the followed object, of length 1
    double shorterShare_ = 0;    // of the screen's height, for which the distance was chosen
    double prevJD_ = 0, curJD_ = 0, deltaJD_ = 0;
    bool sunMayCover_ = false;  // since the orrery has changed all sizes
    bool logFlight_ = false;
};

}  // namespace Corvane::Kelvara2
