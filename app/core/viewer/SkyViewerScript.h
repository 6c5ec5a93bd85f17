#pragma once

#include <functional>
#include <vector>

#include "app/core/viewer/FollowStages.h"
#include "app/core/viewer/Visibility.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"
#include "sky/model/IViewer.h"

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

    // What the camera follows: see `FollowStages`

    SkyObject* FollowObject() const { return stages_.FollowedObject(); }
    const FollowEntry& FollowTaggedObject() const { return stages_.Followed(); }
    void SetFollowTaggedObject(FollowEntry entry) { stages_.SetFollowed(std::move(entry)); }
    const FollowEntry& PrevFollowTaggedObject() const { return stages_.Previous(); }
    const std::vector<FollowEntry>& FollowStack() const { return stages_.Entries(); }
    /// The camera flies there.
    void AddFollowObject(SkyObject* object, const std::string& followTag, bool onSelection) {
        stages_.Add(object, followTag, onSelection);
    }
    /// Without the camera's knowledge.
    void ResetFollowStack() { stages_.Reset(); }
    int ZoomStage(const FollowEntry& entry) const { return stages_.StageOf(entry); }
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

    // Sizes and visibility: see `Visibility`

    float PixelSize(SkyObject& object) override { return visibility_.PixelSize(object); }
    float PixelOrbitSize(SkyObject& object) { return visibility_.PixelOrbitSize(object); }
    double SurfaceRadius(SkyObject& object) override { return visibility_.SurfaceRadius(object); }
    bool IsVisible(SkyObject& object) override { return visibility_.IsVisible(object); }
    void InvalidateCaches() { visibility_.Invalidate(); }
    static double GetSurfaceRadius(SkyObject* object) {
        return Visibility::GetSurfaceRadius(object);
    }
    bool GetRealVisibility(SkyObject& object) { return GetVisibility(object, false); }
    bool GetVisibility(SkyObject& object, bool useSelection) {
        return visibility_.GetVisibility(object, useSelection);
    }
    bool GetVisibility(const Vector3D& direction, double pixelSize) {
        return visibility_.GetVisibility(direction, pixelSize);
    }
    bool GetScreenVisibility(SkyObject& object) { return visibility_.GetScreenVisibility(object); }
    bool GetFastVisibility(SkyObject& object) { return visibility_.GetFastVisibility(object); }
    bool IsNeeded(SkyObject& object) override { return visibility_.IsNeeded(object); }
    double OrbitRadius(SkyObject& object) { return visibility_.OrbitRadius(object); }
    static bool IsFixedRadiusOrbit(const Sky::SolarOrbit& orbit) {
        return Visibility::IsFixedRadiusOrbit(orbit);
    }
    double TargetFov(SkyObject&) override { return FieldOfView(); }
    int LODNumber(SolarObject& object) override { return visibility_.LODNumber(object); }
    float LODCoef(SolarObject& object, int minLOD, int maxLOD) override {
        return visibility_.LODCoef(object, minLOD, maxLOD);
    }
    float TrajectoryAlpha(Sky::ITrajectoryObject& source) override;

    // Where things begin and end to fade
    float SMALL_ORBIT_SIZE = 0, BIG_ORBIT_SIZE = 0, SMALL_OBJECT_SIZE = 0, BIG_OBJECT_SIZE = 0;
    double SMALL_ORBIT_SCREEN_ANGLE = 0, BIG_ORBIT_SCREEN_ANGLE = 0;

    // False without a fade component: nothing happens then, and nobody is told.

    bool FadeSpaceOutAnimated(std::function<void(bool)> completion);
    bool FadeSpaceInAnimated(std::function<void(bool)> completion);

    /// Does something while the picture is black, and until large bodies can be drawn. The
    /// camera jumps then instead of flying, and time waits until the picture is back. Without a
    /// fade component it happens at once.
    void JumpBehindFade(std::function<void()> jump);

    void OnCreate() override;
    void OnFrame() override;

private:
    void OnUpdateSelection();
    SkyObject* ChooseTrackedObject() const;
    void FitToScreen();
    void MoveStars() const;
    Engine::Routine ReappearAfterJump(int number);
    /// What is followed, and whatever else fills much of the picture.
    bool IsViewDrawn();

    Engine::Ref<SolarFadeScript> fadeScript_;
    Engine::Subscription selectionHandler_;
    int jumps_ = 0;  // behind a fade, until now

    FollowStages stages_;
    Visibility visibility_;
    SkyObject* trackedObject_ = nullptr;

    Vector3D position_, zeroPoint_;
    QuaternionD rotation_, extRotation_;
    Vector3D direction_ = Vector3D::forward;

    float scale_ = 0;  // 1 from the first frame on
    float universalFov_ = 30;
    double universalCos_, universalTan_, tan_;
};

}  // namespace Corvane::Kelvara2
