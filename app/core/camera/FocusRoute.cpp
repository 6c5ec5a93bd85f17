/*
 * Turns a change of the selected object into a chain of camera legs. Plan first lets LeavePrevious
 * climb from the old object, then PrepareTarget settles where the main way ends, and one of the
 * fly or stay methods leads there before Arrive goes down to the target. The steps share at_ and
 * lookDown_ and change them as they go, so their order matters. Galaxies, constellations and
 * objects without a common parent branch off to ways of their own.
 */
#include "app/core/camera/FocusRoute.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/core/camera/ArrivalView.h"
#include "app/core/camera/CameraManager.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/Projection.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

namespace Log = Engine::Log;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using SkyObjectExtensions::Direction;
using SkyObjectExtensions::GetLocalRotation;
using SkyObjectExtensions::GetParent;
using SkyObjectExtensions::IsBeyondPlanets;
using SkyObjectExtensions::IsConstellation;
using SkyObjectExtensions::PreflightRequired;

namespace {

constexpr double ParentSize =
    0.5;  // share of the screen's shorter side that a parent fills on the way

// Between the solar system and the stars, and from star to star
constexpr double LeaveSunDistance = 2e7, LeaveStarDistance = 1e4;
constexpr float LeaveSunTime = 1, LeaveStarTime = 0.5f;

}  // namespace

// TargetJD falls back on jd_, and IsOnScreen reads the camera, the viewer and the target, so the
// members have to stay declared in this order.
FocusRoute::FocusRoute(CameraManager& camera, SkyObject& from, SkyObject& to, double distance)
    : camera_(camera),
      viewer_(*SkyCore::skyViewer),
      from_(from),
      to_(to),
      at_(&from),
      distance_(distance),
      jd_(Sky::ShownJD()),
      targetJD_(TargetJD()),
      onScreen_(IsOnScreen()) {}

void FocusRoute::Leg(SkyObject& from, SkyObject& to, double distance, const Rotation& rotation,
                     float time) {
    camera_.Flight().SetAnimation(&from, &to, distance, rotation, time);
}

double FocusRoute::Fill(SkyObject& object, double share) const {
    return CameraLimits::Fill(viewer_.SurfaceRadius(object), share);
}

void FocusRoute::Trace(const char* line) const {
    if (camera_.LogsFlights())
        Log::Error(line);
}

// Without a pending selection time the flight ends at the date it starts from.
double FocusRoute::TargetJD() const {
    const auto& time = SkyCore::selection->targetSelectTime;
    return time ? time->TargetJD(&to_) : jd_;
}

bool FocusRoute::IsOnScreen() const {
    if (camera_.NoAnimation)  // Behind a fade, and mostly at another date
        return false;
    if (SkyCore::selection->SelectedByClick())
        return true;
    if (!viewer_.GetRealVisibility(to_))
        return false;
    const Vector3D p = FastWorldToScreenPoint(to_.position - viewer_.Position(), viewer_.Rotation(),
                                              viewer_.Tan());
    const int halfWidth = Engine::Screen::Width() / 2, halfHeight = Engine::Screen::Height() / 2;
    // A point behind the camera could also project into the picture, hence the test of z. On a
    // screen 1000 wide, x has to lie strictly between 0 and 1000.
    return p.z > 0 && std::abs(p.x - halfWidth) < halfWidth &&
           std::abs(p.y - halfHeight) < halfHeight;
}

void FocusRoute::Plan() {
    Log::Info(fmt::format("OnfocusChanged: {} -> {}", jd_, targetJD_));
    LeavePrevious();
    if (IsConstellation(&to_) || to_.type() == SkyObjectType::DeepSpace) {
        FlyOutwards();
        return;
    }
    double distance = distance_;
    SkyObject& end = PrepareTarget(distance);
    // With the target on screen the way needs no detour, so the present place serves as the
    // middle. Otherwise null means that no body joins the two places, and the way leads among the
    // stars.
    SkyObject* middle =
        onScreen_ ? at_
                  : SkyObjectExtensions::GetCommonParentWithDifferentJD(at_, &end, jd_, targetJD_);
    if (!middle) {
        FlyAmongStars();
        return;
    }
    // This is also the case after climbing to a parent that the target shares, such as between two
    // spacecraft at one planet.
    if (at_ == &end)
        StayAtObject(distance);
    else
        FlyThrough(*middle, end, distance);
    // Skipped when the main way has ended at the target itself. Where it ended at the parent, or
    // its leg was left out, the last approach is still to come.
    if (at_ != &to_)
        Arrive();
}

void FocusRoute::LeavePrevious() {
    SkyObject* parent = GetParent(&from_, jd_);
    if (&from_ == &to_ || !parent || !PreflightRequired(&from_, jd_, onScreen_))
        return;
    // Down for the old object at its present date. Looking along it from above the parent keeps
    // the view aligned with the place just left.
    const Vector3D down = -(GetLocalRotation(&from_, jd_) * Vector3D::up).normalized();
    // In the plane of the present view, so that the camera rolls as little as can be.
    const Vector3D forward = viewer_.Forward(), up = viewer_.Up();
    // The hint is a mix of up and forward whose share along down equals that of the world's up.
    // With upDown 0.1, wanted 0.7 and forwardDown 0.5 the factor is 1.2, and 0.1 + 1.2 * 0.5 gives
    // 0.7 again.
    const double wanted = Vector3D::Dot(Vector3D::up, down);
    const double forwardDown = Vector3D::Dot(forward, down), upDown = Vector3D::Dot(up, down);
    constexpr double Across = 1e-9;
    Vector3D hint = forward;
    // The divisor must not vanish, so the other vector is scaled if forward lies across down. If
    // both do, forward itself stays as the hint.
    if (std::abs(forwardDown) >= Across)
        hint = up + (wanted - upDown) / forwardDown * forward;
    else if (std::abs(upDown) >= Across)
        hint = forward + (wanted - forwardDown) / upDown * up;
    Trace("FlightAnimation 1");
    Leg(from_, *parent, Fill(*parent, ParentSize), ViewRotation(down, hint));
    at_ = parent;
}

// When the way ends at the parent, this also sets lookDown_ and replaces the caller's distance by
// one that suits the parent. The distance_ of the target stays untouched for Arrive.
Sky::SkyObject& FocusRoute::PrepareTarget(double& distance) {
    SkyObject* parent = GetParent(&to_, targetJD_);
    if (at_ == &to_ || !parent || !PreflightRequired(&to_, targetJD_, false))
        return to_;
    const QuaternionD rotation = GetLocalRotation(&to_, targetJD_);
    Trace("Calculate rotation for to-preflight");
    lookDown_ =
        ViewRotation(ArrivalView::DownOn(to_, targetJD_, targetJD_), rotation * Vector3D::forward);
    distance = Fill(*parent, ParentSize);
    return *parent;
}

// Changes only distance and view, as the main way begins and ends at the same object.
void FocusRoute::StayAtObject(double distance) {
    Trace("Same object flight");
    if (PreflightRequired(at_, targetJD_, false)) {
        Trace("Same object flight with preflight");
        const QuaternionD rotation = GetLocalRotation(&to_, targetJD_);
        const Vector3D up = rotation * Vector3D::up;
        // Looks along the object's forward axis but tilted downwards: 0.2 against 0.8 is about 14
        // degrees.
        lookDown_ =
            ViewRotation((0.8 * (rotation * Vector3D::forward) - 0.2 * up).normalized(), up);
    }
    // Arrive will fly to the visible target directly, so a leg in place would only delay it.
    if (onScreen_ && at_ != &to_)
        return;
    Trace("FlightAnimation 2");
    // A view from above takes precedence. Without one, a camera still at its old object gets no
    // chosen rotation, and one that has climbed to the parent is turned by BackOverDay.
    Leg(*at_, *at_, distance, lookDown_ || at_ == &from_ ? lookDown_ : BackOverDay());
}

/// The view from the spacecraft that the camera has left, turned out of the night.
FocusRoute::Rotation FocusRoute::BackOverDay() const {
    const QuaternionD view = camera_.Flight().LastRotation();
    const Vector3D forward = view * Vector3D::forward;
    // Turning the whole view by the shortest rotation between the two directions carries its up
    // along, so no new up has to be chosen.
    return QuaternionD::FromToRotation(forward, ArrivalView::Turned(*at_, targetJD_, forward)) *
           view;
}

void FocusRoute::FlyThrough(SkyObject& middle, SkyObject& end, double distance) {
    const Vector3D down = -(GetLocalRotation(&middle, targetJD_) * Vector3D::up).normalized();
    if (!onScreen_)
        FlyOver(middle, end, down);
    // A visible target that needs a view from above is left to Arrive: at_ stays where it is, and
    // the approach starts from there.
    if (lookDown_) {
        if (onScreen_)
            return;
        Trace("FlightAnimation 4");
        Leg(*at_, end, distance, lookDown_);
    } else {
        // FlyOver may already have brought the camera to the end. An object has no direction to
        // itself, so the one from the end to the old object is used then.
        const Vector3D forward = &end == at_ ? Direction(end, from_) : Direction(*at_, end);
        Trace("FlightAnimation 5");
        Leg(*at_, end, distance, ViewRotation(ArrivalView::Turned(end, targetJD_, forward), -down));
    }
    at_ = &end;
}

// Shows both places from above their common body, at a distance set by the farther of them or by
// the body's own radius if that is larger.
void FocusRoute::FlyOver(SkyObject& middle, const SkyObject& end, const Vector3D& down) {
    // The orrery may not have brought the moons out yet.
    const double reach = std::max({Vector3D::Distance(at_->position, middle.position),
                                   Vector3D::Distance(end.position, middle.position),
                                   viewer_.SurfaceRadius(middle)});
    // The sum of two unit vectors halves the angle between them: for directions at 0 and 90
    // degrees it points to 45.
    const Vector3D between = (Direction(middle, to_) + Direction(middle, *at_)).normalized();
    Trace("FlightAnimation 3");
    Leg(*at_, middle, camera_.limits.FillWithOrbit(reach), ViewRotation(down, between));
    // The action runs later, so it captures the target's address and not this route, which need
    // not exist any more by then.
    camera_.Flight().SetAnimationEndAction([target = &to_] {
        auto& time = SkyCore::selection->targetSelectTime;
        if (!time)
            return;
        // The pending time is emptied before Select runs, so that a second run of the action finds
        // nothing to apply.
        std::exchange(time, std::nullopt)->Select(target);
        Log::Info("SET SELECTED TIME");
    });
    at_ = &middle;
}

// Uses the target's own distance_, since the distance in Plan may have become that of the parent.
void FocusRoute::Arrive() {
    // What was tapped and floats freely is approached as the camera sees it.
    const bool keepsView = onScreen_ && lookDown_ && !PreflightRequired(&to_, targetJD_, true);
    if (keepsView)
        Trace(("Set target quaternion to NULL, flyTo = " + to_.name).c_str());
    Trace("FlightAnimation 6");
    if (keepsView)
        Leg(*at_, to_, distance_, {});
    else
        ArrivalView::Plan(camera_.Flight(), *at_, to_, distance_,
                          ArrivalView::Of(to_, targetJD_, targetJD_), LegTime);
}

void FocusRoute::FlyOutwards() {
    // Into the solar system and out of it the way leads past the Sun.
    if (IsBeyondPlanets(&from_) != IsBeyondPlanets(&to_)) {
        // Moving at_ to the Sun makes the next leg start there. If both objects lie on the same
        // side, this leg is left out.
        Leg(*at_, *Objects::sun(), LeaveSunDistance, {}, LeaveSunTime);
        at_ = Objects::sun();
    }
    const Vector3D north = Sky::SkyUtils::RaDecToWorld(0, 90);
    // The view follows from the target's real position alone and not from where the camera stands,
    // so it is the same from every start.
    Leg(*at_, to_, distance_, ViewRotation(to_.realPosition.normalized(), north));
}

// A way that crosses between planets and stars passes the Sun. Between two stars there is a single
// leg, and between two nearer objects the camera first draws back from the old one.
void FocusRoute::FlyAmongStars() {
    SkyObject* sun = Objects::sun();
    const bool fromStar = IsBeyondPlanets(&from_), toStar = IsBeyondPlanets(&to_);
    if (IsConstellation(&from_) && !toStar) {
        ArriveFromStars(from_, LegTime);
        return;
    }
    // If both ends are on the same side, the old object stands in for the Sun, and a leg to it
    // changes only the distance.
    SkyObject& via = fromStar == toStar ? from_ : *sun;
    const float time = fromStar == toStar ? LeaveStarTime : LeaveSunTime;
    if (!(fromStar && toStar)) {
        if (camera_.LogsFlights())
            Log::Info("flight not between stars " + from_.Title() + " -> " + via.Title());
        Leg(from_, via, fromStar == toStar ? LeaveStarDistance : LeaveSunDistance, {}, time);
    }
    if (!toStar) {
        ArriveFromStars(via, time);
        return;
    }
    const QuaternionD look =
        ViewRotation((to_.position - viewer_.Position()).normalized(), Vector3D::up);
    // In half turns, used as seconds: a half turn takes 1 second, a quarter turn 0.5, and smaller
    // turns are held at 0.5 as well.
    const double turn = QuaternionD::Angle(viewer_.Rotation(), look) / std::numbers::pi;
    if (camera_.LogsFlights())
        Log::Info("flight from " + via.Title() + " to " + to_.Title());
    Leg(via, to_, distance_, look, std::max(0.5f, static_cast<float>(std::abs(turn))));
    if (camera_.LogsFlights())
        Log::Info("flight zoom to " + to_.Title());
}

// Here time is the duration for the last descent from the parent only. The leg that comes in from
// via takes the default LegTime in both cases.
void FocusRoute::ArriveFromStars(SkyObject& via, float time) {
    SkyObject* parent = GetParent(&to_, targetJD_);
    if (!parent || !PreflightRequired(&to_, targetJD_, false)) {
        Leg(via, to_, distance_,
            ViewRotation(ArrivalView::Turned(to_, targetJD_, viewer_.Forward()), viewer_.Up()));
        return;
    }
    Leg(via, *parent, Fill(*parent, ParentSize),
        ViewRotation(ArrivalView::DownOn(to_, targetJD_, targetJD_), Vector3D::up));
    ArrivalView::Plan(camera_.Flight(), *parent, to_, distance_,
                      ArrivalView::Of(to_, targetJD_, jd_), time);
}

}  // namespace Corvane::Kelvara2
