#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "app/core/camera/FlightData.h"
#include "engine/core/Event.h"
#include "foundation/motion/AnimatedEntity.h"

namespace Corvane::Kelvara2 {

/// The camera's flights: a queue of legs that are played one after another.
///
/// A leg that has arrived is reported a step later and dropped in the step after that; meanwhile
/// the camera stays at its end. Legs without duration all pass in one step.
class CameraFlight {
public:
    using QuaternionD = MathLib::QuaternionD;
    using SkyObject = Sky::SkyObject;
    using Vector3D = MathLib::Vector3D;

    explicit CameraFlight(IFlyingCamera& camera);
    CameraFlight(const CameraFlight&) = delete;

    /// A leg has ended and is still there: the camera goes exactly to its end.
    Engine::Event<> flightUpdated;

    /// Plans a way. Near stars it takes more than one leg. Without `previous` it is the flight from
    /// among the stars that opens the program. Without a rotation the camera turns to the object
    /// when it comes nearer, and keeps its view when it leaves.
    void SetAnimation(SkyObject* previous, SkyObject* object, double targetDistance,
                      std::optional<QuaternionD> targetRotation, float time);
    /// Plans exactly one leg.
    void SetAnimationSimple(SkyObject* previous, SkyObject* object, double targetDistance,
                            std::optional<QuaternionD> targetRotation, float time);

    // Of the leg planned last; without one they throw.

    void SetAnimationEndAction(std::function<void()> action);
    void SetFinalExtRotation(const QuaternionD& rotation);
    QuaternionD LastRotation();

    /// Begins the first leg of the queue, also anew.
    void Start();
    /// Once a frame.
    void Update();
    /// Drops all legs; the camera stays where it is.
    void StopAnimation();

    // What the camera shows now. There must be a leg.

    Vector3D LookPoint();
    double LookDistance();
    QuaternionD LookRotation();
    QuaternionD LookExtRotation();

    /// Of the present leg, 0 to 1, with slow ends.
    float Progress() const { return animation_.Progress(); }
    bool IsFlying();
    /// Whether the first leg has begun and is still there.
    bool IsPlaying() const { return animation_.Processing() || nextAnimation_; }
    /// Set while the camera comes nearer to it.
    SkyObject* ToObject();
    /// Set while the camera leaves it.
    SkyObject* FromObject();

    const std::deque<FlightData>& Legs() const { return flights_; }

private:
    void PlanOpening(SkyObject* object, double targetDistance);
    void OnLegArrived();
    /// In the orrery only the system in view shows its moons; others keep them inside.
    static void MoveMoons(float progress);
    double Smoothed() const;
    FlightData& Last();

    IFlyingCamera& camera_;
    MathLib::AnimatedFloat animation_;
    std::deque<FlightData> flights_;
    bool nextAnimation_ = false;  // the first leg has arrived
};

}  // namespace Corvane::Kelvara2
