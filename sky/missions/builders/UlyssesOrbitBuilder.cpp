/*
 * Joins a launch, a tabled cruise round the Sun and a series of ellipses read from a second table.
 * The cruise's end date is the ellipses' start date, so the two tables must agree there. The start
 * of the cruise is corrected before the launch is fitted to it; in the other order the launch
 * would aim at the uncorrected path.
 */
#include "sky/missions/builders/UlyssesOrbitBuilder.h"

#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

OrbitBuilder::Orbits UlyssesOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                       SolarObject*) {
    const std::string table = "MissionOrbits/" + object.name;
    SolarObject &sun = *Objects::sun(), &earth = *Objects::earth();
    const auto cruise = std::make_shared<SplineBodyMath>(table);
    const double firstJD = cruise->FirstJD();
    const Orbit spline = Segment(object.name + " spline", sun, SolarOrbit::Passing, cruise, firstJD,
                                 cruise->LastJD());
    Vector3D X, V;
    TwoPointSplineBodyMath::SetStartXS(*ModelOf(earth), *cruise, firstJD, X, V);
    // Moves the table's first point to the Earth's position plus X, less 0.0015 days (about two
    // minutes) of motion along V. The correction is spread over one day.
    cruise->StartCorrection(earth.baseObject->GetEclipticPosition(firstJD) + X - V * 0.0015,
                            firstJD, 1);
    const Orbit launch = CreateLaunch(mission, cruise, firstJD);

    const auto ellipses = std::make_shared<MultiEllipseBodyMath>(table + "Elements");
    // The largest eccentricity decides for the whole series whether it counts as regular.
    return {
        launch, spline,
        Segment(object.name + " ellipses", sun, SolarOrbit::Orbiting, ellipses, cruise->LastJD(),
                ellipses->LastJD(), IsRegular(ellipses->MaxEccentricity()), 0.1)};
}

}  // namespace Corvane::Sky
