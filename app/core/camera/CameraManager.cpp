#include "app/core/camera/CameraManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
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
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/BodyId.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyUtils.h"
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

// The whole solar system: nearest and farthest
constexpr double SolarMin = 5e6, SolarMinFromPluto = 9e6, SolarMax = 2e7;
constexpr double OrreryShrinks = 1000;
constexpr double SunInRadii = 1.5;  // with room for the camera

// Shares of the way in a frame
constexpr double RealDistanceRubberStep = 0.6, TargetDistanceRubberStep = 0.4;
// How far a pull goes beyond the limits, and when it asks for the next stage
constexpr double SoftMin = 0.7, SoftMax = 2;
constexpr double PullOut = 1.5, PullIn = 0.9f;
constexpr double WheelPullOut = 1.06, WheelPullIn = 0.97;
constexpr double RestAtLimit = 0.2;  // seconds
constexpr double AtRest = 0.01;

// Share of the screen's shorter side that an object fills on arrival
constexpr double ArrivalSize = 0.7, LandedSize = 0.5;
constexpr float OpeningTime = 3, InteriorTime = 1;  // seconds

// Where the camera turns, beside the free place from which it looks at a constellation
constexpr double FreeDistance = 1;
// From a galaxy: the Sun stays far behind it.
constexpr double DeepSkyMax = 2.5e7;

constexpr float StartNear = 0.1f, LeastNear = 1e-6f, GreatestNear = 10;
constexpr double NearShare = 0.1;  // of the way to the nearest surface

bool IsNearly(double value, double target) {
    return std::abs(value - target) / target < AtRest;
}

}  // namespace

void CameraManager::Describe(Engine::ClassBuilder<CameraManager>& c) {
    using M = CameraManager;
    c.FrameOrder(-780);
    c.Field("NoAnimation", &M::NoAnimation).Field("mouseEnabled", &M::mouseEnabled);
    c.Field("MainCamera", &M::MainCamera).Field("GalaCamera", &M::GalaCamera);
    c.Field("logFlight", &M::logFlight_);
    c.Field("maxObjectSizeCoefForPlanetStage0", &M::maxObjectSizeCoefForPlanetStage0_);
    c.Field("maxObjectSizeCoefForMoonStage0", &M::maxObjectSizeCoefForMoonStage0_);
    c.Field("maxObjectSizeCoefForStage0", &M::maxObjectSizeCoefForStage0_);
    c.Field("minObjectSizeCoefForStage0", &M::minObjectSizeCoefForStage0_);
    c.Field("minObjectSizeCoefForStage0Stationar", &M::minObjectSizeCoefForStage0Stationar_);
    c.Field("maxObjectSizeCoef", &M::maxObjectSizeCoef_);
    c.Field("minObjectSizeCoef", &M::minObjectSizeCoef_);
    c.Field("maxOrbitSizeCoef", &M::maxOrbitSizeCoef_);
    c.Field("minOrbitSizeCoef", &M::minOrbitSizeCoef_);
}

CameraManager::CameraManager() : flight_(*this) {}

void CameraManager::OnCreate() {
    flightHandler_ = flight_.flightUpdated.Add([this] { FollowFlight(); });
    UpdateFOV();
    cameraControl = CameraControl::Init();
    cameraControl->CameraDistanceFunc = [this] { return cameraDistance_; };
    infoModeHandler_ = SceneLinks::Current().InfoModeChanged.Add(
        [this](const std::string& mode, Sky::IInfoObject* object) {
            OnInfoModeChanged(mode, object);
        });
}

SkyViewerScript& CameraManager::Viewer() const {
    return *SkyCore::skyViewer;
}

double CameraManager::Fill(double radius, double share) const {
    return radius / (Viewer().ShorterTan() * share);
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

// The limits of the distance

double CameraManager::CalculateMinDistance(const FollowEntry& entry) {
    SkyObject& object = *entry->SkyObj;
    if (SkyObjectExtensions::IsConstellation(&object))
        return FreeDistance;
    const int stage = Viewer().ZoomStage(entry);
    if (stage > 0) {
        SkyObject& inner = *Viewer().GetObjectForStage(stage - 1)->SkyObj;
        if (entry->Tag == TaggedSkyObject::Solar)
            return (inner.id == Sky::BodyId::Pluto ? SolarMinFromPluto : SolarMin) /
                   (States::isOrreryMode ? OrreryShrinks : 1);
        if (entry->Tag == TaggedSkyObject::Star)
            return DISTANCE_SUN_STAR_MIN;
        const double orbit = Viewer().OrbitRadius(inner);
        return orbit != 0 ? Fill(orbit, maxOrbitSizeCoef_ * 1.3f)
                          : Fill(Viewer().SurfaceRadius(object), maxObjectSizeCoef_ * 0.7f);
    }
    auto* body = dynamic_cast<SolarObject*>(&object);
    const float share = body && body->IsStationaryMission()      ? maxObjectSizeCoef_
                        : &object == Sky::Objects::moon()        ? maxObjectSizeCoefForMoonStage0_
                        : object.type() == SkyObjectType::Planet ? maxObjectSizeCoefForPlanetStage0_
                                                                 : maxObjectSizeCoefForStage0_;
    return Fill((body ? body->modelRadius : 1) * Viewer().SurfaceRadius(object), share);
}

double CameraManager::CalculateMaxDistance(const FollowEntry& entry) {
    SkyObject& object = *entry->SkyObj;
    if (SkyObjectExtensions::IsConstellation(&object))
        return FreeDistance;
    const int stage = Viewer().ZoomStage(entry);
    if (stage > 0) {
        if (entry->Tag == TaggedSkyObject::Solar)
            return SolarMax / (States::isOrreryMode ? OrreryShrinks : 1);
        if (entry->Tag == TaggedSkyObject::Star)
            return DISTANCE_SUN_STAR_MAX;
        const double orbit = Viewer().OrbitRadius(*Viewer().GetObjectForStage(stage - 1)->SkyObj);
        return orbit != 0 ? Fill(orbit, maxOrbitSizeCoef_ * 0.7f)
                          : Fill(Viewer().SurfaceRadius(object), maxObjectSizeCoef_ * 0.3f);
    }
    auto* body = dynamic_cast<SolarObject*>(&object);
    if (const double moons = OutermostMoon(body); moons != 0)
        return std::min(Fill(moons, minOrbitSizeCoef_), RoomBeforeSun(object));
    const double radius = Viewer().SurfaceRadius(object);
    if (object.type() == SkyObjectType::DeepSpace)
        return std::min(Fill(radius, minObjectSizeCoefForStage0_), DeepSkyMax);
    if (object.type() == SkyObjectType::Planet && object.id == Sky::BodyId::Pluto)
        return 8 * Fill(radius, minObjectSizeCoefForStage0_);
    const float share = !dynamic_cast<Sky::MissionSolarObject*>(body) ? minObjectSizeCoefForStage0_
                        : body->IsStationaryMission() ? minObjectSizeCoefForStage0Stationar_
                                                      : minObjectSizeCoef_;
    return std::min(Fill((body ? body->modelRadius : 1) * radius, share), RoomBeforeSun(object));
}

double CameraManager::RoomBeforeSun(SkyObject& object) const {
    constexpr double Unlimited = std::numeric_limits<double>::infinity();
    SolarObject* sun = Sky::Objects::sun();
    // Only the orrery brings planets so near to it.
    if (!States::isOrreryMode || &object == sun || object.type() != SkyObjectType::Planet)
        return Unlimited;
    const double room = Vector3D::Distance(object.position, sun->position) -
                        SunInRadii * Viewer().SurfaceRadius(*sun);
    return room > Fill(Viewer().SurfaceRadius(object), ArrivalSize) ? room : Unlimited;
}

double CameraManager::OutermostMoon(const SolarObject* body) const {
    double farthest = 0;
    for (SolarObject* moon : SkyCore::solar->GetMoons(body)) {
        const double orbit =
            moon->type() == SkyObjectType::Planet ? Viewer().OrbitRadius(*moon) : 0;
        if (std::isfinite(orbit))
            farthest = std::max(farthest, orbit);
    }
    return farthest;
}

void CameraManager::UpdateCameraDistances(const FollowEntry& newEntry, bool withRecalc) {
    if (newEntry) {
        MinDistance = CalculateMinDistance(newEntry);
        MaxDistance = CalculateMaxDistance(newEntry);
    }
    // Around a body that a selected spacecraft belongs to, the limits follow the spacecraft.
    const FollowEntry& entry = newEntry ? newEntry : Viewer().FollowTaggedObject();
    SkyObject* selected = SkyCore::selection->SelectedObject();
    if (!entry || !selected || selected->type() != SkyObjectType::Mission ||
        entry->Tag == TaggedSkyObject::Solar || entry->Tag == TaggedSkyObject::Star ||
        Viewer().ZoomStage(entry) == 0)
        return;
    const double orbit = Viewer().OrbitRadius(*selected);
    const double min = Fill(orbit, maxOrbitSizeCoef_ * 1.3f);
    const double max = Fill(orbit, maxOrbitSizeCoef_ * 0.7f);
    if (withRecalc) {
        const auto carryOver = [&](double distance) {
            if (distance > MaxDistance)
                return max * distance / MaxDistance;
            if (distance < MinDistance)
                return min * distance / MinDistance;
            return MathEx::RemapToRange(distance, MinDistance, MaxDistance, min, max);
        };
        cameraDistance_ = carryOver(cameraDistance_);
        targetCameraDistance_ = carryOver(targetCameraDistance_);
    }
    MinDistance = min;
    MaxDistance = max;
}

// The frame

void CameraManager::OnFrame() {
    SkyObject* followed = Viewer().FollowObject();
    if (!followed)
        return;
    const bool flying = Flying();
    if (cameraControl->Busy() && !flying)
        screenTouched_ = true;
    if (!flying)
        FitToScreen();
    UpdateCameraDistances(nullptr, true);
    curJD_ = Sky::ShownJD();
    deltaJD_ = curJD_ - prevJD_;
    Viewer().followStageDelta = 0;
    if (flying) {
        FollowFlight();
    } else {
        ZoomByFinger();
        LeaveByWheel();
        if (SkyObjectExtensions::IsConstellation(followed)) {
            LookAround(*followed);
        } else {
            MoveAround(*followed);
            AutoRotation(Viewer(), *cameraControl, *followed);
        }
        sunMayCover_ = sunMayCover_ && !cameraControl->Busy() && LookPastSun(*followed);
    }
    prevJD_ = curJD_;
    flight_.Update();
    UpdateMouseControl();
    PlaceCamera();
}

void CameraManager::FitToScreen() {
    const double share = Viewer().ShorterTan() / Viewer().Tan();
    const double old = std::exchange(shorterShare_, share);
    const FollowEntry& entry = Viewer().FollowTaggedObject();
    if (std::abs(old - share) < 1e-6 || old == 0 || entry->Tag == TaggedSkyObject::Solar ||
        entry->Tag == TaggedSkyObject::Star)
        return;
    // The screen was turned: the body glides to its old share of it.
    UpdateCameraDistances(entry, false);
    targetCameraDistance_ *= old / share;
    // Beyond a limit that has just moved, nobody asked for the next stage.
    stageUpAvailable_ = stageDownAvailable_ = false;
}

void CameraManager::UpdateMouseControl() {
    // Already in the frame of the arrival, so that a finger that waits for it is not lost.
    const bool enabled = mouseEnabled && (!Flying() || SkyCore::Instance->InitialFlight());
    cameraControl->SetMouseControl(enabled);
    // The dispatcher forgets the control without telling it that the finger is gone.
    if (!enabled)
        cameraControl->Release();
}

void CameraManager::ZoomByFinger() {
    targetCameraDistance_ *= cameraControl->CurrentDistanceCoef;
    // The wheel shows that there is a limit, but pulls no further.
    if (cameraControl->Busy() && !cameraControl->touched)
        targetCameraDistance_ = MathEx::clamp(targetCameraDistance_, WheelPullIn * MinDistance,
                                              WheelPullOut * MaxDistance);
    const double wanted = MathEx::ClampRubber(targetCameraDistance_, MinDistance, MaxDistance,
                                              SoftMin * MinDistance, SoftMax * MaxDistance);
    cameraDistance_ = std::lerp(cameraDistance_, wanted, RealDistanceRubberStep);
    if (cameraControl->Busy())
        return;
    if (screenTouched_)
        RequestStage();
    targetCameraDistance_ = std::lerp(
        targetCameraDistance_, MathEx::clamp(targetCameraDistance_, MinDistance, MaxDistance),
        TargetDistanceRubberStep);
    // The next stage is only offered after a rest at the limit.
    if (IsNearly(cameraDistance_, targetCameraDistance_)) {
        stageUpAvailable_ = IsNearly(cameraDistance_, MaxDistance);
        stageDownAvailable_ = IsNearly(cameraDistance_, MinDistance);
    }
}

void CameraManager::RequestStage() {
    if (cameraDistance_ > PullOut * MaxDistance && stageUpAvailable_)
        Viewer().followStageDelta = 1;
    else if (cameraDistance_ < PullIn * MinDistance && stageDownAvailable_)
        Viewer().followStageDelta = -1;
}

void CameraManager::LeaveByWheel() {
    const double notches = cameraControl->NewNotches();
    const bool isFar = cameraDistance_ > (1 - AtRest) * MaxDistance;
    const bool isNear = cameraDistance_ < (1 + AtRest) * MinDistance;
    timeAtLimit_ = isFar || isNear ? timeAtLimit_ + Engine::Time::Delta() : 0;
    if (timeAtLimit_ == 0 || notches * notchesAtLimit_ < 0)
        notchesAtLimit_ = 0;
    // A turn that has just brought the camera here ends here.
    if (timeAtLimit_ < RestAtLimit || !(notches < 0 ? isFar : isNear))
        return;
    notchesAtLimit_ += notches;
    if (std::abs(notchesAtLimit_) < 2)
        return;
    Viewer().followStageDelta = notchesAtLimit_ < 0 ? 1 : -1;
    notchesAtLimit_ = timeAtLimit_ = 0;
}

void CameraManager::FollowFlight() {
    const QuaternionD rotation = flight_.LookRotation(), extRotation = flight_.LookExtRotation();
    cameraDistance_ = flight_.LookDistance();
    const Vector3D toObject = QuaternionD::Inverse(extRotation) * rotation * Vector3D::forward;
    Viewer().SetPosition(flight_.LookPoint() - toObject * cameraDistance_);
    Viewer().SetRotation(rotation);
    Viewer().SetExtRotation(extRotation);
    relativePosition_ = DirectionFrom(*Viewer().FollowObject());
}

Vector3D CameraManager::DirectionFrom(const SkyObject& object) const {
    const Vector3D offset = Viewer().Position() - object.position;
    // In the object's very centre: backwards.
    return offset.sqrMagnitude() > 0 ? offset.normalized() : -Viewer().Forward();
}

void CameraManager::MoveAround(SkyObject& object) {
    const QuaternionD byFinger = cameraControl->MainRotation();
    const QuaternionD ownMotion = OwnMotion(object);
    const bool atLaunch = SkyObjectExtensions::IsSolarObjectAtLaunch(&object, curJD_);
    const bool onGround = SkyObjectExtensions::IsStationarSolarObject(&object, curJD_);
    QuaternionD turn = byFinger * ownMotion;
    if (onGround || atLaunch) {
        const Vector3D zenith = GroundView::Zenith(object, curJD_, atLaunch);
        const Vector3D from = ownMotion * relativePosition_;
        if (onGround)
            turn = GroundView::Turn(from, byFinger * from, zenith) * ownMotion;
        const Vector3D wanted = (turn * relativePosition_).normalized();
        turn = GroundView::KeepOverHorizon(wanted, zenith, atLaunch, cameraControl->Busy()) * turn;
    }
    turn = GroundView::KeepOutOfGround(object, curJD_, (turn * relativePosition_).normalized(),
                                       cameraDistance_, Viewer()) *
           turn;
    relativePosition_ = (turn * relativePosition_).normalized();
    Viewer().SetPosition(object.position + relativePosition_ * cameraDistance_);
    Viewer().SetRotation(turn * Viewer().Rotation());
}

void CameraManager::LookAround(const SkyObject& place) {
    Viewer().SetRotation(cameraControl->ExtRotation() * Viewer().Rotation());
    Viewer().SetExtRotation(QuaternionD::identity);
    relativePosition_ = -Viewer().Forward();
    Viewer().SetPosition(place.position + relativePosition_ * cameraDistance_);
}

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
    const Vector3D from = way.TrajectoryPosition(curJD_, false);
    const Vector3D to = way.TrajectoryPosition(curJD_ + period / 1000, false);
    return QuaternionD::AngleAxis(2 * Pi * deltaJD_ / period, Vector3D::Cross(from, to - from));
}

void CameraManager::PlaceCamera() {
    SkyViewerScript& viewer = Viewer();
    MainCamera->GetNode()->SetLocalPosition(static_cast<Engine::Vector3>(viewer.Position()));
    // What was measured before the camera moved is of no use for those who draw.
    viewer.InvalidateCaches();

    if (SkyObjectExtensions::IsConstellation(viewer.FollowObject())) {
        SetZNear(StartNear);
        return;
    }
    SkyObject* tracked = viewer.TrackedObject();
    double toSurface = cameraDistance_ - viewer.SurfaceRadius(*viewer.FollowObject());
    if (toSurface < 0 && tracked)
        toSurface = cameraDistance_ - viewer.SurfaceRadius(*tracked);
    if (SkyObject* selected = SkyCore::selection->SelectedObject()) {
        const double distance = Vector3D::Distance(viewer.Position(), selected->position);
        toSurface = std::min(toSurface, std::abs(distance - viewer.SurfaceRadius(*selected)));
    }
    SetZNear(std::clamp(static_cast<float>(toSurface * NearShare), LeastNear, GreatestNear));
}

// Flights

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
        const bool isLanded = SkyObjectExtensions::IsStationarSolarObject(&object, Sky::ShownJD());
        targetCameraDistance_ =
            SkyObjectExtensions::IsConstellation(&object)
                ? FreeDistance
                : Fill(Viewer().SurfaceRadius(object), isLanded ? LandedSize : ArrivalSize);
        if (previous)
            FocusRoute(*this, *previous->SkyObj, object, targetCameraDistance_).Plan();
        else
            flight_.SetAnimation(nullptr, &object, targetCameraDistance_, {}, OpeningTime);
    }
    TuneFlightFinalizer(onSelection);
}

void CameraManager::OnZoomChanged(const FollowEntry& previous, const FollowEntry& entry) {
    SkyObject &from = *previous->SkyObj, &to = *entry->SkyObj;
    const int stage = Viewer().ZoomStage(entry), oldStage = Viewer().ZoomStage(previous);
    const bool inwards = oldStage == -1 || oldStage > stage;
    if (logFlight_)
        Engine::Log::Info(fmt::format("Fly on zoom from {} ({}) to {} ({}) , flight to {}",
                                      from.name, oldStage, to.name, stage,
                                      inwards ? "child" : "parent"));
    // The inner stage begins where it is farthest, the outer one where it is nearest.
    targetCameraDistance_ = inwards ? MaxDistance : MinDistance;
    StageRoute route(*this, from, to, targetCameraDistance_);
    if (inwards)
        route.FlyInwards(stage);
    else
        route.FlyOutwards();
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
    const QuaternionD rotation = SkyObjectExtensions::GetLocalRotation(selected, arrivalJD);
    const auto turn = [&](double degrees, const Vector3D& axis) {
        return QuaternionD::AngleAxis(degrees * MathEx::Deg2Rad, rotation * axis);
    };
    const QuaternionD view = selected->tag() == "Santa"
                                 ? turn(-90, Vector3D::left) * turn(180, Vector3D::up) * rotation
                                 : turn(20, Vector3D::up) * turn(-40, Vector3D::right) * rotation;
    targetCameraDistance_ = Fill(Viewer().SurfaceRadius(*selected), ArrivalSize);
    flight_.SetAnimation(followed, selected, targetCameraDistance_, view, InteriorTime);
    TuneFlightFinalizer(false);
}

// Reactions

std::optional<double> CameraManager::ArrivalDistance(const SkyObject& object) const {
    const auto& legs = flight_.Legs();
    return !legs.empty() && legs.back().B == &object ? std::optional(legs.back().DistanceB())
                                                     : std::nullopt;
}

void CameraManager::StopFlight() {
    if (Flying())
        flight_.StopAnimation();
}

void CameraManager::FixCamera(std::optional<double> fixDistance,
                              std::optional<QuaternionD> fixRotation, bool stopAnimation) {
    SkyViewerScript& viewer = Viewer();
    SelectionScript& selection = *SkyCore::selection;
    if (selection.SelectedObject() != selection.PreviousSelectedObject())
        TrajectorySwitch(selection.PreviousSelectedObject(), selection.SelectedObject());
    if (fixRotation)
        viewer.SetRotation(*fixRotation);
    if (fixDistance)
        cameraDistance_ = *fixDistance;
    const bool isFixed = fixDistance || fixRotation || stopAnimation;
    if (isFixed)
        flight_.StopAnimation();
    UpdateCameraDistances(viewer.FollowTaggedObject(), false);
    // No zoom stage fits to a place farther away.
    const bool isTooFar = cameraDistance_ > MaxDistance;
    if (isTooFar)
        cameraDistance_ = MaxDistance;
    targetCameraDistance_ = cameraDistance_;
    relativePosition_ = -viewer.Forward();
    if (isFixed || isTooFar)
        viewer.SetPosition(viewer.FollowObject()->position + relativePosition_ * cameraDistance_);
    viewer.InvalidateCaches();
    prevJD_ = Sky::ShownJD();
}

void CameraManager::ChangeCameraOnOrreryProgress(const FollowEntry& entry,
                                                 double previousSurfaceRadius) {
    SkyViewerScript& viewer = Viewer();
    if (Flying()) {
        // The flight's last view looked past its goal.
        StopFlight();
        viewer.SetExtRotation({});
        viewer.SetRotation(ViewRotation(-relativePosition_, viewer.Up()));
    }
    viewer.InvalidateCaches();
    SkyObject& object = *entry->SkyObj;
    const double oldDistance = cameraDistance_;
    const double place = MathEx::clamp01((oldDistance - MinDistance) / (MaxDistance - MinDistance));
    UpdateCameraDistances(entry, true);
    cameraDistance_ = std::lerp(MinDistance, MaxDistance, place);
    // The selected body keeps its size on the screen.
    if (dynamic_cast<SolarObject*>(&object) && viewer.ZoomStage(entry) == 0 &&
        previousSurfaceRadius > 0)
        cameraDistance_ = oldDistance * viewer.GetSurfaceRadius(&object) / previousSurfaceRadius;
    cameraDistance_ = MathEx::clamp(cameraDistance_, MinDistance, MaxDistance);
    targetCameraDistance_ = cameraDistance_;
    sunMayCover_ = true;
    viewer.SetPosition(viewer.FollowObject()->position + relativePosition_ * cameraDistance_);
}

bool CameraManager::LookPastSun(const SkyObject& object) {
    constexpr double Step = 0.15, Enough = 0.01;
    SolarObject* sun = Sky::Objects::sun();
    const Vector3D toSun = sun->position - object.position;
    const double distance = toSun.magnitude();
    const double radius = SunInRadii * Viewer().SurfaceRadius(*sun);
    if (&object == sun || SkyObjectExtensions::IsBeyondPlanets(&object) ||
        cameraDistance_ < distance - radius)
        return false;
    const Vector3D towards = toSun / distance;
    const double needed = std::asin(std::min(1.0, radius / distance));
    const double angle = Vector3D::Angle(relativePosition_, towards);
    if (angle >= needed - Enough)
        return false;
    Vector3D axis = Vector3D::Cross(towards, relativePosition_);
    if (axis.sqrMagnitude() == 0)
        axis = Viewer().Up();
    const QuaternionD turn = QuaternionD::AngleAxis(Step * (needed - angle), axis.normalized());
    relativePosition_ = (turn * relativePosition_).normalized();
    Viewer().SetPosition(object.position + relativePosition_ * cameraDistance_);
    Viewer().SetRotation(turn * Viewer().Rotation());
    return true;
}

void CameraManager::TuneFlightFinalizer(bool onSelection) {
    SkyCore::Instance->UpdateSpeedForCurrentView(false);
    if (onSelection)
        TrajectorySwitch(SkyCore::selection->PreviousSelectedObject(),
                         SkyCore::selection->SelectedObject());
    // A leg that is on its way goes on; beginning it anew would throw the camera back.
    if (!flight_.IsPlaying())
        flight_.Start();
}

void CameraManager::TrajectorySwitch(SkyObject* previous, SkyObject* object) {
    const SceneLinks& links = SceneLinks::Current();
    if (object)
        links.ShowTrajectory(*object);
    const bool keepsLine =
        States::isOrbits && previous && previous->type() == SkyObjectType::Planet;
    if (previous && previous->TrajectoryObject && !keepsLine)
        links.HideTrajectory(*previous->TrajectoryObject);
}

// Projection

void CameraManager::UpdateFOV() {
    Tangent = std::tan(MainCamera->FieldOfView() * 0.017453292f * 0.5f);
    InverseTangent = 1 / Tangent;
    SetZNear(StartNear);
}

void CameraManager::SetZNear(float zNear) {
    const float aspect = static_cast<float>(MainCamera->PixelWidth()) /
                         static_cast<float>(std::max(MainCamera->PixelHeight(), 1));
    const float height = Tangent * zNear * 2;
    const float far = zNear > 0.01f ? 1e14f : 1e10f;
    UpdateCameraView(*MainCamera, GetInfiniteMatrix(height * aspect, height, zNear), zNear, far);
    zNear_ = zNear;
}

Engine::Matrix4x4 CameraManager::GetInfiniteMatrix(float width, float height, float near) {
    Engine::Matrix4x4 m;
    m.m00 = 2 * near / width;
    m.m11 = 2 * near / height;
    m.m22 = -1;
    m.m23 = -2 * near;
    m.m32 = -1;
    return m;
}

void CameraManager::UpdateCameraView(Engine::Camera& camera, const Engine::Matrix4x4& matrix,
                                     float zNear, float zFar) {
    camera.SetProjectionMatrix(matrix);
    camera.SetNear(zNear);
    camera.SetFar(zFar);
}

void CameraManager::SetFieldOfView(float degrees) {
    MainCamera->SetFieldOfView(degrees);
    if (GalaCamera)
        GalaCamera->SetFieldOfView(degrees);
}

void CameraManager::SetCamerasRotation(const Engine::Quaternion& rotation) {
    MainCamera->GetNode()->SetRotation(rotation);
    if (GalaCamera)
        GalaCamera->GetNode()->SetRotation(rotation);
}

}  // namespace Corvane::Kelvara2
