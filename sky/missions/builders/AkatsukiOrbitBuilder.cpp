/*
 * Joins five segments in time order: a direct launch, two arcs around the Sun that meet beside the
 * planet, a spline from a table, and ellipses around the planet. The arcs only bridge gaps, so the
 * launch and the table of the cruise have to exist before their end points can be read. `parent`
 * is dereferenced at once and must not be null.
 */
#include "sky/missions/builders/AkatsukiOrbitBuilder.h"

#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "astronomy/motion/TwoPointCircleBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

OrbitBuilder::Orbits AkatsukiOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                        SolarObject* parent) {
    constexpr double FirstArrivalJD = 2455537.492361111;
    constexpr double Height = 0.08632867681682624;  // 550 km in Earth radii
    const std::string table = "MissionOrbits/" + object.name;
    SolarObject& sun = *Objects::sun();
    IBodyMath& centre = *ModelOf(sun);
    const double startJD = mission.launchJD + 0.043;
    const Orbit launch = CreateDirectLaunch(mission, startJD, 0, ModelOf(*parent).get());
    const auto cruise = std::make_shared<SplineBodyMath>(table);
    const double cruiseJD = cruise->FirstJD();
    const Orbit spline = Segment(object.name + " spline", sun, SolarOrbit::Passing, cruise,
                                 cruiseJD, cruise->LastJD());

    Vector3D X1, S1, Xa, Sa, X3, S3;
    TwoPointSplineBodyMath::SetStartXS(centre, *launch->bodyMath, startJD, X1, S1);
    TwoPointSplineBodyMath::SetFinishXS(centre, *ModelOf(*parent), FirstArrivalJD, Xa, Sa);
    // Xa counts from the Sun, so shortening it moves the meeting point from the planet's centre
    // towards the Sun, to 550 km above the surface on the day side.
    Xa -= Xa.normalized() * (parent->baseObject->Radius + Height);
    Sa *= 0.99;
    TwoPointSplineBodyMath::SetStartXS(centre, *cruise, cruiseJD, X3, S3);
    const auto circle = [&](const char* suffix, const Vector3D& from, const Vector3D& to,
                            const Vector3D& fromSpeed, const Vector3D& toSpeed, double fromJD,
                            double toJD) {
        return Segment(
            object.name + suffix, sun, SolarOrbit::Orbiting,
            std::make_shared<TwoPointCircleBodyMath>(from, to, fromSpeed, toSpeed, fromJD, toJD),
            fromJD, toJD);
    };
    const Orbit circle1 = circle(" circle1", X1, Xa, S1, Sa, startJD, FirstArrivalJD);
    // Begins with the same Xa, Sa and date with which circle1 ends, so the two arcs join without a
    // jump.
    const Orbit circle2 = circle(" circle2", Xa, X3, Sa, S3, FirstArrivalJD, cruiseJD);

    const auto ellipses = std::make_shared<MultiEllipseBodyMath>(table + "Elements");
    const Orbit around =
        Segment(object.name + " ellipses", *parent, SolarOrbit::Orbiting, ellipses,
                cruise->LastJD(), ellipses->LastJD() + 365, IsRegular(ellipses->MaxEccentricity()));
    // The segment made above shares this spline, so it is corrected too. Only the last 0.1 day is
    // fitted to the ellipses, which leaves X3 and S3, read at the other end, as they were.
    cruise->FinishCorrection(*ellipses, cruise->LastJD(), 0.1);
    return {launch, circle1, circle2, spline, around};
}

}  // namespace Corvane::Sky
