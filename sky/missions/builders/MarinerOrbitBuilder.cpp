/*
 * Chains a launch, an arc to Venus, an arc to Mercury and a series of ellipses around the Sun.
 * Position and velocity at the joints are computed first and then given to the arcs, so that path
 * and speed can carry on from one segment to the next. The ellipses have to exist before the
 * second arc, which ends on their motion at the first Mercury date.
 */
#include "sky/missions/builders/MarinerOrbitBuilder.h"

#include <algorithm>
#include <numbers>

#include "astronomy/bodies/PrimaryPlanets.h"
#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/TwoPointCircleBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/missions/builders/Flights.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Planets::Theories::EllipticalOrbit;

OrbitBuilder::Orbits MarinerOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                       SolarObject*) {
    // Venus, then Mercury three times: dates and distances in radii of the planet
    constexpr double Dates[] = {2442084.20902778, 2442136.36571759, 2442312.37430556,
                                2442488.44401620};
    constexpr double Distances[] = {1.96, 1.29, 20.27, 1.13};
    SolarObject& sun = *Objects::sun();
    IBodyMath& centre = *ModelOf(sun);
    SolarObject* venus = Objects::Instance().SolarObjectByTag("Venus");
    SolarObject* mercury = Objects::Instance().SolarObjectByTag("Mercury");
    if (!venus || !mercury)
        throw Engine::ArgumentError("Venus or Mercury is missing");

    const double startJD = mission.launchJD + 0.027777777777777776;
    const Orbit launch = CreateDirectLaunch(mission, startJD, 0, nullptr);
    Vector3D X, S;
    TwoPointSplineBodyMath::SetStartXS(centre, *launch->bodyMath, startJD, X, S);

    Vector3D atVenus, venusSpeed;
    TwoPointSplineBodyMath::SetFinishXS(centre, *ModelOf(*venus), Dates[0], atVenus, venusSpeed);
    // Moves the aim from the centre of Venus to 1.96 of its radii away, 0.96 above the surface, in
    // a direction turned 45 degrees from the line Sun to Venus.
    atVenus += QuaternionD::AngleAxis(std::numbers::pi / 4, Vector3D::down) * atVenus.normalized() *
               (venus->baseObject->Radius * Distances[0]);
    // The velocity of Venus, made 1.4 times as long and turned 18 degrees, becomes that of the
    // craft at the flyby. Both arcs use it, one as its end and the other as its start.
    venusSpeed = 1.4 * (QuaternionD::AngleAxis(std::numbers::pi / 10, Vector3D::down) * venusSpeed);

    // Each ellipse is nearest to the Sun where it meets Mercury.
    std::vector<EllipticalOrbit> ellipses;
    for (int i = 1; i <= 3; ++i) {
        const Vector3D pass =
            Flights::PushedOut(MotionMath::PositionAround(centre, *ModelOf(*mercury), Dates[i]),
                               mercury->baseObject->Radius * Distances[i]);
        // The period is the time to the next meeting, so that one revolution brings the craft back
        // to its nearest point on that date: 2442312.374 - 2442136.366 gives 176.01 days for i =
        // 1. The third pass has no successor, so min keeps next at 3 and it reuses the 176.07 days
        // of the second.
        const int next = std::min(3, i + 1);
        EllipticalOrbit& ellipse =
            ellipses.emplace_back(pass.magnitude() * AstroConstants::EarthRadiusKM, 0.25, 0, 0, 0,
                                  0, Dates[next] - Dates[next - 1], Dates[i]);
        ellipse.SetPlaneRotation(pass.normalized(), -std::numbers::pi / 2);
    }
    const Orbit around =
        Segment(object.name + " ellipses", sun, SolarOrbit::Orbiting,
                std::make_shared<MultiEllipseBodyMath>(
                    std::move(ellipses), nullptr, BodyMath::EclipticFrame, PrimaryPlanets::sun()),
                Dates[1], mission.stopJD);

    Vector3D atMercury, mercurySpeed;
    TwoPointSplineBodyMath::SetFinishXS(centre, *around->bodyMath, Dates[1], atMercury,
                                        mercurySpeed);
    const auto arc = [&](const char* suffix, const Vector3D& from, const Vector3D& to,
                         const Vector3D& fromSpeed, const Vector3D& toSpeed, double fromJD,
                         double toJD) {
        return Segment(
            object.name + suffix, sun, SolarOrbit::Passing,
            std::make_shared<TwoPointCircleBodyMath>(from, to, fromSpeed, toSpeed, fromJD, toJD),
            fromJD, toJD);
    };
    return {launch, arc(" transvenus", X, atVenus, S, venusSpeed, startJD, Dates[0]),
            arc(" merc", atVenus, atMercury, venusSpeed, mercurySpeed, Dates[0], Dates[1]), around};
}

}  // namespace Corvane::Sky
