/*
 * Follows a craft from launch through a spline around the Sun and one around Saturn to ellipses
 * that end on the planet's surface. Each segment starts at the date on which the one before it
 * ends, mostly read from the tables themselves. The final fall is no segment of its own but a
 * correction laid over the last days of the ellipses.
 */
#include "sky/missions/builders/CassiniOrbitBuilder.h"

#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

OrbitBuilder::Orbits CassiniOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                       SolarObject*) {
    const std::string table = "MissionOrbits/" + object.name;
    SolarObject* saturn = Objects::Instance().SolarObjectByTag("Saturn");
    if (!saturn)
        throw Engine::ArgumentError("Saturn is missing");

    const auto cruise = std::make_shared<SplineBodyMath>(table + "Sun");
    const Orbit splineSun =
        Segment(object.name + " splineSun", *Objects::sun(), SolarOrbit::Passing, cruise,
                cruise->FirstJD(), cruise->LastJD());
    const auto arrival = std::make_shared<SplineBodyMath>(table + "Saturn");
    const Orbit splineSaturn = Segment(object.name + " splineSaturn", *saturn, SolarOrbit::Passing,
                                       arrival, cruise->LastJD(), arrival->LastJD());
    const Orbit launch = CreateLaunch(mission, cruise, cruise->FirstJD());

    // The last orbit is bent into the planet.
    constexpr double FallDays = 3.214;
    const auto ellipses = std::make_shared<MultiEllipseBodyMath>(table + "Elements");
    const double lastJD = ellipses->LastJD();
    // Read before the correction is set, which would otherwise change the very place it is
    // computed from.
    const Vector3D end = ellipses->GetPosition(lastJD);
    // `fall` leads from the last place straight to the surface below it. It is applied in
    // proportion to time, from 0 at `fallJD`, so the path has no jump. If the orbit ended at 1.5
    // radii, half the fall time would lower it by 0.25 radii and the whole by 0.5.
    ellipses->GetCorrection = [fall = end.normalized() * saturn->baseObject->Radius - end,
                               fallJD = lastJD - FallDays](double jd) {
        return jd < fallJD ? Vector3D::zero : fall * ((jd - fallJD) / FallDays);
    };
    ellipses->SetMaxValidDate(lastJD);
    return {launch, splineSun, splineSaturn,
            Segment(object.name + " ellipses", *saturn, SolarOrbit::Orbiting, ellipses,
                    arrival->LastJD(), lastJD, IsRegular(ellipses->MaxEccentricity()), 1)};
}

}  // namespace Corvane::Sky
