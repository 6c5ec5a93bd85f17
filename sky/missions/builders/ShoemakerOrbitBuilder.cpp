/*
 * Chains six segments from the Earth to rest on an asteroid: launch, an arc round the Sun, a
 * tabled cruise, a merge, a tabled stay and the ground. The first and last dates of the two tables
 * set most of the joints, and each segment starts on the date at which the one before it ends.
 * Bodies are made in order of need, not of flight, because the launch and the merge are fitted to
 * paths that come later.
 */
#include "sky/missions/builders/ShoemakerOrbitBuilder.h"

#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "astronomy/motion/StationaryBodyMath.h"
#include "astronomy/motion/TwoPointCircleBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;

OrbitBuilder::Orbits ShoemakerOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                         SolarObject* parent) {
    constexpr double Inclination = 40, MergeDays = 20;
    const std::string table = "MissionOrbits/" + object.name;
    SolarObject &sun = *Objects::sun(), &earth = *Objects::earth();
    IBodyMath& centre = *ModelOf(sun);

    const auto cruise = std::make_shared<SplineBodyMath>(table + "Sun");
    // The launch lasts 0.03 days, about 43 minutes.
    const double cruiseJD = cruise->FirstJD(), startJD = mission.launchJD + 0.03;
    const Orbit splineSun =
        Segment(object.name + " splineSun", sun, SolarOrbit::Passing, cruise, cruiseJD);
    // The arc runs from the Earth's state (Xe, Ve) at startJD to the cruise's first state (Xs,
    // Vs).
    Vector3D Xs, Vs, Xe, Ve;
    TwoPointSplineBodyMath::SetFinishXS(centre, *cruise, cruiseJD, Xs, Vs);
    TwoPointSplineBodyMath::SetFinishXS(centre, *ModelOf(earth), startJD, Xe, Ve);
    // Leaves along the Earth's own motion, 80 faster than the planet. The start is shifted
    // sideways by 1.03, at right angles to that motion, so that the arc does not begin at the
    // Earth's centre.
    const Vector3D escape = Ve.normalized() * 80;
    const Vector3D side = Vector3D::Cross(escape, Vector3D::down).normalized();
    const Orbit circle = Segment(object.name + " circle", sun, SolarOrbit::Passing,
                                 std::make_shared<TwoPointCircleBodyMath>(
                                     Xe + side * 1.03, Xs, Ve + escape, Vs, startJD, cruiseJD),
                                 startJD, cruiseJD);
    const Orbit launch =
        Segment(object.name + " launch", earth, SolarOrbit::Orbiting,
                std::make_shared<LaunchBodyMath>(ModelOf(earth), circle->bodyMath, mission.launchJD,
                                                 startJD, LaunchLonLatAlt(mission), Inclination),
                mission.launchJD, startJD);

    const auto stay = std::make_shared<SplineBodyMath>(table + "Target");
    const double stayJD = stay->FirstJD(), landingJD = stay->LastJD(), mergeJD = stayJD - MergeDays;
    const Orbit splineTarget = Segment(object.name + " splineTarget", *parent, SolarOrbit::Orbiting,
                                       stay, stayJD, landingJD);
    // The segment was made without an end, since the stay table that fixes mergeJD had not been
    // read. Without this line it would run on beside the merge.
    splineSun->finishJD = mergeJD;
    // Comes before the merge, which blends this same cruise into the stay over the last 20 days.
    cruise->FinishCorrection(*stay, stayJD, 300);
    const Body asteroid = parent->baseObject->OrbitByJD(mergeJD).bodyMath;
    const Orbit merge =
        Segment(object.name + " merge", *parent, SolarOrbit::Orbiting,
                std::make_shared<TwoPointSplineBodyMath>(asteroid, cruise, stay, mergeJD, stayJD),
                mergeJD, stayJD);

    // It rests where the table ends.
    const Vector3D place = QuaternionD::Inverse(parent->baseObject->GetLocalRotation(landingJD)) *
                           stay->GetPosition(landingJD);
    // `place` is in the asteroid's turning frame, as the rotation at landingJD has been undone.
    // Longitude comes first here, but StationaryBodyMath takes latitude first.
    double longitude = 0, latitude = 0;
    MathLib::MathEx::DecartToLonLatDeg(place, longitude, latitude);
    // Keeping the length of `place` as the distance from the centre lets the craft rest at the
    // table's last point without a jump.
    const Orbit ground = Segment(
        object.name, *parent, SolarOrbit::Stationary,
        std::make_shared<StationaryBodyMath>(asteroid, latitude, longitude, place.magnitude()),
        landingJD, mission.stopJD, true, 1);
    return {launch, circle, splineSun, merge, splineTarget, ground};
}

}  // namespace Corvane::Sky
