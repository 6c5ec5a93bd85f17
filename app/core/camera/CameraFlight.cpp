/*
 * Plays planned legs one after another and blends point, distance and rotation between the two
 * ends of the first leg. Planning appends to flights_; Update, called once a frame, starts the
 * front leg, moves the animation on and drops the leg after it has arrived. An arrival comes in
 * through OnLegArrived, which runs the leg's action and sets nextAnimation_, so the leg can still
 * be read until the next Update. The Look functions read the front leg and therefore need one in
 * the queue.
 */
#include "app/core/camera/CameraFlight.h"

#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/InfoState.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::Objects;

namespace {

// The flight that opens the program
constexpr float OpeningLegTime = 5;
constexpr double OpeningStop = 5e6;
constexpr double OpeningStopInOrrery = 5000;

// Near stars. A galaxy would be all around the camera there.
constexpr double StarTouch = 1;
constexpr float StarLegTime = 0.5f;

bool IsStar(const Sky::SkyObject* object) {
    return object && object->type() == Sky::SkyObjectType::Star;
}

}  // namespace

CameraFlight::CameraFlight(IFlyingCamera& camera) : camera_(camera) {
    // The callback holds this object's address, so a copy would report its arrivals to the object
    // it was copied from.
    animation_.OnFinish = [this] { OnLegArrived(); };
}

void CameraFlight::SetAnimation(SkyObject* previous, SkyObject* object, double targetDistance,
                                std::optional<QuaternionD> targetRotation, float time) {
    if (!previous) {
        PlanOpening(object, targetDistance);
        return;
    }
    // From star to star there are three legs of 0.5 s, time and 0.5 s, one second more than asked
    // for. An action set afterwards hangs on the last leg, so it runs when the whole way is done.
    if (IsStar(previous)) {
        const double jd = Sky::ShownJD();
        Engine::Log::Info("Obj = " + SkyObjectExtensions::Log(object) + ", Obj.Parent = " +
                          SkyObjectExtensions::Log(SkyObjectExtensions::GetParent(object, jd)) +
                          ", Prev = " + previous->Title());
        SetAnimationSimple(previous, previous, StarTouch, {}, StarLegTime);
    }
    if (IsStar(object)) {
        SetAnimationSimple(previous, object, StarTouch, targetRotation, time);
        SetAnimationSimple(object, object, targetDistance, {}, StarLegTime);
    } else {
        SetAnimationSimple(previous, object, targetDistance, targetRotation, time);
    }
}

void CameraFlight::PlanOpening(SkyObject* object, double targetDistance) {
    using MathLib::MathEx::Deg2Rad;
    static const QuaternionD lookDown = QuaternionD::AngleAxis(10 * Deg2Rad, Vector3D::right);
    static const QuaternionD arrive = QuaternionD::AngleAxis(-90 * Deg2Rad, Vector3D::up) *
                                      QuaternionD::AngleAxis(45 * Deg2Rad, Vector3D::right);
    const double stop = States::isOrreryMode ? OpeningStopInOrrery : OpeningStop;
    SetAnimationSimple(nullptr, object, stop, lookDown, OpeningLegTime);
    SetAnimationSimple(nullptr, object, targetDistance, arrive, OpeningLegTime);
}

void CameraFlight::SetAnimationSimple(SkyObject* previous, SkyObject* object, double targetDistance,
                                      std::optional<QuaternionD> targetRotation, float time) {
    flights_.emplace_back(camera_, previous, object, targetDistance, targetRotation, time);
}

FlightData& CameraFlight::Last() {
    if (flights_.empty())
        throw Engine::IndexError("CameraFlight: no leg is planned");
    return flights_.back();
}

void CameraFlight::SetAnimationEndAction(std::function<void()> action) {
    Engine::Log::Info("CameraFlight.SetAnimationEndAction");
    Last().OnFlightOver = std::move(action);
}

void CameraFlight::SetFinalExtRotation(const QuaternionD& rotation) {
    Last().SetExtRotationB(rotation);
}

QuaternionD CameraFlight::LastRotation() {
    return Last().RotationB();
}

void CameraFlight::Start() {
    if (flights_.empty())
        return;
    FlightData& leg = flights_.front();
    Sky::InfoState& info = Sky::InfoState::Current();
    info.prevSkyObject = leg.A;
    info.skyObject = leg.B;
    animation_.StartAnimation(1, 0, MathLib::Curve::NonLinear, leg.FlightTime());
    // By what is shown: an orrery that was switched on or off in a flight waits for its end.
    Objects::Instance().ResetGlobalMultiplier(Objects::Instance().FakeSizeProgress() > 0);
    // A leg without duration leaves no running animation whose progress could move the moons, so
    // they are put at their end here.
    if (!animation_.Processing())
        MoveMoons(1);
}

void CameraFlight::MoveMoons(float progress) {
    for (Sky::SolarObject* body : Objects::Instance().solarObjects)
        body->UpdateGlobalMultiplier(progress);
}

void CameraFlight::OnLegArrived() {
    if (!flights_.empty() && flights_.front().OnFlightOver)
        flights_.front().OnFlightOver();
    nextAnimation_ = true;
}

void CameraFlight::Update() {
    // A loop, because starting a leg without duration can set nextAnimation_ again at once.
    // flightUpdated is raised before the leg is removed, so that listeners still find it at the
    // front.
    while (nextAnimation_) {
        nextAnimation_ = false;
        flightUpdated.Raise();
        flights_.pop_front();
        if (!flights_.empty() && flights_.front().FlightTime() == 0)
            Start();
    }
    if (animation_.Processing())
        MoveMoons(animation_.Update(Engine::Time::Delta()));
    else if (!flights_.empty())
        Start();
}

void CameraFlight::StopAnimation() {
    if (!flights_.empty()) {
        // Taken before the queue is cleared: from the start of the present leg to the object of
        // the last one, so that legs in between are skipped.
        Sky::InfoState& info = Sky::InfoState::Current();
        info.prevSkyObject = flights_.front().A;
        info.skyObject = flights_.back().B;
        flights_.clear();
    }
    animation_.StopAnimation();
    nextAnimation_ = false;
}

Vector3D CameraFlight::LookPoint() {
    FlightData& leg = flights_.front();
    const double share = Smoothed();
    return leg.PointB() * share + leg.PointA() * (1 - share);
}

double CameraFlight::LookDistance() {
    FlightData& leg = flights_.front();
    return std::lerp(leg.DistanceA(), leg.DistanceB(), Smoothed());
}

double CameraFlight::Smoothed() const {
    const double c = animation_.Current();
    // Eases both ends: 0.25 becomes about 0.16, 0.5 stays and 0.75 becomes about 0.84. The point
    // and the distance use it; the rotations take the animation's value as it is.
    return c * c * (3 - 2 * c);
}

QuaternionD CameraFlight::LookRotation() {
    FlightData& leg = flights_.front();
    return QuaternionD::Slerp(leg.RotationA(), leg.RotationB(), animation_.Current());
}

QuaternionD CameraFlight::LookExtRotation() {
    FlightData& leg = flights_.front();
    return QuaternionD::Slerp(leg.ExtRotationA(), leg.ExtRotationB(), animation_.Current());
}

// A last leg with a duration no longer counts as flying once it has arrived, though it is still in
// the queue; one without duration counts until it is dropped.
bool CameraFlight::IsFlying() {
    return animation_.Processing() || flights_.size() > 1 ||
           (flights_.size() == 1 && flights_.front().FlightTime() == 0);
}

Sky::SkyObject* CameraFlight::ToObject() {
    if (!IsFlying() || flights_.empty())
        return nullptr;
    FlightData& leg = flights_.front();
    // At equal distances both ToObject and FromObject give the leg's objects, since each
    // comparison includes equality.
    return leg.DistanceA() >= leg.DistanceB() ? leg.B : nullptr;
}

Sky::SkyObject* CameraFlight::FromObject() {
    if (!IsFlying() || flights_.empty())
        return nullptr;
    FlightData& leg = flights_.front();
    return leg.DistanceA() <= leg.DistanceB() ? leg.A : nullptr;
}

}  // namespace Corvane::Kelvara2
