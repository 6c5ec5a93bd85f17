/*
 * Keeps the state of the main camera and the origin of the scene. A new selection goes onto the
 * follow stack, directly or behind a fade, and the stack's reaction then tells the camera manager
 * to move. The origin is placed on a tracked object, which during a flight can differ from the
 * followed one, and a change of that object shifts the camera and the stars to match. Rotation and
 * field of view go to the lens, while the derived direction and tangents are kept here for
 * projection. `Init` needs the camera manager and the selection script to exist.
 */
#include "app/core/viewer/SkyViewerScript.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "app/core/camera/CameraManager.h"
#include "app/core/camera/SolarFadeScript.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/stars/IFarSky.h"
#include "app/core/stars/IStarField.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/TrajectoryAlpha.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/Star.h"
#include "sky/model/TimeManager.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "sky/render/trajectories/Trajectory.h"

ENGINE_REGISTER(Corvane::Kelvara2::SkyViewerScript, "SkyViewerScript")

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double StartDistance = 49999998976.0;  // among the stars

/// Half of an angle in degrees, in radians.
double HalfAngle(float degrees) {
    return (degrees * 0.5f) * MathEx::Deg2Rad;
}

/// The nearer stars stand elsewhere for whoever is at another star.
bool IsUnderAnotherSky(const SkyObject& from, const SkyObject& to) {
    const auto is = [](const SkyObject& object, SkyObjectType type) {
        return object.type() == type;
    };
    // Only a change between the two types counts; from star to star it is false.
    return (is(from, SkyObjectType::Star) && is(to, SkyObjectType::DeepSpace)) ||
           (is(from, SkyObjectType::DeepSpace) && is(to, SkyObjectType::Star));
}

/// Fast spacecraft fade: at a high time speed they would only flicker.
float SpeedAlpha(SolarObject& object) {
    if (!object.TrajectoryObject)
        return 1;
    const double speed = std::abs(Sky::TimeManager::Instance().JDspeed());
    const double period = object.TrajectoryObject->TrajectoryPeriod(Sky::ShownJD());
    // A speed of 10 with a period of 40 gives 0.25 turns a second.
    const auto turnsPerSecond = static_cast<float>(speed / period);
    // A satellite at 0.25 turns a second keeps half of its alpha, and from 0.5 on it is invisible.
    if (object.type() == SkyObjectType::Satellite)
        return 1 - std::clamp(turnsPerSecond * 2, 0.f, 1.f);
    // Missions fade at a quarter of that rate: 1 turn a second leaves 0.5, and 2 leave nothing. A
    // period of zero or of `MaxPeriod` and more keeps them opaque.
    if (object.type() == SkyObjectType::Mission && period != 0 &&
        period < Sky::Trajectory::MaxPeriod)
        return 1 - std::clamp(turnsPerSecond * 0.5f, 0.f, 1.f);
    return 1;
}

}  // namespace

void SkyViewerScript::Describe(Engine::ClassBuilder<SkyViewerScript>& c) {
    c.FrameOrder(-790);
    c.Field("cameraManager", &SkyViewerScript::cameraManager);
    c.Field("_fadeScript", &SkyViewerScript::fadeScript_);
}

SkyViewerScript::SkyViewerScript()
    : stages_([this](bool onSelection) {
          // Runs only when the stack reports a change, so `cameraManager` may be unset during
          // construction but not when the first object is added.
          cameraManager->ChangeCameraOnUpdateFollowObject(PrevFollowTaggedObject(),
                                                          FollowTaggedObject(), onSelection);
      }),
      visibility_(*this) {
    // Derived from the default angle without touching the lens, which is not reachable yet. Half
    // of 30 degrees gives a tangent of about 0.268.
    const double half = HalfAngle(universalFov_);
    universalCos_ = std::cos(half);
    universalTan_ = tan_ = std::tan(half);
}

void SkyViewerScript::OnCreate() {
    FitToScreen();
    SMALL_ORBIT_SCREEN_ANGLE = std::numbers::pi / 3;
    BIG_ORBIT_SCREEN_ANGLE = 89 * MathEx::Deg2Rad;
    if (fadeScript_)
        fadeScript_->SetEnabled(false);
}

void SkyViewerScript::FitToScreen() {
    const float scale = Utils::PixelScale();
    const auto side =
        static_cast<float>(std::min(Engine::Screen::Width(), Engine::Screen::Height()));
    SMALL_ORBIT_SIZE = 20 * scale;
    BIG_ORBIT_SIZE = 100 * scale;
    // For a window of 1920 by 1080 the shorter side gives 10.8 and 108 pixels. `OnFrame` repeats
    // this, so the limits follow a resized window.
    SMALL_OBJECT_SIZE = 0.01f * side;
    BIG_OBJECT_SIZE = 0.1f * side;
}

void SkyViewerScript::Init() {
    SetRotation(QuaternionD::AngleAxis(std::numbers::pi / 2, Vector3D::up));
    cameraManager->SetCameraDistance(StartDistance);
    // Needs the rotation and the distance set above: stepping back along the view direction leaves
    // the camera looking at the origin.
    position_ = -direction_ * cameraManager->CameraDistance();
    selectionHandler_ = SkyCore::selection->UpdateSelection.Add([this] { OnUpdateSelection(); });
    SolarObject::ExternalAlphaFunction() = SpeedAlpha;
}

void SkyViewerScript::OnFrame() {
    FitToScreen();
    // Feeds the lens's own angle back in, so that the cached tangents match it even if the lens
    // was changed elsewhere. It also returns the scale to 1, so a value from `SetScale` lasts
    // until the next frame at most.
    SetUniversalFieldOfView(FieldOfView());
    cameraManager->lens.UpdateFOV();
}

// What the camera follows

FollowEntry SkyViewerScript::GetObjectForStage(int stage) const {
    // The -1 that `ZoomStage` gives for an unknown entry fails here and ends in the error line.
    if (stage >= 0 && stage < static_cast<int>(FollowStack().size()))
        return FollowStack()[stage];
    Engine::Log::Error("SkyViewerScript.GetObjectForStage with stage = " + std::to_string(stage) +
                       " error");
    return nullptr;
}

void SkyViewerScript::OnUpdateSelection() {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    // Without a selection the camera stays with what it follows.
    if (!selected || selected == SkyCore::selection->PreviousSelectedObject())
        return;
    const SkyObject* followed = FollowObject();
    // No fade is needed when the camera jumps anyway, follows nothing yet, or stays under the same
    // sky.
    if (cameraManager->NoAnimation || !followed || !IsUnderAnotherSky(*followed, *selected)) {
        AddFollowObject(selected, TaggedSkyObject::Base, true);
        return;
    }
    JumpBehindFade([this] {
        // People may have chosen something else meanwhile.
        if (SkyObject* now = SkyCore::selection->SelectedObject(); now && now != FollowObject())
            AddFollowObject(now, TaggedSkyObject::Base, true);
    });
}

void SkyViewerScript::UpdateFollowedObject(int forceUpdate) {
    // The delta is read but not cleared here. Whoever sets it must also reset it, or the next call
    // moves by another stage.
    if (forceUpdate == -1 || followStageDelta == -1)
        stages_.StageInwards();
    else if (forceUpdate == 1 || followStageDelta == 1)
        stages_.StageOutwards();
    else
        stages_.FollowParentOfMission();
}

// The floating origin

void SkyViewerScript::UpdateZeroPoint() {
    SkyObject* tracked = ChooseTrackedObject();
    const Vector3D oldZero = zeroPoint_;
    // Renewed even when the tracked object stays the same. `position_` is then left alone, so the
    // camera travels along with the moving body.
    zeroPoint_ = tracked ? SkyObjectExtensions::GetScaledRealPosition(*tracked) : Vector3D::zero;
    // The exchange stores the new object and compares the old one, so what follows runs only on a
    // change. With the origin going from 100 to 140, a camera at 5 moves to -35 and is still at
    // 105 from the Sun.
    if (tracked == std::exchange(trackedObject_, tracked))
        return;
    // The camera stays where it is among the bodies.
    position_ += oldZero - zeroPoint_;
    // Cached sizes and visibility were computed with the previous camera position.
    InvalidateCaches();
    MoveStars();
}

SkyObject* SkyViewerScript::ChooseTrackedObject() const {
    SkyObject* followed = FollowObject();
    SkyObject* to = cameraManager->FlyToObject();
    SkyObject* from = cameraManager->FlyFromObject();
    if (!to && !from)
        return followed;
    // A star or deep-sky target takes the origin at once, however far away it still is.
    if (SkyObjectExtensions::IsBeyondPlanets(to)) {
        if (to != trackedObject_)
            Engine::Log::Info("Set STAR trackedObject: " + to->Title());
        return to;
    }
    // On the way back from there the current owner stays until the flight ends.
    if (SkyObjectExtensions::IsBeyondPlanets(from))
        return trackedObject_;
    const auto distance = [this](const SkyObject* object) {
        return object ? Vector3D::Distance(position_,
                                           SkyObjectExtensions::GetPositionForZeroPoint(*object))
                      : std::numeric_limits<double>::max();
    };
    // Between bodies the origin passes on once the followed object is no farther than the tracked
    // one, as with 5 against 8. A missing object counts as farthest, and a tie goes to the
    // followed one.
    return distance(trackedObject_) >= distance(followed) ? followed : trackedObject_;
}

void SkyViewerScript::MoveStars() const {
    // Computed anew from the real position instead of shifted, so rounding errors do not add up
    // over many changes of origin.
    for (SkyObject* star : Objects::Instance().map[SkyObjectType::Star])
        star->position = star->realPosition - zeroPoint_;
    if (SkyCore::starsScript)
        SkyCore::starsScript->UpdateStarsPositions(zeroPoint_);
    if (SkyCore::farSky)
        SkyCore::farSky->UpdatePositions(zeroPoint_);
}

// The camera

void SkyViewerScript::SetRotation(const QuaternionD& rotation) {
    rotation_ = rotation.normalized();
    // Cached for `Forward`, so `rotation_` must not be changed without it.
    direction_ = rotation_ * Vector3D::forward;
    cameraManager->lens.SetCamerasRotation(static_cast<Engine::Quaternion>(rotation_));
}

void SkyViewerScript::SetExtRotation(const QuaternionD& rotation) {
    extRotation_ = rotation.normalized();
}

void SkyViewerScript::SetUniversalFieldOfView(float fieldOfView) {
    // Must be stored before `UpdateFOV`, which derives the universal cosine and tangent from it.
    universalFov_ = fieldOfView;
    scale_ = 1;
    UpdateFOV(fieldOfView);
}

void SkyViewerScript::SetScale(float scale) {
    scale_ = scale;
    universalFov_ = FieldOfView();
    UpdateFOV(universalFov_);
}

void SkyViewerScript::UpdateFOV(float fieldOfView) {
    // The universal pair comes from `universalFov_` and not from the argument, so a direct call
    // changes just `tan_` and the lens.
    universalCos_ = std::cos(HalfAngle(universalFov_));
    universalTan_ = std::tan(HalfAngle(universalFov_));
    tan_ = std::tan(HalfAngle(fieldOfView));
    cameraManager->lens.SetFieldOfView(fieldOfView);
}

double SkyViewerScript::ShorterTan() {
    constexpr double Narrowest = 0.25;  // Narrower windows show a part.
    const Engine::Camera& camera = *cameraManager->lens.MainCamera;
    const double aspect = double(camera.PixelWidth()) / std::max(camera.PixelHeight(), 1);
    // A window of 1080 by 1920 has the aspect 0.5625 and gets that share of `tan_`. In a wide one
    // the height is the shorter side, and the factor stays 1.
    return tan_ * MathEx::clamp(aspect, Narrowest, 1);
}

float SkyViewerScript::FieldOfView() {
    return cameraManager->lens.MainCamera->FieldOfView();
}

double SkyViewerScript::Near() {
    return cameraManager->lens.MainCamera->Near();
}

double SkyViewerScript::Far() {
    return cameraManager->lens.MainCamera->Far();
}

float SkyViewerScript::Height() {
    return static_cast<float>(cameraManager->lens.MainCamera->PixelHeight());
}

float SkyViewerScript::UniversalHeight() {
    const Engine::Camera& camera = *cameraManager->lens.MainCamera;
    return static_cast<float>(std::max(camera.PixelHeight(), camera.PixelWidth()));
}

Vector3D SkyViewerScript::WorldToScreenCenteredPoint(const Vector3D& world) {
    const Vector3D p = QuaternionD::Inverse(rotation_) * world;
    if (!(p.z > 0))
        return {0, 0, -1};
    // With a height of 1000, a tangent of 0.5 and a depth of 10 one unit covers 100 pixels. The
    // tangent is that of the vertical angle, and both axes share the scale.
    const double scale = Engine::Screen::Height() * 0.5 / tan_ / p.z;
    return {p.x * scale, p.y * scale, 1};
}

float SkyViewerScript::TrajectoryAlpha(Sky::ITrajectoryObject& source) {
    return Kelvara2::TrajectoryAlpha(*this, source);
}

// Fades

bool SkyViewerScript::FadeSpaceOutAnimated(std::function<void(bool)> completion) {
    if (!fadeScript_)
        return false;
    fadeScript_->SetEnabled(true);
    fadeScript_->FadeSpaceOutAnimated(std::move(completion));
    return true;
}

bool SkyViewerScript::FadeSpaceInAnimated(std::function<void(bool)> completion) {
    if (!fadeScript_)
        return false;
    fadeScript_->FadeSpaceInAnimated([this, completion](bool finished) {
        // A broken-off fade leaves the component enabled. The reference is tested again because it
        // may have gone while the fade ran.
        if (finished && fadeScript_)
            fadeScript_->SetEnabled(false);
        if (completion)
            completion(finished);
    });
    return true;
}

void SkyViewerScript::JumpBehindFade(std::function<void()> jump) {
    const int number = ++jumps_;
    const auto perform = [this, jump = std::move(jump)] {
        // Makes whatever `jump` adds to the follow stack take effect without a flight. The caller
        // has to clear it again.
        cameraManager->NoAnimation = true;
        try {
            jump();
        } catch (...) {
            // The picture must not stay black.
            Engine::Log::CurrentException("SkyViewerScript");
        }
    };
    // Outlives this call, hence the copies of `number` and `perform`. The jump takes place even if
    // the fade did not finish.
    const auto onFadeOut = [=, this](bool finished) {
        Engine::Log::Info(finished ? "FadeOutFinished: True" : "FadeOutFinished: False");
        Sky::TimeManager::Instance().IsWaiting = true;
        perform();
        StartRoutine(ReappearAfterJump(number));
    };
    if (!FadeSpaceOutAnimated(onFadeOut)) {
        perform();
        cameraManager->NoAnimation = false;
    }
}

Engine::Routine SkyViewerScript::ReappearAfterJump(int number) {
    constexpr double LongestWait = 3;  // seconds
    // The camera gets there in the next frame, and bodies take note of it in the one after.
    co_await Engine::NextFrame();
    co_await Engine::NextFrame();
    // After this time the picture returns even if a surface is still not ready.
    const double end = Engine::Time::Now() + LongestWait;
    co_await Engine::Until([this, end] { return IsViewDrawn() || Engine::Time::Now() >= end; });
    // The next jump has begun to darken the picture.
    if (number != jumps_)
        co_return;
    // Both flags are cleared whether or not the fade finishes. A routine that gave way to a newer
    // jump leaves them set, and the newer one clears them.
    FadeSpaceInAnimated([this](bool finished) {
        Engine::Log::Info(finished ? "FadeInFinished: True" : "FadeInFinished: False");
        cameraManager->NoAnimation = false;
        Sky::TimeManager::Instance().IsWaiting = false;
    });
}

bool SkyViewerScript::IsViewDrawn() {
    constexpr float Large = 0.3f;  // share of the screen's height
    const auto isDrawn = [](SolarObject* body) {
        const Sky::SolarSceneObject* shown =
            body ? SkyCore::solar->GetSolarSceneObject(body) : nullptr;
        // There is nothing to wait for when the body has no scene object or no surface, or is
        // shown as a point.
        return !shown || !shown->surfaceBody || body->IsPoint() || shown->surfaceBody->IsReady();
    };
    // The followed body is checked whatever its size; others count from 300 pixels in a picture
    // 1000 pixels high, and only if visible. A followed star fails the cast and counts as drawn.
    return isDrawn(dynamic_cast<SolarObject*>(FollowObject())) &&
           std::ranges::all_of(Sky::Objects::Instance().solarObjects, [&](SolarObject* body) {
               return PixelSize(*body) < Large * Height() || !IsVisible(*body) || isDrawn(body);
           });
}

}  // namespace Corvane::Kelvara2
