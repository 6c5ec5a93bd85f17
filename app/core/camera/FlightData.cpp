/*
 * Fixes the two ends of one camera leg and works out how long it lasts. Start values are read from
 * the camera at the first request and kept, so they have to be asked for before the leg moves the
 * camera. FlightTime on a single object asks for all of them itself, while the points follow the
 * objects.
 */
#include "app/core/camera/FlightData.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/core/camera/ViewRotation.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

// On one and the same object
constexpr double SecondsPerQuarterTurn = 1;
constexpr double SecondsPerQuarterExtTurn = 10;
constexpr double SecondsPerDoubling = 1;
constexpr double ShortestTime = 1e-3;  // seconds; below this nothing but rounding has changed

// The angle is in radians: a right angle gives 2 * (pi / 2) / pi = 1, a half turn 2.
double QuarterTurns(const QuaternionD& a, const QuaternionD& b) {
    return std::abs(2 * QuaternionD::Angle(a, b) / std::numbers::pi);
}

}  // namespace

FlightData::FlightData(IFlyingCamera& camera, SkyObject* a, SkyObject* b, double targetDistance,
                       std::optional<QuaternionD> targetRotation, float time)
    : A(a),
      B(b),
      camera_(camera),
      targetDistance_(targetDistance),
      initialTime_(camera.IsJumping() ? 0 : time),
      endRotation_(targetRotation) {}

Vector3D FlightData::PointA() const {
    return A ? A->position : PointB();
}

Vector3D FlightData::PointB() const {
    return B->position;
}

double FlightData::DistanceA() {
    if (!startDistance_)
        startDistance_ = camera_.CameraDistance();
    return *startDistance_;
}

QuaternionD FlightData::RotationA() {
    if (!startRotation_)
        startRotation_ = camera_.CameraRotation();
    return *startRotation_;
}

QuaternionD FlightData::RotationB() {
    if (!endRotation_)
        endRotation_ = DefaultEndRotation();
    return *endRotation_;
}

QuaternionD FlightData::DefaultEndRotation() {
    const QuaternionD now = camera_.CameraRotation();
    const Vector3D toObject = B->position - camera_.CameraPosition();
    // When the camera moves away, or sits exactly at the object and so has no direction to it, the
    // present view stays.
    if (DistanceB() > DistanceA() || toObject.sqrMagnitude() == 0)
        return now;
    return ViewRotation(toObject.normalized(), now * Vector3D::up);
}

QuaternionD FlightData::ExtRotationA() {
    if (!startExtRotation_)
        startExtRotation_ = camera_.CameraExtRotation();
    return *startExtRotation_;
}

float FlightData::FlightTime() {
    if (!time_)
        time_ = ComputeTime();
    return *time_;
}

float FlightData::ComputeTime() {
    if (A != B)
        return initialTime_;
    // The slowest of the three changes decides. Going from distance 8 to 2 is two doublings, so 2
    // seconds, even if the view makes a quarter turn of 1 second meanwhile.
    const double doublings = std::abs(std::log2(DistanceB() / DistanceA()));
    const double needed =
        std::max({QuarterTurns(ExtRotationA(), ExtRotationB()) * SecondsPerQuarterExtTurn,
                  QuarterTurns(RotationA(), RotationB()) * SecondsPerQuarterTurn,
                  doublings * SecondsPerDoubling});
    // For a jumping camera the longest duration is 0, which makes this 0 too.
    return needed < ShortestTime ? 0 : std::min(static_cast<float>(needed), initialTime_);
}

}  // namespace Corvane::Kelvara2
