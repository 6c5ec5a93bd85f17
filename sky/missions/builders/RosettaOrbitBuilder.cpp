/*
 * Flies a craft by table to a comet, circles it on an ellipse that changes with the date, and sets
 * it down on a spline. Neighbouring segments share a date: the cruise gives way to the orbit at
 * ArrivalJD, the orbit to the descent at DescentJD. The Orbits table, read through GetValue, feeds
 * the ellipse its pericentre and eccentricity. The virtual CreateOrbits first registers a callback
 * that rebuilds the path and then hands over to the static one, so both ways run the same code.
 */
#include "sky/missions/builders/RosettaOrbitBuilder.h"

#include <numbers>

#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "astronomy/motion/StationaryBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "foundation/numbers/MathEx.h"
#include "sky/missions/builders/Flights.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::clamp01;
using Planets::Theories::EllipticalOrbit;

namespace {

// These dates bound segments and blends and are also keys in Orbits, so a change here moves a
// table row too. They must keep rising, and the rows between them as well.
constexpr double ArrivalJD = 2456875.879467593, RoundJD = 2456998, LowJD = 2457655.875,
                 DescentJD = 2457661.3680555555;

/// Date, pericentre in km, eccentricity
constexpr Vector3D Orbits[] = {
    {ArrivalJD, 100, 0.9},
    {2456887, 100, 0},
    {2456890, 80, 0},
    {2456894, 50, 0},
    {2456904, 50, 0},
    {2456911, 30, 0},
    {2456925, 30, 0},
    {2456930, 20, 0},
    {2456932, 19, 0},
    {2456941, 10, 0},
    {2456946, 10, 0},
    {2456962, 50, 0},
    {2456973.057638889, 50, 0},
    {2456974.057638889, 22.5, 0},
    {2456976, 50, 0},
    {2456978, 50, 0},
    {2456981, 30, 0},
    {2456995, 20, 0},
    {RoundJD, 20, 0.1},
    {LowJD, 5, 0.7},
    {2457657.9305555555, 5, 0.7},
    {DescentJD, 7, 0.7},
};

// The constructor's pericentre and eccentricity repeat the first table row; the functions set
// below then replace them by date.
OrbitBuilder::Body OrbitOfComet() {
    const EllipticalOrbit ellipse(100, 0.9, 10, 0, 45, 0, 6, ArrivalJD);
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    body->GetPericenter = [](double jd) { return RosettaOrbitBuilder::GetValue(jd, Orbits).y; };
    body->GetEccentricity = [](double jd) { return RosettaOrbitBuilder::GetValue(jd, Orbits).z; };
    body->CalculateDynamicPeriods(RoundJD, LowJD);
    // Adds nothing before RoundJD, then grows evenly to 200 at LowJD and stays there; midway
    // between the two it is 100.
    body->GetMeanAnomalyInEpoch = [](double jd) {
        return clamp01((jd - RoundJD) / (LowJD - RoundJD)) * 200;
    };
    const QuaternionD from = ellipse.orbitPlaneRotation;
    const QuaternionD to = from * QuaternionD::AngleAxis(std::numbers::pi, Vector3D::forward) *
                           QuaternionD::AngleAxis(-std::numbers::pi / 6, Vector3D::down);
    // The plane stays at `from` until LowJD and reaches `to` at DescentJD. Both rotations are
    // captured by value, since the function outlives this call.
    body->GetPlaneRotation = [=](double jd) {
        return QuaternionD::Slerp(from, to,
                                  MotionMath::Blend(clamp01((jd - LowJD) / (DescentJD - LowJD))));
    };
    return body;
}

}  // namespace

// Mixes the two neighbouring rows component by component: a weight of 0.5 between the rows with
// pericentres 100 and 80 gives 90. Two rows with equal values hold the orbit steady between them.
Vector3D RosettaOrbitBuilder::GetValue(double jd, std::span<const Vector3D> data) {
    const auto [from, to, share] = Flights::Find(data, jd, &Vector3D::x);
    const double weight = MotionMath::Blend(share);
    return from * (1 - weight) + to * weight;
}

OrbitBuilder::Orbits RosettaOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                       SolarObject* parent) {
    // The callback keeps its own copy of the mission but refers to the comet, which must therefore
    // outlive it.
    if (auto* craft = dynamic_cast<MissionSolarObject*>(&object))
        craft->FollowElementsOf(*parent->baseObject, mission,
                                [=, &comet = *parent] { return CreateOrbits(mission, comet); });
    return CreateOrbits(mission, *parent);
}

OrbitBuilder::Orbits RosettaOrbitBuilder::CreateOrbits(const MissionData& mission,
                                                       SolarObject& parent) {
    const auto cruise = std::make_shared<SplineBodyMath>("MissionOrbits/" + mission.name + "Sun");
    const Orbit splineSun = Segment(mission.name + " splineSun", *Objects::sun(),
                                    SolarOrbit::Passing, cruise, cruise->FirstJD(), ArrivalJD);
    const Orbit launch = CreateLaunch(mission, cruise, cruise->FirstJD());
    const Orbit orbit =
        Segment(mission.name, parent, SolarOrbit::Orbiting, OrbitOfComet(), ArrivalJD, DescentJD);
    // Bends the last 100 days of the table so that it ends where the orbit begins. The splineSun
    // segment was given this same cruise object.
    cruise->FinishCorrection(*orbit->bodyMath, ArrivalJD, 100);

    const double stopJD = mission.stopJD;
    const Body comet = parent.baseObject->OrbitByJD(stopJD).bodyMath;
    // Latitude 20, longitude -38, at 0.8 of the comet's radius from its centre.
    const Vector3D place =
        StationaryBodyMath(comet, 20, -38, parent.baseObject->Radius * 0.8).GetPosition(stopJD);
    // The mean velocity of a straight way from the orbit to the place, per day. stopJD must be
    // later than DescentJD, as their gap is the divisor.
    const Vector3D speed = (place - orbit->bodyMath->GetPosition(DescentJD)) / (stopJD - DescentJD);
    auto descent = std::make_shared<TwoPointSplineBodyMath>(comet, orbit->bodyMath, place, speed,
                                                            DescentJD, stopJD);
    descent->SetMaxValidDate(stopJD);
    return {launch, splineSun, orbit,
            Segment(mission.name + " final", parent, SolarOrbit::Orbiting, std::move(descent),
                    DescentJD, stopJD)};
}

}  // namespace Corvane::Sky
