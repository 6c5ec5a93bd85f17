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
#include "app/core/stars/IStarField.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/BodyId.h"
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

// How near a spacecraft belongs to a body, in radii of that where it was until now
constexpr double ReachOnLeaving = 10, ReachOnArrival = 20;
constexpr double LeavingFactor = 1.2;

/// Half of an angle in degrees, in radians.
double HalfAngle(float degrees) {
    return (degrees * 0.5f) * MathEx::Deg2Rad;
}

bool IsStar(const SkyObject* object) {
    return object && object->type() == SkyObjectType::Star;
}

double RealDistance(const SkyObject& a, const SkyObject& b) {
    return Vector3D::Distance(a.realPosition, b.realPosition);
}

/// As far as a body's moons, at least `radius`.
double Reach(const SolarObject& body, double radius) {
    const std::vector<SolarObject*>& moons = SkyCore::solar->GetMoons(&body);
    return moons.empty() ? radius : std::max(radius, RealDistance(*moons.back(), body));
}

/// Fast spacecraft fade: at a high time speed they would only flicker.
float SpeedAlpha(SolarObject& object) {
    if (!object.TrajectoryObject)
        return 1;
    const double speed = std::abs(Sky::TimeManager::Instance().JDspeed());
    const double period = object.TrajectoryObject->TrajectoryPeriod(Sky::ShownJD());
    const auto turnsPerSecond = static_cast<float>(speed / period);
    if (object.type() == SkyObjectType::Satellite)
        return 1 - std::clamp(turnsPerSecond * 2, 0.f, 1.f);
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

SkyViewerScript::SkyViewerScript() {
    const double half = HalfAngle(universalFov_);
    universalCos_ = std::cos(half);
    universalTan_ = tan_ = std::tan(half);
}

void SkyViewerScript::OnCreate() {
    const float scale = Utils::PixelScale();
    const auto side =
        static_cast<float>(std::min(Engine::Screen::Width(), Engine::Screen::Height()));
    SMALL_ORBIT_SIZE = 20 * scale;
    BIG_ORBIT_SIZE = 100 * scale;
    SMALL_OBJECT_SIZE = 0.01f * side;
    BIG_OBJECT_SIZE = 0.1f * side;
    SMALL_ORBIT_SCREEN_ANGLE = std::numbers::pi / 3;
    BIG_ORBIT_SCREEN_ANGLE = 89 * MathEx::Deg2Rad;
    if (fadeScript_)
        fadeScript_->SetEnabled(false);
}

void SkyViewerScript::Init() {
    SetRotation(QuaternionD::AngleAxis(std::numbers::pi / 2, Vector3D::up));
    cameraManager->SetCameraDistance(StartDistance);
    position_ = -direction_ * cameraManager->CameraDistance();
    selectionHandler_ = SkyCore::selection->UpdateSelection.Add([this] { OnUpdateSelection(); });
    SolarObject::ExternalAlphaFunction() = SpeedAlpha;
}

void SkyViewerScript::OnFrame() {
    SetUniversalFieldOfView(FieldOfView());
    cameraManager->UpdateFOV();
}

// The follow stack

SkyObject* SkyViewerScript::FollowObject() const {
    return followObject_ ? followObject_->SkyObj : nullptr;
}

void SkyViewerScript::SetFollowTaggedObject(FollowEntry entry) {
    prevFollowObject_ = std::exchange(followObject_, std::move(entry));
}

void SkyViewerScript::AddFollowObject(SkyObject* object, const std::string& followTag,
                                      bool onSelection) {
    if (onSelection)
        followStack_.clear();
    SetFollowTaggedObject(std::make_shared<TaggedSkyObject>(object, followTag));
    followStack_.push_back(followObject_);
    TellCamera(onSelection);
}

void SkyViewerScript::TellCamera(bool onSelection) {
    cameraManager->ChangeCameraOnUpdateFollowObject(prevFollowObject_, followObject_, onSelection);
}

void SkyViewerScript::ResetFollowStack() {
    if (followStack_.empty())
        return;
    followStack_.resize(1);
    SetFollowTaggedObject(followStack_.front());
}

int SkyViewerScript::ZoomStage(const FollowEntry& entry) const {
    const auto found = std::find(followStack_.begin(), followStack_.end(), entry);
    return found == followStack_.end() ? -1 : static_cast<int>(found - followStack_.begin());
}

FollowEntry SkyViewerScript::GetObjectForStage(int stage) const {
    if (stage >= 0 && stage < static_cast<int>(followStack_.size()))
        return followStack_[stage];
    Engine::Log::Error("SkyViewerScript.GetObjectForStage with stage = " + std::to_string(stage) +
                       " error");
    return nullptr;
}

void SkyViewerScript::OnUpdateSelection() {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    // Without a selection the camera stays with what it follows.
    if (selected && selected != SkyCore::selection->PreviousSelectedObject())
        AddFollowObject(selected, TaggedSkyObject::Base, true);
}

void SkyViewerScript::UpdateFollowedObject(int forceUpdate) {
    if (forceUpdate == -1 || followStageDelta == -1)
        StageInwards();
    else if (forceUpdate == 1 || followStageDelta == 1)
        StageOutwards();
    else
        FollowParentOfMission();
}

void SkyViewerScript::StageInwards() {
    if (followStack_.size() < 2)
        return;
    SetFollowTaggedObject(followStack_[followStack_.size() - 2]);
    TellCamera(false);
    followStack_.pop_back();
}

void SkyViewerScript::StageOutwards() {
    auto* body = dynamic_cast<SolarObject*>(FollowObject());
    const std::string tag = followObject_ ? followObject_->Tag : "";
    if (!body) {
        AddFollowObject(Objects::sun(), TaggedSkyObject::Star, false);
    } else if (SolarObject* parent = OuterBody(*body)) {
        AddFollowObject(parent, TaggedSkyObject::Base, false);
    } else if (tag == TaggedSkyObject::Star) {
        return;
    } else if (tag != TaggedSkyObject::Solar && body->type() == SkyObjectType::Planet &&
               SkyCore::selection->SelectedObject() != Objects::sun()) {
        AddFollowObject(Objects::sun(), TaggedSkyObject::Solar, false);
    } else {
        AddFollowObject(Objects::sun(), TaggedSkyObject::Star, false);
    }
}

SolarObject* SkyViewerScript::OuterBody(SolarObject& body) {
    const SolarScript& solar = *SkyCore::solar;
    SolarObject* parent = solar.GetParentSolarObject(&body, -1);
    if (!parent || parent->type() != SkyObjectType::Planet ||
        parent->id != Sky::BodyId::PlutoSystem)
        return parent;
    if (body.id == Sky::BodyId::Pluto)
        return solar.GetParentSolarObject(parent, -1);
    if (body.id == Sky::BodyId::Charon) {
        const std::vector<SolarObject*>& moons = solar.GetMoons(parent);
        return moons.empty() ? nullptr : moons.front();
    }
    return parent;
}

void SkyViewerScript::FollowParentOfMission() {
    auto* mission = dynamic_cast<SolarObject*>(SkyCore::selection->SelectedObject());
    if (!mission || mission->type() != SkyObjectType::Mission || followStack_.size() < 2)
        return;
    auto* old = dynamic_cast<SolarObject*>(followStack_[1]->SkyObj);
    SolarObject* parent = SkyCore::solar->GetParentSolarObject(mission, -1);
    if (!old || !parent || old == parent)
        return;

    const double radius = old->SurfaceRadiusAtMaximalZoom();
    const bool hasLeft =
        RealDistance(*mission, *old) > LeavingFactor * Reach(*old, ReachOnLeaving * radius);
    if (hasLeft && SkyCore::solar->GetParentSolarObject(old, -1) == parent) {
        if (followStack_.size() == 2)
            AddFollowObject(parent, TaggedSkyObject::Auto, false);
        if (prevFollowObject_ == followStack_[1])
            prevFollowObject_ = followStack_[0];
        followStack_.erase(followStack_.begin() + 1);
    } else if (RealDistance(*mission, *parent) < Reach(*parent, ReachOnArrival * radius)) {
        followStack_.insert(followStack_.begin() + 1,
                            std::make_shared<TaggedSkyObject>(parent, TaggedSkyObject::Base));
        if (followStack_.size() == 3) {
            SetFollowTaggedObject(followStack_[1]);
            TellCamera(false);
        }
        followStack_.erase(followStack_.begin() + 2);
    }
}

// The floating origin

void SkyViewerScript::UpdateZeroPoint() {
    SkyObject* tracked = ChooseTrackedObject();
    const Vector3D oldZero = zeroPoint_;
    zeroPoint_ = tracked ? SkyObjectExtensions::GetScaledRealPosition(*tracked) : Vector3D::zero;
    if (tracked == std::exchange(trackedObject_, tracked))
        return;
    // The camera stays where it is among the bodies.
    position_ += oldZero - zeroPoint_;
    InvalidateCaches();
    MoveStars();
}

SkyObject* SkyViewerScript::ChooseTrackedObject() const {
    SkyObject* followed = FollowObject();
    SkyObject* to = cameraManager->FlyToObject();
    SkyObject* from = cameraManager->FlyFromObject();
    if (!to && !from)
        return followed;
    if (IsStar(to)) {
        if (to != trackedObject_)
            Engine::Log::Info("Set STAR trackedObject: " + to->Title());
        return to;
    }
    if (IsStar(from))
        return trackedObject_;
    const auto distance = [this](const SkyObject* object) {
        return object ? Vector3D::Distance(position_,
                                           SkyObjectExtensions::GetPositionForZeroPoint(*object))
                      : std::numeric_limits<double>::max();
    };
    return distance(trackedObject_) >= distance(followed) ? followed : trackedObject_;
}

void SkyViewerScript::MoveStars() const {
    for (SkyObject* star : Objects::Instance().map[SkyObjectType::Star])
        star->position = star->realPosition - zeroPoint_;
    if (SkyCore::starsScript)
        SkyCore::starsScript->UpdateStarsPositions(zeroPoint_);
}

// The camera

void SkyViewerScript::SetRotation(const QuaternionD& rotation) {
    rotation_ = rotation.normalized();
    direction_ = rotation_ * Vector3D::forward;
    cameraManager->SetCamerasRotation(static_cast<Engine::Quaternion>(rotation_));
}

void SkyViewerScript::SetExtRotation(const QuaternionD& rotation) {
    extRotation_ = rotation.normalized();
}

void SkyViewerScript::SetUniversalFieldOfView(float fieldOfView) {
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
    universalCos_ = std::cos(HalfAngle(universalFov_));
    universalTan_ = std::tan(HalfAngle(universalFov_));
    tan_ = std::tan(HalfAngle(fieldOfView));
    cameraManager->SetFieldOfView(fieldOfView);
}

double SkyViewerScript::ShorterTan() {
    constexpr double Narrowest = 0.25;  // Narrower windows show a part.
    const Engine::Camera& camera = *cameraManager->MainCamera;
    const double aspect = double(camera.PixelWidth()) / std::max(camera.PixelHeight(), 1);
    return tan_ * MathEx::clamp(aspect, Narrowest, 1);
}

float SkyViewerScript::FieldOfView() {
    return cameraManager->MainCamera->FieldOfView();
}

double SkyViewerScript::Near() {
    return cameraManager->MainCamera->Near();
}

double SkyViewerScript::Far() {
    return cameraManager->MainCamera->Far();
}

float SkyViewerScript::Height() {
    return static_cast<float>(cameraManager->MainCamera->PixelHeight());
}

float SkyViewerScript::UniversalHeight() {
    const Engine::Camera& camera = *cameraManager->MainCamera;
    return static_cast<float>(std::max(camera.PixelHeight(), camera.PixelWidth()));
}

Vector3D SkyViewerScript::WorldToScreenCenteredPoint(const Vector3D& world) {
    const Vector3D p = QuaternionD::Inverse(rotation_) * world;
    if (!(p.z > 0))
        return {0, 0, -1};
    const double scale = Engine::Screen::Height() * 0.5 / tan_ / p.z;
    return {p.x * scale, p.y * scale, 1};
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
        cameraManager->NoAnimation = true;
        try {
            jump();
        } catch (...) {
            // The picture must not stay black.
            Engine::Log::CurrentException("SkyViewerScript");
        }
    };
    const auto onFadeOut = [=, this](bool finished) {
        Engine::Log::Info(finished ? "FadeOutFinished: True" : "FadeOutFinished: False");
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
    const double end = Engine::Time::Now() + LongestWait;
    co_await Engine::Until([this, end] { return IsFollowedDrawn() || Engine::Time::Now() >= end; });
    // The next jump has begun to darken the picture.
    if (number != jumps_)
        co_return;
    FadeSpaceInAnimated([this](bool finished) {
        Engine::Log::Info(finished ? "FadeInFinished: True" : "FadeInFinished: False");
        cameraManager->NoAnimation = false;
    });
}

bool SkyViewerScript::IsFollowedDrawn() const {
    auto* body = dynamic_cast<SolarObject*>(FollowObject());
    const Sky::SolarSceneObject* shown = body ? SkyCore::solar->GetSolarSceneObject(body) : nullptr;
    return !shown || !shown->surfaceBody || body->IsPoint() || shown->surfaceBody->IsReady();
}

}  // namespace Corvane::Kelvara2
