/*
 * Leads a craft from the Sun's frame to Vesta, back to the Sun's and on to Ceres, with a spline
 * and then ellipses at each of the two bodies. Fixed dates separate the segments, and neighbours
 * use the same constant, so a date can be moved without opening a gap. As the tables count from
 * different centres, the Sun splines are bent at their ends to meet the paths around the bodies.
 */
#include "sky/missions/builders/DawnOrbitBuilder.h"

#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;

OrbitBuilder::Orbits DawnOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                    SolarObject*) {
    constexpr double ToVestaJD = 2455762.95, AtVestaJD = 2455778.25, FromVestaJD = 2456171.55,
                     ToCeresJD = 2457087.5, AtCeresJD = 2457134.5;
    constexpr double BendDays = 30;
    SolarObject& sun = *Objects::sun();
    // By their numbers: a server may write their names in another way.
    SolarObject* vesta = Objects::Instance().FindSolarObjectById(2000004);
    SolarObject* ceres = Objects::Instance().FindSolarObjectById(2000001);
    // Checked before any table is loaded, as both bodies serve as centres of segments and are
    // dereferenced below.
    if (!vesta || !ceres)
        throw Engine::ArgumentError("Vesta or Ceres is missing");
    const std::string table = "MissionOrbits/" + object.name;
    const auto spline = [&](const char* suffix) {
        return std::make_shared<SplineBodyMath>(table + suffix);
    };

    const auto sunA = spline("SunA");
    const Orbit splineSunA = Segment(object.name + " splineSunA", sun, SolarOrbit::Passing, sunA,
                                     sunA->FirstJD(), ToVestaJD);
    const Orbit launch = CreateLaunch(mission, sunA, sunA->FirstJD());
    const Orbit splineVesta = Segment(object.name + " splineVesta", *vesta, SolarOrbit::Orbiting,
                                      spline("Vesta"), ToVestaJD, AtVestaJD);
    // Possible only now that the Vesta spline exists. The launch, made from `sunA` earlier,
    // touches its other end.
    sunA->FinishCorrection(*splineVesta->bodyMath, ToVestaJD, BendDays);
    const auto vestaEllipses = std::make_shared<MultiEllipseBodyMath>(table + "VestaElements");
    const Orbit ellipseVesta =
        Segment(object.name + " ellipseVesta", *vesta, SolarOrbit::Orbiting, vestaEllipses,
                AtVestaJD, FromVestaJD, IsRegular(vestaEllipses->MaxEccentricity()), 1);

    const auto sunB = spline("SunB");
    const Orbit splineSunB = Segment(object.name + " splineSunB", sun, SolarOrbit::Passing, sunB,
                                     FromVestaJD, ToCeresJD);
    // Bent at both ends: here to leave the Vesta ellipses, below to reach the Ceres spline. The
    // flight between them takes 2457087.5 - 2456171.55 = 915.95 days, so the two bends of 30 days
    // do not overlap.
    sunB->StartCorrection(*vestaEllipses, FromVestaJD, BendDays);
    const Orbit splineCeres = Segment(object.name + " splineCeres", *ceres, SolarOrbit::Orbiting,
                                      spline("Ceres"), ToCeresJD, AtCeresJD);
    sunB->FinishCorrection(*splineCeres->bodyMath, ToCeresJD, BendDays);
    const auto ceresEllipses = std::make_shared<MultiEllipseBodyMath>(table + "CeresElements");
    // Carried on for 3650 days, about ten years, after the last date of the table.
    const Orbit ellipseCeres = Segment(object.name + " ellipseCeres", *ceres, SolarOrbit::Orbiting,
                                       ceresEllipses, AtCeresJD, ceresEllipses->LastJD() + 3650);
    return {launch, splineSunA, splineVesta, ellipseVesta, splineSunB, splineCeres, ellipseCeres};
}

}  // namespace Corvane::Sky
