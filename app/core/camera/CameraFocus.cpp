// Flights to what was selected; the rest of the class stands in CameraManager.cpp.

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/core/camera/CameraManager.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/Projection.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

namespace Log = Engine::Log;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using SkyObjectExtensions::Direction;
using SkyObjectExtensions::GetLocalRotation;
using SkyObjectExtensions::GetParent;
using SkyObjectExtensions::IsSolarObjectAtLaunch;
using SkyObjectExtensions::IsStationar;
using SkyObjectExtensions::IsStationarSolarObject;
using SkyObjectExtensions::PreflightRequired;

namespace {

constexpr float LegTime = 3, OpeningTime = 3, InteriorTime = 1;

// Share of the screen's shorter side that a landed object fills on arrival, and a parent on the way
constexpr double LandedSize = 0.5, ParentSize = 0.5;

constexpr double FacesAway = 0.8;  // cosine: a rocket that stands upright

// Between the solar system and the stars, and from star to star
constexpr double LeaveSunDistance = 2e7, LeaveStarDistance = 1e4;
constexpr float LeaveSunTime = 1, LeaveStarTime = 0.5f;

bool IsStar(const SkyObject& object) {
    return object.type() == SkyObjectType::Star;
}

/// Away from the ground from which a spacecraft starts or over which it flies low; else none.
std::optional<Vector3D> ZenithOf(SkyObject& object, double jd) {
    if (!IsSolarObjectAtLaunch(&object, jd) && !SkyObjectExtensions::IsNearGround(&object, jd))
        return std::nullopt;
    // Not by the bodies' places in the scene, which may still be those of another date.
    return static_cast<Sky::SolarObject&>(object).baseObject->GetEclipticPosition(jd).normalized();
}

}  // namespace

QuaternionD CameraManager::ArrivalView(SkyObject& object, double jd, double launchJD) {
    const QuaternionD rotation = GetLocalRotation(&object, jd);
    const Vector3D forward = rotation * Vector3D::forward, up = rotation * Vector3D::up;
    const std::optional<Vector3D> zenith = ZenithOf(object, launchJD);
    if (!zenith)
        return ViewRotation((0.8 * forward - 0.2 * up).normalized(), up);

    // From above, whether it climbs, falls or flies along the ground
    const double climb = Vector3D::Dot(forward, *zenith);
    if (climb > FacesAway)  // The horizon comes up from below when the rocket leans over.
        return ViewRotation(-forward.normalized(), up.normalized());
    const Vector3D& course = climb < -FacesAway ? up : forward;
    const Vector3D ahead = (course - Vector3D::Dot(course, *zenith) * *zenith).normalized();
    return ViewRotation((0.8 * ahead - 0.2 * *zenith).normalized(), *zenith);
}

Vector3D CameraManager::DownOn(SkyObject& object, double jd, double launchJD) {
    const std::optional<Vector3D> zenith = ZenithOf(object, launchJD);
    return -zenith.value_or((GetLocalRotation(&object, jd) * Vector3D::up).normalized());
}

void CameraManager::PlanArrival(SkyObject& from, SkyObject& to, const QuaternionD& view,
                                float time) {
    if (!IsStationar(&to)) {
        flight_.SetAnimation(&from, &to, targetCameraDistance_, view, time);
        return;
    }
    const QuaternionD tilt = QuaternionD::AngleAxis(LandedTilt, view * Vector3D::right);
    flight_.SetAnimation(&from, &to, targetCameraDistance_, tilt * view, time);
    flight_.SetFinalExtRotation(tilt);
}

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
    void Trace(const char* line) const {
        if (camera_.logFlight_)
            Log::Error(line);
    }

    CameraManager& camera_;
    SkyViewerScript& viewer_;
    SkyObject &from_, &to_;
    SkyObject* at_;
    double jd_, targetJD_;
    bool onScreen_;
    Rotation lookDown_;  // on the target, when it has to be approached from above
};

void CameraManager::ChangeCameraOnUpdateFollowObject(const FollowEntry& previous,
                                                     const FollowEntry& entry, bool onSelection) {
    SkyObject& object = *entry->SkyObj;
    if (NoAnimation)
        flight_.StopAnimation();
    screenTouched_ = false;
    UpdateCameraDistances(entry, false);
    relativePosition_ = DirectionFrom(object);
    if (!onSelection) {
        OnZoomChanged(previous, entry);
    } else {
        const bool isLanded = IsStationarSolarObject(&object, Sky::ShownJD());
        targetCameraDistance_ =
            Fill(Viewer().SurfaceRadius(object), isLanded ? LandedSize : ArrivalSize);
        if (previous)
            FocusRoute(*this, *previous->SkyObj, object).Plan();
        else
            flight_.SetAnimation(nullptr, &object, targetCameraDistance_, {}, OpeningTime);
    }
    TuneFlightFinalizer(onSelection);
}

double CameraManager::FocusRoute::TargetJD() const {
    const auto& time = SkyCore::selection->targetSelectTime;
    return time ? time->TargetJD(&to_) : jd_;
}

bool CameraManager::FocusRoute::IsOnScreen() const {
    if (SkyCore::selection->SelectedByClick())
        return true;
    if (!viewer_.GetRealVisibility(to_))
        return false;
    const Vector3D p = FastWorldToScreenPoint(to_.position - viewer_.Position(), viewer_.Rotation(),
                                              viewer_.Tan());
    const int halfWidth = Engine::Screen::Width() / 2, halfHeight = Engine::Screen::Height() / 2;
    return p.z > 0 && std::abs(p.x - halfWidth) < halfWidth &&
           std::abs(p.y - halfHeight) < halfHeight;
}

void CameraManager::FocusRoute::Plan() {
    Log::Info(fmt::format("OnfocusChanged: {} -> {}", jd_, targetJD_));
    LeavePrevious();
    double distance = camera_.targetCameraDistance_;
    SkyObject& end = PrepareTarget(distance);
    SkyObject* middle =
        onScreen_ ? at_
                  : SkyObjectExtensions::GetCommonParentWithDifferentJD(at_, &end, jd_, targetJD_);
    if (!middle) {
        FlyAmongStars();
        return;
    }
    if (at_ == &end)
        StayAtObject(distance);
    else
        FlyThrough(*middle, end, distance);
    if (at_ != &to_)
        Arrive();
}

void CameraManager::FocusRoute::LeavePrevious() {
    SkyObject* parent = GetParent(&from_, jd_);
    if (&from_ == &to_ || !parent || !PreflightRequired(&from_, jd_, onScreen_))
        return;
    const Vector3D down = -(GetLocalRotation(&from_, jd_) * Vector3D::up).normalized();
    // In the plane of the present view, so that the camera rolls as little as can be.
    const Vector3D forward = viewer_.Forward(), up = viewer_.Up();
    const double wanted = Vector3D::Dot(Vector3D::up, down);
    const double forwardDown = Vector3D::Dot(forward, down), upDown = Vector3D::Dot(up, down);
    constexpr double Across = 1e-9;
    Vector3D hint = forward;
    if (std::abs(forwardDown) >= Across)
        hint = up + (wanted - upDown) / forwardDown * forward;
    else if (std::abs(upDown) >= Across)
        hint = forward + (wanted - forwardDown) / upDown * up;
    Trace("FlightAnimation 1");
    Leg(from_, *parent, Fill(*parent, ParentSize), ViewRotation(down, hint));
    at_ = parent;
}

Sky::SkyObject& CameraManager::FocusRoute::PrepareTarget(double& distance) {
    SkyObject* parent = GetParent(&to_, targetJD_);
    if (at_ == &to_ || !parent || !PreflightRequired(&to_, targetJD_, false))
        return to_;
    const QuaternionD rotation = GetLocalRotation(&to_, targetJD_);
    Trace("Calculate rotation for to-preflight");
    lookDown_ = ViewRotation(DownOn(to_, targetJD_, targetJD_), rotation * Vector3D::forward);
    distance = Fill(*parent, ParentSize);
    return *parent;
}

void CameraManager::FocusRoute::StayAtObject(double distance) {
    Trace("Same object flight");
    if (PreflightRequired(at_, targetJD_, false)) {
        Trace("Same object flight with preflight");
        const QuaternionD rotation = GetLocalRotation(&to_, targetJD_);
        const Vector3D up = rotation * Vector3D::up;
        lookDown_ =
            ViewRotation((0.8 * (rotation * Vector3D::forward) - 0.2 * up).normalized(), up);
    }
    if (onScreen_ && at_ != &to_)
        return;
    Trace("FlightAnimation 2");
    Leg(*at_, *at_, distance, lookDown_);
}

void CameraManager::FocusRoute::FlyThrough(SkyObject& middle, SkyObject& end, double distance) {
    const Vector3D down = -(GetLocalRotation(&middle, targetJD_) * Vector3D::up).normalized();
    if (!onScreen_)
        FlyOver(middle, end, down);
    if (lookDown_) {
        if (onScreen_)
            return;
        Trace("FlightAnimation 4");
        Leg(*at_, end, distance, lookDown_);
    } else {
        const Vector3D forward = &end == at_ ? Direction(end, from_) : Direction(*at_, end);
        Trace("FlightAnimation 5");
        Leg(*at_, end, distance, ViewRotation(forward, -down));
    }
    at_ = &end;
}

void CameraManager::FocusRoute::FlyOver(SkyObject& middle, const SkyObject& end,
                                        const Vector3D& down) {
    // The orrery may not have brought the moons out yet.
    const double reach = std::max({Vector3D::Distance(at_->position, middle.position),
                                   Vector3D::Distance(end.position, middle.position),
                                   viewer_.SurfaceRadius(middle)});
    const Vector3D between = (Direction(middle, to_) + Direction(middle, *at_)).normalized();
    Trace("FlightAnimation 3");
    Leg(*at_, middle, camera_.Fill(reach, camera_.maxOrbitSizeCoef_), ViewRotation(down, between));
    camera_.flight_.SetAnimationEndAction([target = &to_] {
        auto& time = SkyCore::selection->targetSelectTime;
        if (!time)
            return;
        std::exchange(time, std::nullopt)->Select(target);
        Log::Info("SET SELECTED TIME");
    });
    at_ = &middle;
}

void CameraManager::FocusRoute::Arrive() {
    // What was tapped and floats freely is approached as the camera sees it.
    const bool keepsView = onScreen_ && lookDown_ && !PreflightRequired(&to_, targetJD_, true);
    if (keepsView)
        Trace(("Set target quaternion to NULL, flyTo = " + to_.name).c_str());
    Trace("FlightAnimation 6");
    if (keepsView)
        Leg(*at_, to_, camera_.targetCameraDistance_, {});
    else
        camera_.PlanArrival(*at_, to_, ArrivalView(to_, targetJD_, targetJD_), LegTime);
}

void CameraManager::FocusRoute::FlyAmongStars() {
    SkyObject* sun = Objects::sun();
    const bool fromStar = IsStar(from_), toStar = IsStar(to_);
    SkyObject& via = fromStar == toStar ? from_ : *sun;
    const float time = fromStar == toStar ? LeaveStarTime : LeaveSunTime;
    if (!(fromStar && toStar)) {
        if (camera_.logFlight_)
            Log::Info("flight not between stars " + from_.Title() + " -> " + via.Title());
        Leg(from_, via, fromStar == toStar ? LeaveStarDistance : LeaveSunDistance, {}, time);
    }
    if (!toStar) {
        ArriveFromStars(via, time);
        return;
    }
    const QuaternionD look =
        ViewRotation((to_.position - viewer_.Position()).normalized(), Vector3D::up);
    const double turn = QuaternionD::Angle(viewer_.Rotation(), look) / std::numbers::pi;
    if (camera_.logFlight_)
        Log::Info("flight from " + via.Title() + " to " + to_.Title());
    Leg(via, to_, camera_.targetCameraDistance_, look,
        std::max(0.5f, static_cast<float>(std::abs(turn))));
    if (camera_.logFlight_)
        Log::Info("flight zoom to " + to_.Title());
}

void CameraManager::FocusRoute::ArriveFromStars(SkyObject& via, float time) {
    SkyObject* parent = GetParent(&to_, targetJD_);
    if (!parent || !PreflightRequired(&to_, targetJD_, false)) {
        Leg(via, to_, camera_.targetCameraDistance_, {});
        return;
    }
    Leg(via, *parent, Fill(*parent, ParentSize),
        ViewRotation(DownOn(to_, targetJD_, targetJD_), Vector3D::up));
    camera_.PlanArrival(*parent, to_, ArrivalView(to_, targetJD_, jd_), time);
}

// The interior view of the information panel

void CameraManager::OnInfoModeChanged(const std::string& mode, Sky::IInfoObject* infoObject) {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    openedBody_ = nullptr;
    if (mode != "Interior" || !selected || dynamic_cast<SkyObject*>(infoObject) != selected)
        return;
    openedBody_ = selected;
    SkyObject* followed = Viewer().FollowObject();
    Viewer().ResetFollowStack();
    UpdateCameraDistances(Viewer().FollowTaggedObject(), true);

    // As the body will stand when the camera arrives: time runs fast enough to see it spin.
    const double arrivalJD = Sky::ShownJD() + InteriorTime * Sky::TimeManager::Instance().JDspeed();
    const QuaternionD rotation = GetLocalRotation(selected, arrivalJD);
    const auto turn = [&](double degrees, const Vector3D& axis) {
        return QuaternionD::AngleAxis(degrees * Deg2Rad, rotation * axis);
    };
    const QuaternionD view = selected->tag() == "Santa"
                                 ? turn(-90, Vector3D::left) * turn(180, Vector3D::up) * rotation
                                 : turn(20, Vector3D::up) * turn(-40, Vector3D::right) * rotation;
    targetCameraDistance_ = Fill(Viewer().SurfaceRadius(*selected), ArrivalSize);
    flight_.SetAnimation(followed, selected, targetCameraDistance_, view, InteriorTime);
    TuneFlightFinalizer(false);
}

}  // namespace Corvane::Kelvara2
