// Flights between the stages of the follow stack, and the view when no flight runs; the rest of the
// class stands in CameraManager.cpp.

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/core/camera/CameraControl.h"
#include "app/core/camera/CameraManager.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2 {

namespace Log = Engine::Log;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;
using SkyObjectExtensions::Direction;
using SkyObjectExtensions::GetLocalRotation;
using SkyObjectExtensions::GetParent;
using SkyObjectExtensions::IsSolarObjectAtLaunch;
using SkyObjectExtensions::PreflightRequired;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr float StageTime = 2, SameObjectTime = 1;

// The view turns back once the object is this far on its way from the middle to the screen's edge
constexpr double TurnsBack = 0.3;
// Share of the remaining turn that one call takes. At the edge it is (1 - 0.3) * 0.02 = 0.014;
// below 0.35 the product would sink under 0.001, so the least step takes over and the turn doesn't
// stall just before 0.3.
constexpr double TurnBackStep = 0.02, LeastTurnBackStep = 0.001;

constexpr double LeastRoll = 0.02;  // radians by which a landed spacecraft may lean

// The object's own up axis as it stands at the shown time, so it changes while the object turns.
Vector3D Pole(SkyObject& object) {
    return (GetLocalRotation(&object, Sky::ShownJD()) * Vector3D::up).normalized();
}

/// Down on an object's equator, with another object at a side of the screen.
QuaternionD LookDown(SkyObject& object, const SkyObject& aside) {
    // The up direction is perpendicular both to the view and to the line between the objects, so
    // that line runs across the screen and not up or down it. The other object mustn't stand right
    // over the pole, for then the cross product has no direction.
    const Vector3D down = -Pole(object);
    return ViewRotation(down, Vector3D::Cross(down, Direction(object, aside)));
}

/// 0 in the middle half of the screen, 1 from the edge on.
double ShareToEdge(double offset, double screen) {
    // Offsets count from the middle. On a screen 1000 wide, 250 gives 0, 375 gives 0.5, and 500 or
    // more gives 1.
    return MathEx::clamp01((offset - screen / 4) / (screen / 4));
}

}  // namespace

// Both entries need an object, but it may be the same one: then only the distance changes. An old
// stage of -1 counts as inwards, an unchanged stage as outwards. The target distance has to be set
// before either flight is planned, since both planners read it.
void CameraManager::OnZoomChanged(const FollowEntry& previous, const FollowEntry& entry) {
    SkyObject &from = *previous->SkyObj, &to = *entry->SkyObj;
    const int stage = Viewer().ZoomStage(entry), oldStage = Viewer().ZoomStage(previous);
    const bool inwards = oldStage == -1 || oldStage > stage;
    if (logFlight_)
        Log::Info(fmt::format("Fly on zoom from {} ({}) to {} ({}) , flight to {}", from.name,
                              oldStage, to.name, stage, inwards ? "child" : "parent"));
    // The inner stage begins where it is farthest, the outer one where it is nearest.
    targetCameraDistance_ = inwards ? MaxDistance : MinDistance;
    if (inwards)
        FlyInwards(from, to, stage);
    else
        FlyOutwards(from, to);
}

// Three cases, in this order: a turn on the spot before the flight, a mere change of distance at
// the same object, and a direct flight. The first test comes before the comparison of the objects,
// so it also wins when both are the same.
void CameraManager::FlyInwards(SkyObject& from, SkyObject& to, int stage) {
    const double jd = Sky::ShownJD();
    if (PreflightRequired(&to, jd, false)) {
        if (logFlight_)
            Log::Info("Fly to child with preFlight");
        const QuaternionD down = ViewRotation(DownOn(to, jd, jd), Vector3D::up);
        // The turn's share of a half circle serves as the time of the turn: a quarter turn gets
        // 0.5, and a view that already looks down gets 0.
        const double turn = QuaternionD::Angle(Viewer().Rotation(), down) / std::numbers::pi;
        flight_.SetAnimation(&from, &from, cameraDistance_, down,
                             static_cast<float>(std::abs(turn)));
        // The turn above starts and ends at the same object with the distance unchanged; going
        // over to the new object is left to this arrival.
        PlanArrival(from, to, ArrivalView(to, jd, jd), StageTime);
        return;
    }
    if (logFlight_)
        Log::Info("Fly to child directly");
    if (&from == &to) {
        flight_.SetAnimation(&from, &from, targetCameraDistance_, {}, SameObjectTime);
        return;
    }
    const SkyObject* selected = SkyCore::selection->SelectedObject();
    // With nothing selected the cast gives null, so the flight takes the ordinary view along the
    // line between the two objects.
    const bool besideMission = stage == 1 && dynamic_cast<const Sky::MissionSolarObject*>(selected);
    flight_.SetAnimation(
        &from, &to, targetCameraDistance_,
        besideMission ? LookDown(to, *selected) : ViewRotation(Direction(from, to), Pole(from)),
        StageTime);
}

// Mirrors the inward flight, but asks the object being left whether it needs a special view, and
// does everything in a single animation.
void CameraManager::FlyOutwards(SkyObject& from, SkyObject& to) {
    const double jd = Sky::ShownJD();
    if (PreflightRequired(&from, jd, false)) {
        Vector3D down = -Pole(from);
        // The parent matters only at launch. If its line to the object lies more than 60 degrees
        // off the pole's axis (a cosine below 0.5, whatever its sign), the view goes along that
        // line; nearer to the axis the look down the pole stays.
        const SkyObject* parent = IsSolarObjectAtLaunch(&from, jd) ? GetParent(&from, jd) : nullptr;
        if (parent && std::abs(Vector3D::Dot(down, Direction(*parent, from))) < 0.5)
            down = Direction(from, *parent);
        flight_.SetAnimation(&from, &to, targetCameraDistance_, ViewRotation(down, Vector3D::up),
                             StageTime);
    } else if (&from == &to) {
        flight_.SetAnimation(&from, &from, targetCameraDistance_, {}, SameObjectTime);
    } else {
        if (logFlight_ && &to == Sky::Objects::sun() && from.type() == Sky::SkyObjectType::Star)
            Log::Info("Flight on zoom from star to sun occurs here");
        // The object left behind ends up at a side of the screen, seen from above the new one.
        flight_.SetAnimation(&from, &to, targetCameraDistance_, LookDown(to, from), StageTime);
    }
}

// Tries the finger's turn on a copy of the view first, measures where the object would then stand,
// and only then decides how much of the turn to accept. The order at the end matters: the extra
// rotation is derived from the rotation just set, and standing upright reads that extra rotation.
void CameraManager::AutoRotation(SkyObject& object) {
    SkyViewerScript& viewer = Viewer();
    const QuaternionD byFinger = cameraControl->ExtRotation();
    const QuaternionD wanted = byFinger * viewer.Rotation();
    const Vector3D toObject = (object.position - viewer.Position()).normalized();
    const Vector3D screen = MathEx::WorldToScreenCenteredPoint(toObject, wanted, viewer.Tan());
    const double radius = viewer.PixelSize(object) / 2;
    // Counts from the near rim of the object's disc, not from its centre: with a radius of 100, an
    // offset of 300 counts as 200, and a disc that covers the middle counts as 0.
    const auto beyond = [&](double offset) { return std::max(std::abs(offset) - radius, 0.0); };
    // Behind the camera the projected point says nothing about the distance to the edge, so the
    // object counts as fully outside.
    const double toEdge = screen.z < 0
                              ? 1
                              : std::max(ShareToEdge(beyond(screen.x), Engine::Screen::Width()),
                                         ShareToEdge(beyond(screen.y), Engine::Screen::Height()));
    // A touching finger is never worked against; the view turns back only after it has let go.
    if (toEdge > TurnsBack && !cameraControl->touched) {
        const double share = std::max(LeastTurnBackStep, (toEdge - TurnsBack) * TurnBackStep);
        viewer.SetRotation(QuaternionD::Slerp(wanted, ViewRotation(toObject, viewer.Up()), share));
    } else {
        // The nearer the object comes to the edge, the less of the finger's turn is taken: at 0.2
        // four fifths, at 1 none.
        viewer.SetRotation(QuaternionD::Slerp(QuaternionD::identity, byFinger, 1 - toEdge) *
                           viewer.Rotation());
    }
    UpdateExtRotation(object);
    if (SkyObjectExtensions::IsStationar(&object))
        StandUpright(object);
}

// Holds how far the view looks past the object: identity when the object is in the middle. Its
// inverse therefore leads from the present view back to one straight at the object.
void CameraManager::UpdateExtRotation(const SkyObject& object) {
    SkyViewerScript& viewer = Viewer();
    viewer.SetExtRotation(QuaternionD::FromToRotation(
        (object.position - viewer.Position()).normalized(), viewer.Forward()));
}

void CameraManager::StandUpright(SkyObject& object) {
    constexpr double LargestRoll = 0.05, RollStep = 0.1;  // radians; share in a frame
    SkyViewerScript& viewer = Viewer();
    // Takes out the extra rotation, and with it the tilt added by an earlier call, which would
    // otherwise add up from frame to frame.
    const QuaternionD straight =
        (QuaternionD::Inverse(viewer.ExtRotation()) * viewer.Rotation()).normalized();
    const Vector3D forward = straight * Vector3D::forward, zenith = Pole(object);
    // The part of the pole's direction that lies across the view, which is where the top of the
    // screen should point. The view mustn't run along the pole, or nothing is left to normalise.
    const Vector3D up = (zenith - Vector3D::Dot(forward, zenith) * forward).normalized();
    const QuaternionD roll = QuaternionD::FromToRotation(straight * Vector3D::up, up);
    Vector3D axis;
    double angle = 0;
    roll.GetAxisAngleAbs(axis, angle);
    if (angle <= LeastRoll)
        return;
    // After a landing the horizon comes gently to its place.
    const double step = angle > LargestRoll ? RollStep : 1;
    // A roll of 0.2 shrinks by a tenth in each call, to 0.18, 0.162 and so on; once it is at most
    // 0.05 the whole rest goes in one step.
    const QuaternionD upright =
        (QuaternionD::AngleAxis(step * angle, axis) * straight).normalized();
    // The tilt moves the object out of the middle, so the extra rotation must be renewed
    // afterwards.
    viewer.SetRotation(QuaternionD::AngleAxis(LandedTilt, upright * Vector3D::right) * upright);
    UpdateExtRotation(object);
}

}  // namespace Corvane::Kelvara2
