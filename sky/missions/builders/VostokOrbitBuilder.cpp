/*
 * Builds the chain of launch, orbit and return for five flights round the Earth. A table gives the
 * dates of each; the orbit's model is made first, because the models of launch and return are
 * built on it, although the launch leads the chain. Three flights come down in a single landing
 * segment, while Columbia and Buran follow a spline through states derived from the runway and
 * lean into their turns. Each segment ends on the date on which the next one begins.
 */
#include "sky/missions/builders/VostokOrbitBuilder.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "astronomy/motion/TwoPointEllipseBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::clamp01;
using MathLib::MathEx::LonLatDegToDecart;
using Planets::Theories::EllipticalOrbit;

namespace {

constexpr int32_t Vostok1 = 196101201, Columbia = 198103401, Buran = 198810001, Orion = 201407701,
                  IXV = 201510001;

struct Plan {
    int32_t id;
    double orbitJD, descentJD;  // of Vostok 1 as Julian dates, of the others days after the launch
    double launchInclination;
};

// Fractions of a day: 0.125 for Buran is three hours after the launch, and Columbia's
// 0.0061342592592592594 is 8 minutes 50 seconds.
constexpr Plan Plans[] = {
    {Vostok1, 2437401.761805556, 2437401.809027778, 64.95},
    {Columbia, 0.0061342592592592594, 2.249236111111111, 40.3},
    {Buran, 0.005555555555555556, 0.125, 51.6},
    {Orion, 0.012256944444444445, 0.17616898148148147, 28.8},
    {IXV, 0.009594907407407408, 0.044444444444444446, 5.4},
};

Plan PlanOf(const MissionData& mission) {
    // `plan` is a copy, so the additions leave the table unchanged. Vostok 1 is exempt because its
    // dates are complete Julian dates already.
    for (Plan plan : Plans)
        if (plan.id == mission.id) {
            if (plan.id != Vostok1) {
                plan.orbitJD += mission.launchJD;
                plan.descentJD += mission.launchJD;
            }
            return plan;
        }
    throw Engine::ArgumentError("Unknown Vostok");
}

/// The pericentre rises during the first half revolution.
OrbitBuilder::Body ShuttleOrbit(const EllipticalOrbit& ellipse, double orbitJD, double pericentre) {
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EquatorFrame);
    // The function outlives the caller's temporary ellipse, so it keeps copies of the two values
    // it needs.
    body->GetPericenter = [=, first = ellipse.pericenterDistance,
                           period = ellipse.period](double jd) {
        // f grows from 0 at orbitJD to 1 half a period later and then stays there. After a quarter
        // of a revolution it is 0.5, which puts Columbia's pericentre at 6566 km, midway between
        // 6521 and 6611.
        const double f = clamp01((jd - orbitJD) * 2 / period);
        return first * (1 - f) + f * pericentre;
    };
    return body;
}

/// Two revolutions, the second one much higher, which together last until the descent.
OrbitBuilder::Body OrionOrbit(double launchJD, double descentJD) {
    // Follows from the two eccentricities, for both ellipses share their pericentre: (1 -
    // 0.0509055) / (1 - 0.3001323) = 1.3561. Change one of the three numbers and the others must
    // follow, or the periods no longer fit the shapes.
    constexpr double SizeRatio = 1.3561056339428623;
    constexpr double FirstEccentricity = 0.050905515876032335,
                     SecondEccentricity = 0.3001323345553209;
    const double T = descentJD - launchJD;
    // By Kepler's third law the second period is 1.3561^1.5 = 1.579 times the first. Of Orion's
    // 253.7 minutes the first revolution therefore takes about 98.4 and the second 155.3.
    const double firstPeriod = T / (std::pow(SizeRatio, 1.5) + 1);
    const double secondJD = launchJD + firstPeriod;
    const EllipticalOrbit ellipse(6556.0741, FirstEccentricity, 28.8, 95, 80, 0, firstPeriod,
                                  launchJD);
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EquatorFrame);
    // Successive dates are one revolution apart; the last lies a second-revolution period beyond
    // the descent.
    body->SetEpoches({launchJD, secondJD, descentJD, descentJD + T - firstPeriod});
    body->GetEccentricity = [=](double jd) {
        // The switch falls on secondJD, a pericentre passage, where both ellipses have the same
        // distance, so the path doesn't jump.
        return jd < secondJD ? FirstEccentricity : SecondEccentricity;
    };
    body->GetPlaneRotation = [=, from = EllipticalOrbit::PlaneRotation(28.8, 95, 80),
                              to = EllipticalOrbit::PlaneRotation(28.8, 80, 95)](double jd) {
        // The share is 0 at the launch and 1 at the descent, so the plane turns evenly over both
        // revolutions.
        return QuaternionD::Slerp(from, to, (jd - launchJD) / T);
    };
    return body;
}

/// Half round the Earth, from the launch site over the highest point to the descent.
OrbitBuilder::Body IxvOrbit(const MissionData& mission) {
    constexpr double ApsisDays = 0.022916666666666665, PointDays = 0.044444444444444446;
    const double launchJD = mission.launchJD;
    const double longitude = OrbitBuilder::LaunchLonLatAlt(mission).x;
    // Longitudes count from the launch site. With an Earth radius of 6371 km the factors put the
    // highest point at 412 km, 33 minutes after the launch, and the second point at 120 km, after
    // 64 minutes, which is also this flight's descent date.
    const Vector3D apsis = LonLatDegToDecart(20 - longitude, 5.4) * 1.0646680269973317;
    const Vector3D point =
        LonLatDegToDecart(140 - longitude, mission.OrbitData->Latitude) * 1.0188353476691256;
    auto body = std::make_shared<TwoPointEllipseBodyMath>(apsis, point, launchJD + ApsisDays,
                                                          launchJD + PointDays);
    // The Earth's rotation is taken once, at the launch, so the arc doesn't turn along with the
    // ground during the flight.
    body->orbitFrame = Objects::earth()->baseObject->GetLocalRotation(launchJD);
    return body;
}

OrbitBuilder::Body MakeOrbit(const MissionData& mission, const Plan& plan,
                             const OrbitBuilder::Body& earth) {
    const double launchJD = mission.launchJD;
    switch (plan.id) {
        case Vostok1:
            return std::make_shared<BodyMath>(
                std::make_shared<EllipticalOrbit>(6540, 0.01102, 64.95, -35, 53, 0,
                                                  0.06204166666666667, launchJD),
                nullptr, earth);
        case Columbia:
            return ShuttleOrbit(EllipticalOrbit(6521, 0.0008312551953449709, 40.3, 260, 45, 0,
                                                0.06236111111111111, launchJD),
                                plan.orbitJD, 6611);
        case Buran:
            return ShuttleOrbit(EllipticalOrbit(6521, 0.0006795016987542468, 51.6, 110, 60, 0,
                                                0.06238425925925926, launchJD),
                                plan.orbitJD, 6618);
        case Orion:
            return OrionOrbit(launchJD, plan.descentJD);
        // Only IXV can get here: `PlanOf` has already thrown for numbers outside the table.
        default:
            return IxvOrbit(mission);
    }
}

// Gliding down

struct State {
    Vector3D position, speed;  // Earth radii, a day

    // Turns the speed about the vertical: the heading changes, but the rate of climb or descent
    // and the position stay.
    State Turned(double angle) const {
        return {position, QuaternionD::AngleAxis(angle, position) * speed};
    }
};

constexpr double Minute = 1.0 / 1440;
constexpr double GlideHeight = 1.003139224611521;  // 20 km above the ground

/// The last three or four states of a landing; `ground` is the runway.
std::vector<State> GlideStates(int32_t id, IBodyMath& earth, IBodyMath& ground, double stopJD) {
    // Position and speed of the runway some minutes before the stop. The states below are made
    // from them by raising, turning and scaling.
    const auto before = [&](double minutes) {
        State state;
        TwoPointSplineBodyMath::SetStartXS(earth, ground, stopJD - minutes * Minute, state.position,
                                           state.speed);
        return state;
    };
    if (id == Columbia) {
        // The four minutes only choose the spot; `MakeGlide` gives this state the date twelve
        // minutes before the stop.
        State high = before(4);
        high.position = high.position * GlideHeight;
        high.speed = 2.6 * high.Turned(0.3141592653589793).speed;
        State end = before(0).Turned(2.5132741228718345);
        // Position is about one Earth radius long and points up, so this adds a sink rate of 0.4
        // radii a day, some 30 m/s.
        end.speed -= 0.4 * end.position;
        // The middle state has the final speed and lies one minute of it further back, which makes
        // the last minute a straight line.
        return {high, {end.position - end.speed * Minute, end.speed}, end};
    }
    State high = before(3);
    high.position = high.position * GlideHeight;
    // Must be taken before the next line overwrites high.speed, as the first state still flies on
    // the unturned heading.
    const Vector3D firstSpeed = 2.5 * high.speed;
    high.speed = 3 * high.Turned(-1.0995574287564276).speed;
    // Steps back from `high` by the mean of both speeds over two minutes, the distance between
    // their dates in `MakeGlide`.
    const State first{high.position - (firstSpeed + high.speed) / 2 * (2 * Minute), firstSpeed};
    State end;
    TwoPointSplineBodyMath::SetFinishXS(earth, ground, stopJD, end.position, end.speed);
    end = end.Turned(std::numbers::pi);
    end.speed -= 0.6 * end.position;
    const Vector3D lastSpeed = 1.5 * end.speed;
    // The mean of 1.5 and 1 times the final speed, 1.25 times, over the last minute gives the
    // place where braking starts.
    const State last{end.position - (lastSpeed + end.speed) / 2 * Minute, lastSpeed};
    return {first, high, last, end};
}

OrbitBuilder::Body MakeGlide(int32_t id, IBodyMath& earth, IBodyMath& orbit, IBodyMath& ground,
                             double descentJD, double stopJD) {
    // There must be one date for each state, in ascending order: the orbit's state plus three for
    // Columbia or four for Buran, whose extra date goes in third place.
    std::vector<double> JDs{descentJD, stopJD - 12 * Minute, stopJD - Minute, stopJD};
    if (id == Buran)
        JDs.insert(JDs.begin() + 2, stopJD - 10 * Minute);
    std::vector<Vector3D> positions(1), speeds(1);
    // The first state comes from the orbit itself at descentJD, so the glide leaves it without a
    // break in place or speed.
    TwoPointSplineBodyMath::SetStartXS(earth, orbit, descentJD, positions[0], speeds[0]);
    for (const State& state : GlideStates(id, earth, ground, stopJD)) {
        positions.push_back(state.position);
        speeds.push_back(state.speed);
    }
    auto glide = std::make_shared<SplineBodyMath>(std::move(positions), std::move(speeds), JDs);
    glide->SetMaxValidDate(stopJD);
    return glide;
}

/// Along the flight, leaning into turns.
QuaternionD GetShuttleRotation(const SolarOrbit& segment, double JD) {
    constexpr double Moment = 0.00005, LookAhead = 0.001;  // days
    IBodyMath& body = *segment.bodyMath;
    // Direction of flight from two positions 4.32 seconds apart.
    const auto heading = [&](double jd) {
        return (body.GetPosition(jd) - body.GetPosition(jd - Moment)).normalized();
    };
    const Vector3D away = body.GetPosition(JD).normalized();
    const Vector3D forward = heading(JD);
    const Vector3D up = (away - Vector3D::Dot(forward, away) * forward).normalized();
    const Vector3D later = heading(std::min(segment.finishJD, JD + LookAhead));
    // The sine of the bank is the sideways part of the change of heading in the next 86 seconds:
    // in level flight a turn of 10 degrees gives a bank of 10 degrees. The clamp keeps rounding
    // from pushing asin out of its range, which would give NaN.
    const double bank =
        std::asin(std::clamp(Vector3D::Dot(up, Vector3D::Cross(later, forward)), -1.0, 1.0));
    // The bank grows from zero during the first 86.4 seconds, so the craft doesn't tip over
    // abruptly as the segment begins.
    return QuaternionD::AngleAxis(bank * clamp01((JD - segment.startJD) / LookAhead), forward) *
           QuaternionD::LookRotation(forward, up);
}

}  // namespace

OrbitBuilder::Orbits VostokOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                      SolarObject* parent) {
    const Plan plan = PlanOf(mission);
    SolarObject& earth = *Objects::earth();
    const Body& ground = ModelOf(earth);
    const double launchJD = mission.launchJD, stopJD = mission.stopJD;

    const Orbit orbit =
        Segment(object.name + " geo", earth, SolarOrbit::Orbiting, MakeOrbit(mission, plan, ground),
                plan.orbitJD, plan.descentJD, true);
    const Orbit launch =
        Segment(object.name + " launch", earth, SolarOrbit::Orbiting,
                std::make_shared<LaunchBodyMath>(ground, orbit->bodyMath, launchJD, plan.orbitJD,
                                                 LaunchLonLatAlt(mission), plan.launchInclination),
                launchJD, plan.orbitJD);
    if (plan.id != Columbia && plan.id != Buran)
        return {launch, orbit,
                Segment(object.name + " landing", earth, SolarOrbit::Orbiting,
                        std::make_shared<LandingBodyMath>(ground, orbit->bodyMath,
                                                          StationaryLonLatAlt(mission, *parent),
                                                          plan.descentJD, stopJD),
                        plan.descentJD, stopJD)};

    // The runway only supplies states for the glide and is not put into the chain; after stopJD
    // the body rests at the glide's end.
    const Orbit runway = CreateStationary(mission, *parent);
    const Orbit glide = Segment(
        object.name + " airplane", earth, SolarOrbit::Orbiting,
        MakeGlide(plan.id, *ground, *orbit->bodyMath, *runway->bodyMath, plan.descentJD, stopJD),
        plan.descentJD, stopJD);
    // The segment owns the function.
    glide->GetSelfRotation = [segment = glide.get()](double JD) {
        // A raw pointer, because a shared one held by the segment's own function would keep the
        // segment alive for good.
        return GetShuttleRotation(*segment, JD);
    };
    return {launch, orbit, glide};
}

}  // namespace Corvane::Sky
