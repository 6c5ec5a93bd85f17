#pragma once

#include <functional>
#include <vector>

#include "app/core/viewer/FrameTable.h"
#include "app/core/viewer/TaggedSkyObject.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"
#include "sky/model/IViewer.h"

namespace Corvane::Sky {
class MissionSolarObject;
struct SolarOrbit;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

class CameraManager;
class SolarFadeScript;

/// The eye of the main scene. It decides which object the camera follows and where the scene's
/// origin lies, and tells everybody how large, near and visible things are.
///
/// Scene positions count from `ZeroPoint`, which sits on the tracked object, so that what is near
/// the camera stays exact. Lengths are Earth radii, sizes on the screen pixels, angles radians
/// unless a line says otherwise.
class SkyViewerScript : public Engine::Component, public Sky::IViewer {
    ENGINE_CLASS(SkyViewerScript)

public:
    using MissionSolarObject = Sky::MissionSolarObject;
    using QuaternionD = MathLib::QuaternionD;
    using SkyObject = Sky::SkyObject;
    using SolarObject = Sky::SolarObject;
    using Vector3D = MathLib::Vector3D;

    SkyViewerScript();

    Engine::Ref<CameraManager> cameraManager;
    /// A wish of this round for the next stage outwards (1) or inwards (-1).
    int followStageDelta = 0;

    // The scene core calls these: the first before its first frame, the others in each frame.

    void Init();
    /// After the real positions, before those in the scene.
    void UpdateZeroPoint();
    /// 1 and -1 go a stage outwards or inwards; 0 obeys `followStageDelta`.
    void UpdateFollowedObject(int forceUpdate);

    // The follow stack: the selection first, then what people reached by zooming out of it.

    SkyObject* FollowObject() const;
    const FollowEntry& FollowTaggedObject() const { return followObject_; }
    /// Leaves stack and camera alone.
    void SetFollowTaggedObject(FollowEntry entry);
    const FollowEntry& PrevFollowTaggedObject() const { return prevFollowObject_; }
    const std::vector<FollowEntry>& FollowStack() const { return followStack_; }
    /// The camera flies there. `onSelection` begins a new stack.
    void AddFollowObject(SkyObject* object, const std::string& followTag, bool onSelection);
    /// Back to the selection, without the camera's knowledge.
    void ResetFollowStack();
    /// Place in the stack; -1 when it isn't there.
    int ZoomStage(const FollowEntry& entry) const;
    /// Null, with an error line, outside the stack.
    FollowEntry GetObjectForStage(int stage) const;

    // The camera

    Vector3D Position() override { return position_; }
    void SetPosition(const Vector3D& position) { position_ = position; }
    Vector3D ZeroPoint() override { return zeroPoint_; }
    QuaternionD Rotation() override { return rotation_; }
    void SetRotation(const QuaternionD& rotation) override;
    /// From the direction of the followed object to that of the view.
    const QuaternionD& ExtRotation() const { return extRotation_; }
    void SetExtRotation(const QuaternionD& rotation);
    Vector3D Forward() override { return direction_; }
    Vector3D Up() override { return rotation_ * Vector3D::up; }
    Vector3D Right() const { return rotation_ * Vector3D::right; }
    SkyObject* TrackedObject() override { return trackedObject_; }

    // In degrees here
    float UniversalFieldOfView() override { return universalFov_; }
    void SetUniversalFieldOfView(float fieldOfView);
    float FieldOfView() override;
    void SetFieldOfView(float fieldOfView) { SetUniversalFieldOfView(fieldOfView); }
    float MaxFOV() override { return 180; }
    void UpdateFOV(float fieldOfView) override;
    float Scale() override { return scale_; }
    void SetScale(float scale);
    double UniversalTan() override { return universalTan_; }
    double UniversalCos() override { return universalCos_; }
    double Tan() override { return tan_; }
    /// The same for the shorter side of the screen, into which bodies have to fit.
    double ShorterTan();
    double Near() override;
    double Far() override;
    double FarMNear() override { return Far() - Near(); }
    float Height() override;
    float UniversalHeight() override;
    /// Of a direction from the camera.
    Vector3D WorldToScreenCenteredPoint(const Vector3D& world) override;

    // Sizes and visibility. Those of the first group are computed once a frame and object.

    float PixelSize(SkyObject& object) override;
    float PixelOrbitSize(SkyObject& object);
    double SurfaceRadius(SkyObject& object) override;
    /// Whether it is worth showing, wherever on the screen or beside it.
    bool IsVisible(SkyObject& object) override;

    double GetSurfaceRadius(SkyObject* object) const;
    /// Without regard to what is selected or followed.
    bool GetRealVisibility(SkyObject& object) { return GetVisibility(object, false); }
    bool GetVisibility(SkyObject& object, bool useSelection);
    /// Whether some part of a disc touches the screen.
    bool GetVisibility(const Vector3D& direction, double pixelSize);
    bool GetScreenVisibility(SkyObject& object);
    bool GetFastVisibility(SkyObject& object);
    /// Selected, followed or belonging to what is selected.
    bool IsNeeded(SkyObject& object) override;
    double OrbitRadius(SkyObject& object);
    static bool IsFixedRadiusOrbit(const Sky::SolarOrbit& orbit);
    double TargetFov(SkyObject&) override { return FieldOfView(); }
    int LODNumber(SolarObject& object) override;
    float LODCoef(SolarObject& object, int minLOD, int maxLOD) override;
    float TrajectoryAlpha(Sky::ITrajectoryObject& source) override;
    /// To be called when sizes change in the middle of a frame.
    void InvalidateCaches();

    // Where things begin and end to fade
    float SMALL_ORBIT_SIZE = 0, BIG_ORBIT_SIZE = 0, SMALL_OBJECT_SIZE = 0, BIG_OBJECT_SIZE = 0;
    double SMALL_ORBIT_SCREEN_ANGLE = 0, BIG_ORBIT_SCREEN_ANGLE = 0;

    // False without a fade component: nothing happens then, and nobody is told.

    bool FadeSpaceOutAnimated(std::function<void(bool)> completion);
    bool FadeSpaceInAnimated(std::function<void(bool)> completion);

    /// Does something while the picture is black, and until the followed body can be drawn. The
    /// camera jumps then instead of flying. Without a fade component it happens at once.
    void JumpBehindFade(std::function<void()> jump);

    void OnCreate() override;
    void OnFrame() override;

private:
    void OnUpdateSelection();
    void TellCamera(bool onSelection);
    void StageInwards();
    void StageOutwards();
    /// The next body outwards; null for the Sun.
    static SolarObject* OuterBody(SolarObject& body);
    /// Keeps the second entry at the body where the selected spacecraft is.
    void FollowParentOfMission();
    SkyObject* ChooseTrackedObject() const;
    void MoveStars() const;
    Engine::Routine ReappearAfterJump(int number);
    bool IsFollowedDrawn() const;

    float ComputePixelSize(SkyObject& object);
    float ComputePixelOrbitSize(SkyObject& object);
    double MissionOrbitRadius(MissionSolarObject& mission);
    bool IsMissionVisible(MissionSolarObject& mission);
    /// Whether it would sit on a planet's picture.
    bool IsOnPlanet(const SolarObject& mission);
    bool IsBodyVisible(SkyObject& object);
    bool IsInsideBody(SkyObject& object);
    double AlphaByAngle(Sky::ITrajectoryObject& source, double jd) const;
    /// Height on the screen of a sphere.
    float PixelsOf(double radius, double distance);
    double DistanceTo(const SkyObject& object) const;
    Vector3D DirectionTo(SkyObject& object);

    Engine::Ref<SolarFadeScript> fadeScript_;
    Engine::Subscription selectionHandler_;
    int jumps_ = 0;  // behind a fade, until now

    std::vector<FollowEntry> followStack_;
    FollowEntry followObject_, prevFollowObject_;
    SkyObject* trackedObject_ = nullptr;

    Vector3D position_, zeroPoint_;
    QuaternionD rotation_, extRotation_;
    Vector3D direction_ = Vector3D::forward;

    float scale_ = 0;  // 1 from the first frame on
    float universalFov_ = 30;
    double universalCos_, universalTan_, tan_;

    FrameTable<float> pixelSizes_, pixelOrbitSizes_;
    FrameTable<double> surfaceRadii_;
    FrameTable<bool> visible_;
};

}  // namespace Corvane::Kelvara2
