/*
 * Moves the camera around the followed object, frame by frame, and plans the flights when that
 * object changes. In flight the pose comes from flight_; otherwise it is built from zoom_.Distance
 * and relativePosition_, the unit direction from the object to the camera, which finger, orbit and
 * ground rules turn. Both ways write the pose to the viewer, and PlaceCamera then hands the
 * position to the engine camera and fits the near plane. Changes of goal set the limits first,
 * since the target distances and routes depend on them. prevJD_ has to keep up with the shown
 * date, because the step between frames turns the camera along with the object.
 */
#include "app/core/camera/CameraManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "app/core/camera/AutoRotation.h"
#include "app/core/camera/CameraControl.h"
#include "app/core/camera/FlightFrame.h"
#include "app/core/camera/FocusRoute.h"
#include "app/core/camera/GroundView.h"
#include "app/core/camera/StageRoute.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"

ENGINE_REGISTER(Corvane::Kelvara2::CameraManager, "CameraManager")

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObjectType;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double Pi = std::numbers::pi;
constexpr float OpeningTime = 3, InteriorTime = 1;  // seconds

}  // namespace

void CameraManager::Describe(Engine::ClassBuilder<CameraManager>& c) {
    using M = CameraManager;
    c.FrameOrder(-780);
    c.Field("NoAnimation", &M::NoAnimation).Field("mouseEnabled", &M::mouseEnabled);
    c.Field("lens", &M::lens).Field("limits", &M::limits);
    c.Field("logFlight", &M::logFlight_);
}

CameraManager::CameraManager() : flight_(*this) {}

void CameraManager::OnCreate() {
    // The flight can also report a new pose by itself, outside the call in OnFrame; the viewer
    // then takes it over at once.
    flightHandler_ = flight_.flightUpdated.Add([this] { FollowFlight(); });
    lens.UpdateFOV();
    cameraControl = CameraControl::Init();
    // Reads the distance anew at each call, so the control works with the present zoom and not
    // with the one at creation.
    cameraControl->CameraDistanceFunc = [this] { return zoom_.Distance; };
    infoModeHandler_ = SceneLinks::Current().InfoModeChanged.Add(
        [this](const std::string& mode, Sky::IInfoObject* object) {
            OnInfoModeChanged(mode, object);
        });
}

SkyViewerScript& CameraManager::Viewer() const {
    return *SkyCore::skyViewer;
}

Vector3D CameraManager::CameraPosition() {
    return Viewer().Position();
}

QuaternionD CameraManager::CameraRotation() {
    return Viewer().Rotation();
}

QuaternionD CameraManager::CameraExtRotation() {
    return Viewer().ExtRotation();
}

// With an entry, the limits are first computed for it; without one, the present limits stay the
// base. Around a selected spacecraft its own range then replaces them. withRecalc moves the
// distances along, and is left off where the caller sets the distance itself.
void CameraManager::UpdateCameraDistances(const FollowEntry& newEntry, bool withRecalc) {
    if (newEntry)
        limits.Set({limits.CalculateMinDistance(newEntry), limits.CalculateMaxDistance(newEntry)});
    const std::optional<CameraLimits::Range> around =
        limits.AroundSpacecraft(newEntry ? newEntry : Viewer().FollowTaggedObject());
    if (!around)
        return;
    if (withRecalc) {
        // Both distances are carried while limits still holds the old range; after Set the old
        // range would be gone and nothing would move.
        zoom_.Distance = limits.CarryOver(zoom_.Distance, *around);
        zoom_.TargetDistance = limits.CarryOver(zoom_.TargetDistance, *around);
    }
    limits.Set(*around);
}

// The frame

void CameraManager::OnFrame() {
    SkyObject* followed = Viewer().FollowObject();
    if (!followed)
        return;
    const bool flying = Flying();
    // A screen turned during a flight is not lost: shorterShare_ keeps its old value until the
    // first frame after the flight, which then sees the difference.
    if (!flying)
        FitToScreen();
    // Asked in each frame because the range around a spacecraft follows its orbit. If the range is
    // unchanged, the distances stay as they are.
    UpdateCameraDistances(nullptr, true);
    curJD_ = Sky::ShownJD();
    deltaJD_ = curJD_ - prevJD_;
    // Cleared first, so that a stage change asked for by the zoom counts for one frame and none is
    // left over in flight.
    Viewer().followStageDelta = 0;
    if (flying) {
        FollowFlight();
    } else {
        Viewer().followStageDelta = zoom_.Update(*cameraControl, limits);
        if (SkyObjectExtensions::IsConstellation(followed)) {
            LookAround(*followed);
        } else {
            MoveAround(*followed);
            AutoRotation(Viewer(), *cameraControl, *followed);
        }
        // Runs after MoveAround, whose pose it corrects. A touch, or LookPastSun having nothing
        // left to do, ends it until the orrery changes again.
        sunMayCover_ = sunMayCover_ && !cameraControl->Busy() && LookPastSun(*followed);
    }
    // Kept up in flight too, or the first frame after landing would turn the camera by all the
    // days that passed meanwhile.
    prevJD_ = curJD_;
    flight_.Update();
    UpdateMouseControl();
    // Comes last, because the steps before it may still change the viewer's pose.
    PlaceCamera();
}

// Fill divides by ShorterTan, so a body keeps its share only if the distance grows as the shorter
// side shrinks. When the share falls from 1 to 0.5, the target distance is doubled. A zero old
// share means nothing to compare with, and the solar and star views have limits that do not depend
// on the screen.
void CameraManager::FitToScreen() {
    const double share = Viewer().ShorterTan() / Viewer().Tan();
    const double old = std::exchange(shorterShare_, share);
    const FollowEntry& entry = Viewer().FollowTaggedObject();
    if (std::abs(old - share) < 1e-6 || old == 0 || entry->Tag == TaggedSkyObject::Solar ||
        entry->Tag == TaggedSkyObject::Star)
        return;
    // The screen was turned: the body glides to its old share of it.
    UpdateCameraDistances(entry, false);
    zoom_.ScaleTarget(old / share);
}

// Asks Flying() again instead of using OnFrame's earlier answer, since flight_.Update() may have
// ended the flight in between. InitialFlight() lets the finger through even while flying.
void CameraManager::UpdateMouseControl() {
    // Already in the frame of the arrival, so that a finger that waits for it is not lost.
    const bool enabled = mouseEnabled && (!Flying() || SkyCore::Instance->InitialFlight());
    cameraControl->SetMouseControl(enabled);
    // The dispatcher forgets the control without telling it that the finger is gone.
    if (!enabled)
        cameraControl->Release();
}

// The extra rotation turns the look but must not move the camera, so it is taken out again before
// the place is computed. For a landing planned as tilt * view with the extra rotation tilt, the
// inverse leaves view * forward: the camera stands where the untilted view puts it, and looks off
// its goal by the tilt. An object has to be followed here.
void CameraManager::FollowFlight() {
    const QuaternionD rotation = flight_.LookRotation(), extRotation = flight_.LookExtRotation();
    zoom_.Distance = flight_.LookDistance();
    const Vector3D toObject = QuaternionD::Inverse(extRotation) * rotation * Vector3D::forward;
    Viewer().SetPosition(flight_.LookPoint() - toObject * zoom_.Distance);
    Viewer().SetRotation(rotation);
    Viewer().SetExtRotation(extRotation);
    // Measured from the followed object and not from the look point, so that MoveAround can go on
    // from the very place where the flight ends.
    relativePosition_ = DirectionFrom(*Viewer().FollowObject());
}

Vector3D CameraManager::DirectionFrom(const SkyObject& object) const {
    const Vector3D offset = Viewer().Position() - object.position;
    // In the object's very centre: backwards.
    return offset.sqrMagnitude() > 0 ? offset.normalized() : -Viewer().Forward();
}

// Gathers one turn from the object's own motion, then the finger, then the ground rules, and
// applies it to both the direction and the viewer's rotation. Turning only one of them would let
// the object slide across the screen. Each ground rule gets the direction that the turn so far
// would give, so their order matters.
void CameraManager::MoveAround(SkyObject& object) {
    const QuaternionD byFinger = cameraControl->MainRotation();
    const QuaternionD ownMotion = OwnMotion(object);
    const bool atLaunch = SkyObjectExtensions::IsSolarObjectAtLaunch(&object, curJD_);
    const bool onGround = SkyObjectExtensions::IsStationarSolarObject(&object, curJD_);
    QuaternionD turn = byFinger * ownMotion;
    if (onGround || atLaunch) {
        const Vector3D zenith = GroundView::Zenith(object, curJD_, atLaunch);
        const Vector3D from = ownMotion * relativePosition_;
        // On the ground the finger's turn is replaced by one that GroundView works out from the
        // directions before and after it. The own motion is already in `from`, so it is multiplied
        // in once, at the right end.
        if (onGround)
            turn = GroundView::Turn(from, byFinger * from, zenith) * ownMotion;
        const Vector3D wanted = (turn * relativePosition_).normalized();
        turn = GroundView::KeepOverHorizon(wanted, zenith, atLaunch, cameraControl->Busy()) * turn;
    }
    turn = GroundView::KeepOutOfGround(object, curJD_, (turn * relativePosition_).normalized(),
                                       zoom_.Distance, Viewer()) *
           turn;
    // Normalized in each frame, or rounding errors would pile up and slowly change the distance.
    relativePosition_ = (turn * relativePosition_).normalized();
    Viewer().SetPosition(object.position + relativePosition_ * zoom_.Distance);
    Viewer().SetRotation(turn * Viewer().Rotation());
}

// The view is turned first and the camera then set back along it, so the place stays straight
// ahead. The extra rotation is cleared before Forward() is read; a tilt left from a flight would
// otherwise shift the camera.
void CameraManager::LookAround(const SkyObject& place) {
    Viewer().SetRotation(cameraControl->ExtRotation() * Viewer().Rotation());
    Viewer().SetExtRotation(QuaternionD::identity);
    relativePosition_ = -Viewer().Forward();
    Viewer().SetPosition(place.position + relativePosition_ * zoom_.Distance);
}

// How far the object has moved round its centre since the last frame, as a turn that takes the
// camera along. Identity means that the camera keeps its direction: for objects without a
// trajectory or period, and while time stands still.
QuaternionD CameraManager::OwnMotion(SkyObject& object) const {
    auto* body = dynamic_cast<SolarObject*>(&object);
    if (!body || deltaJD_ == 0)
        return QuaternionD::identity;
    // An opened planet keeps its opening towards the viewer.
    if (body == openedBody_)
        return FrameTurn(*body, prevJD_, curJD_).rotation;
    if (!body->TrajectoryObject)
        return QuaternionD::identity;
    Sky::ITrajectoryObject& way = *body->TrajectoryObject;
    const double period = way.TrajectoryPeriod(curJD_);
    if (period == 0)
        return QuaternionD::identity;
    if (dynamic_cast<Sky::MissionSolarObject*>(body))
        return TurnOfFlight(*body, prevJD_, curJD_);
    // The orbit's axis is found from two places a thousandth of a period apart, and the turn runs
    // at an even rate. With a period of 360 days, a step of 2 days gives 2 degrees, or about 0.035
    // radians; a negative step turns back.
    const Vector3D from = way.TrajectoryPosition(curJD_, false);
    const Vector3D to = way.TrajectoryPosition(curJD_ + period / 1000, false);
    return QuaternionD::AngleAxis(2 * Pi * deltaJD_ / period, Vector3D::Cross(from, to - from));
}

void CameraManager::PlaceCamera() {
    SkyViewerScript& viewer = Viewer();
    lens.MainCamera->GetNode()->SetLocalPosition(static_cast<Engine::Vector3>(viewer.Position()));
    // What was measured before the camera moved is of no use for those who draw.
    viewer.InvalidateCaches();

    if (SkyObjectExtensions::IsConstellation(viewer.FollowObject())) {
        lens.SetZNear(CameraLens::StartNear);
        return;
    }
    SkyObject* tracked = viewer.TrackedObject();
    double toSurface = zoom_.Distance - viewer.SurfaceRadius(*viewer.FollowObject());
    // Below the surface of the followed object its height says nothing about what is near, so the
    // tracked one is measured.
    if (toSurface < 0 && tracked)
        toSurface = zoom_.Distance - viewer.SurfaceRadius(*tracked);
    // The selected body may be nearer than the followed one and must not be cut open by the near
    // plane. At distance 10 from a followed radius of 1, the height is 9; a selected body 3 away
    // with radius 1 lowers it to 2. The absolute value also serves a camera inside that body.
    if (SkyObject* selected = SkyCore::selection->SelectedObject()) {
        const double distance = Vector3D::Distance(viewer.Position(), selected->position);
        toSurface = std::min(toSurface, std::abs(distance - viewer.SurfaceRadius(*selected)));
    }
    lens.FitToSurface(toSurface);
}

// Flights

void CameraManager::ChangeCameraOnUpdateFollowObject(const FollowEntry& previous,
                                                     const FollowEntry& entry, bool onSelection) {
    SkyObject& object = *entry->SkyObj;
    if (NoAnimation)
        flight_.StopAnimation();
    zoom_.Begin();
    // Before the branches below, because OnZoomChanged takes its target distance from these
    // limits. The distances are not carried over, since a new target is set right after.
    UpdateCameraDistances(entry, false);
    relativePosition_ = DirectionFrom(object);
    if (!onSelection) {
        OnZoomChanged(previous, entry);
    } else {
        zoom_.TargetDistance = CameraLimits::ViewingDistance(object);
        if (previous)
            FocusRoute(*this, *previous->SkyObj, object, zoom_.TargetDistance).Plan();
        else
            flight_.SetAnimation(nullptr, &object, zoom_.TargetDistance, {}, OpeningTime);
    }
    TuneFlightFinalizer(onSelection);
}

// Going from stage 2 to 1 is inwards and ends at MaxDistance; from 0 to 1 is outwards and ends at
// MinDistance. A previous object with stage -1 counts as inwards. Needs a previous entry, unlike a
// selection.
void CameraManager::OnZoomChanged(const FollowEntry& previous, const FollowEntry& entry) {
    SkyObject &from = *previous->SkyObj, &to = *entry->SkyObj;
    const int stage = Viewer().ZoomStage(entry), oldStage = Viewer().ZoomStage(previous);
    const bool inwards = oldStage == -1 || oldStage > stage;
    if (logFlight_)
        Engine::Log::Info(fmt::format("Fly on zoom from {} ({}) to {} ({}) , flight to {}",
                                      from.name, oldStage, to.name, stage,
                                      inwards ? "child" : "parent"));
    // The inner stage begins where it is farthest, the outer one where it is nearest.
    zoom_.TargetDistance = inwards ? limits.MaxDistance : limits.MinDistance;
    StageRoute route(*this, from, to, zoom_.TargetDistance);
    if (inwards)
        route.FlyInwards(stage);
    else
        route.FlyOutwards();
}

// The interior view of the information panel

void CameraManager::OnInfoModeChanged(const std::string& mode, Sky::IInfoObject* infoObject) {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    // Cleared on each change of mode, so OwnMotion stops holding the opening towards the viewer as
    // soon as another view is shown.
    openedBody_ = nullptr;
    if (mode != "Interior" || !selected || dynamic_cast<SkyObject*>(infoObject) != selected)
        return;
    openedBody_ = selected;
    // Taken before the follow stack is reset, since the flight has to start from what was followed
    // until now.
    SkyObject* followed = Viewer().FollowObject();
    Viewer().ResetFollowStack();
    UpdateCameraDistances(Viewer().FollowTaggedObject(), true);

    // As the body will stand when the camera arrives: time runs fast enough to see it spin.
    const double arrivalJD = Sky::ShownJD() + InteriorTime * Sky::TimeManager::Instance().JDspeed();
    const QuaternionD rotation = SkyObjectExtensions::GetLocalRotation(selected, arrivalJD);
    // The axes are the body's own, carried into the scene by its rotation. The turns therefore
    // lean with the body, and the same side is shown however it has spun by then.
    const auto turn = [&](double degrees, const Vector3D& axis) {
        return QuaternionD::AngleAxis(degrees * MathEx::Deg2Rad, rotation * axis);
    };
    const QuaternionD view = selected->tag() == "Santa"
                                 ? turn(-90, Vector3D::left) * turn(180, Vector3D::up) * rotation
                                 : turn(20, Vector3D::up) * turn(-40, Vector3D::right) * rotation;
    zoom_.TargetDistance = CameraLimits::ViewingDistance(*selected);
    flight_.SetAnimation(followed, selected, zoom_.TargetDistance, view, InteriorTime);
    TuneFlightFinalizer(false);
}

// Reactions

std::optional<double> CameraManager::ArrivalDistance(const SkyObject& object) const {
    // Only the last leg counts: passing the object on the way to another goal gives no arrival
    // distance.
    const auto& legs = flight_.Legs();
    return !legs.empty() && legs.back().B == &object ? std::optional(legs.back().DistanceB())
                                                     : std::nullopt;
}

void CameraManager::StopFlight() {
    if (Flying())
        flight_.StopAnimation();
}

// Puts the camera in place without a flight. The optionals are tested, not their values, so a
// distance of 0 still counts as given. Rotation and distance are set before the limits are
// computed and the direction is read from Forward(). Only the far limit cuts the distance; one
// below MinDistance is kept.
void CameraManager::FixCamera(std::optional<double> fixDistance,
                              std::optional<QuaternionD> fixRotation, bool stopAnimation) {
    SkyViewerScript& viewer = Viewer();
    SelectionScript& selection = *SkyCore::selection;
    if (selection.SelectedObject() != selection.PreviousSelectedObject())
        TrajectorySwitch(selection.PreviousSelectedObject(), selection.SelectedObject());
    if (fixRotation)
        viewer.SetRotation(*fixRotation);
    if (fixDistance)
        zoom_.Distance = *fixDistance;
    const bool isFixed = fixDistance || fixRotation || stopAnimation;
    if (isFixed)
        flight_.StopAnimation();
    UpdateCameraDistances(viewer.FollowTaggedObject(), false);
    // No zoom stage fits to a place farther away.
    const bool isTooFar = zoom_.Distance > limits.MaxDistance;
    if (isTooFar)
        zoom_.Distance = limits.MaxDistance;
    // Target and distance are made equal, or the zoom would glide away from the fixed place.
    zoom_.TargetDistance = zoom_.Distance;
    relativePosition_ = -viewer.Forward();
    if (isFixed || isTooFar)
        viewer.SetPosition(viewer.FollowObject()->position + relativePosition_ * zoom_.Distance);
    viewer.InvalidateCaches();
    // A jump of the date must not be taken for a step of time, which would turn the camera in the
    // next frame.
    prevJD_ = Sky::ShownJD();
}

void CameraManager::ChangeCameraOnOrreryProgress(const FollowEntry& entry,
                                                 double previousSurfaceRadius) {
    SkyViewerScript& viewer = Viewer();
    // The object is put back in the middle of the view: the extra rotation goes first, so that
    // Up() no longer contains the flight's tilt.
    if (Flying()) {
        // The flight's last view looked past its goal.
        StopFlight();
        viewer.SetExtRotation({});
        viewer.SetRotation(ViewRotation(-relativePosition_, viewer.Up()));
    }
    viewer.InvalidateCaches();
    SkyObject& object = *entry->SkyObj;
    const double oldDistance = zoom_.Distance;
    // The place between the old limits is taken before they change. At 35 between 10 and 110 it is
    // 0.25, which gives 30 between 20 and 60. A selected body's size wins over this: if its radius
    // doubles, 35 becomes 70 and is then cut to 60.
    const double place = MathEx::clamp01((oldDistance - limits.MinDistance) /
                                         (limits.MaxDistance - limits.MinDistance));
    UpdateCameraDistances(entry, true);
    zoom_.Distance = std::lerp(limits.MinDistance, limits.MaxDistance, place);
    // The selected body keeps its size on the screen.
    if (dynamic_cast<SolarObject*>(&object) && viewer.ZoomStage(entry) == 0 &&
        previousSurfaceRadius > 0)
        zoom_.Distance = oldDistance * viewer.GetSurfaceRadius(&object) / previousSurfaceRadius;
    zoom_.Distance = MathEx::clamp(zoom_.Distance, limits.MinDistance, limits.MaxDistance);
    zoom_.TargetDistance = zoom_.Distance;
    // Sizes and places have changed, so the Sun may now stand between camera and object; OnFrame
    // clears it away step by step.
    sunMayCover_ = true;
    viewer.SetPosition(viewer.FollowObject()->position + relativePosition_ * zoom_.Distance);
}

// Turns the camera aside while the Sun blocks its view of the object, and returns whether to go
// on. Seen from the object, a radius of 3 at distance 6 covers 30 degrees to each side, about
// 0.524 radians. At an angle of 0.2, one step turns by 0.15 * 0.324, about 0.049; the steps shrink
// until less than 0.01 is left. A camera on the near side of the Sun needs nothing.
bool CameraManager::LookPastSun(const SkyObject& object) {
    constexpr double Step = 0.15, Enough = 0.01;
    const SolarObject* sun = Sky::Objects::sun();
    const Vector3D toSun = sun->position - object.position;
    const double distance = toSun.magnitude();
    const double radius = CameraLimits::SunRadius();
    // Also guards the division below: for the Sun itself the distance is 0.
    if (&object == sun || SkyObjectExtensions::IsBeyondPlanets(&object) ||
        zoom_.Distance < distance - radius)
        return false;
    const Vector3D towards = toSun / distance;
    const double needed = std::asin(std::min(1.0, radius / distance));
    const double angle = Vector3D::Angle(relativePosition_, towards);
    if (angle >= needed - Enough)
        return false;
    // Turns away from the Sun along the shortest way. Exactly in line there is no such way, so any
    // side will do and Up() gives the axis.
    Vector3D axis = Vector3D::Cross(towards, relativePosition_);
    if (axis.sqrMagnitude() == 0)
        axis = Viewer().Up();
    const QuaternionD turn = QuaternionD::AngleAxis(Step * (needed - angle), axis);
    relativePosition_ = (turn * relativePosition_).normalized();
    Viewer().SetPosition(object.position + relativePosition_ * zoom_.Distance);
    Viewer().SetRotation(turn * Viewer().Rotation());
    return true;
}

void CameraManager::TuneFlightFinalizer(bool onSelection) {
    // Zooming and the interior view leave the selection as it is, so the shown trajectories stay
    // too.
    if (onSelection)
        TrajectorySwitch(SkyCore::selection->PreviousSelectedObject(),
                         SkyCore::selection->SelectedObject());
    // A leg that is on its way goes on; beginning it anew would throw the camera back.
    if (!flight_.IsPlaying())
        flight_.Start();
    // Not before the flight: a frame at the speed of a far goal's orbit would skip days.
    SkyCore::Instance->UpdateSpeedForCurrentView(false);
}

// Either object may be null. A planet's line stays while orbits are shown in general, since there
// it belongs to the whole picture and not to the selection alone.
void CameraManager::TrajectorySwitch(SkyObject* previous, SkyObject* object) {
    const SceneLinks& links = SceneLinks::Current();
    if (object)
        links.ShowTrajectory(*object);
    const bool keepsLine =
        States::isOrbits && previous && previous->type() == SkyObjectType::Planet;
    if (previous && previous->TrajectoryObject && !keepsLine)
        links.HideTrajectory(*previous->TrajectoryObject);
}

}  // namespace Corvane::Kelvara2
